/*
 * Counts the player's energy and predicts recharges between the server's updates. UpdateCache
 * stores the server's values; after that, consuming, refilling and recharging change them locally,
 * and the tick adds charges as intervals end. The maximum depends on the configuration and the
 * player's perks, so it is computed on each call and applied when charges are read or set. Changes
 * do nothing while energy is disabled.
 */
#include "metagame/energy/MetagameEnergyCache.h"

#include <algorithm>

#include "data/RemoteConfigCollection.h"
#include "data/economy/EnergyData.h"
#include "engine/base/Math.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/energy.pb.h"

namespace Stratolance {

MetagameEnergyCache::MetagameEnergyCache(const RemoteConfigCollection& configs, TickSystem& ticks,
                                         const MetagamePlayerCache& player)
    : configs(configs), player(player) {
    ticks.AddRunner(*this);
}

void MetagameEnergyCache::UpdateCache(const protos::Energy& energy) {
    initialized = true;
    charges =
        Engine::Saturate<int>(double(energy.charges()));  // not limited here: the maximum isn't known yet at the login
    freeRechargeStartedAt = Engine::DateTime::FromUnixSeconds(energy.free_recharge_started_at_unix());
    unlimitedEnergyUntil = Engine::DateTime::FromUnixSeconds(energy.unlimited_energy_until_unix());
    // Must follow the assignment of unlimitedEnergyUntil, which HasUnlimitedEnergy reads.
    trackUnlimitedEnergy = HasUnlimitedEnergy();
    NotifyObservers();
}

const EnergyData& MetagameEnergyCache::Config() const {
    return configs.Energy();
}
bool MetagameEnergyCache::Enabled() const {
    return Config().Enabled();
}
int MetagameEnergyCache::MaxChargesRaw() const {
    return Config().MaxCharges();
}
int MetagameEnergyCache::MaxCharges() const {
    return MaxChargesRaw() + player.Perks().extraEnergyCharges;
}
// With 7 stored charges and a maximum of 5 this returns 5. Consuming one then stores 4, so the
// surplus is gone for good.
int MetagameEnergyCache::Charges() const {
    // Players whose club membership has ended may have more charges than the new maximum.
    return std::min(charges, MaxCharges());
}
void MetagameEnergyCache::SetCharges(int value) {
    charges = std::min(value, MaxCharges());
}

bool MetagameEnergyCache::HasEnoughEnergyForPvP() const {
    return !Enabled() || HasUnlimitedEnergy() || Charges() >= Config().ChargesPerMatch();
}
bool MetagameEnergyCache::HasUnlimitedEnergy() const {
    return AppDateTime::UtcNow() < unlimitedEnergyUntil;
}
Engine::TimeSpan MetagameEnergyCache::UnlimitedEnergyTimeRemaining() const {
    return unlimitedEnergyUntil - AppDateTime::UtcNow();
}

Engine::TimeSpan MetagameEnergyCache::FreeRechargeTimeRemaining() const {
    Engine::TimeSpan interval = Config().FreeRechargeDuration();
    // Any result above zero keeps the tick from recharging. With an interval of zero, it would
    // otherwise add a charge on each tick.
    if (!Enabled() || interval == Engine::TimeSpan()) return Engine::TimeSpan::FromHours(1);
    return std::max(Engine::TimeSpan(), freeRechargeStartedAt + interval - AppDateTime::UtcNow());
}

void MetagameEnergyCache::ConsumePvPEnergy() {
    if (!HasUnlimitedEnergy()) Consume(Config().ChargesPerMatch());
}
void MetagameEnergyCache::Consume(int amount) {
    if (!Enabled()) return;
    // Checked before the charges are taken: a new interval starts only if none was running.
    // Otherwise the player would lose the progress towards the next charge with every match.
    if (IsFull()) freeRechargeStartedAt = AppDateTime::UtcNow();
    SetCharges(Charges() - amount);
    NotifyObservers();
}
void MetagameEnergyCache::Refill() {
    if (!Enabled()) return;
    SetCharges(MaxCharges());
    freeRechargeStartedAt = {};
    NotifyObservers();
}
void MetagameEnergyCache::Recharge(int amount, bool nextInterval) {
    if (!Enabled()) return;
    SetCharges(Charges() + amount);
    // Start the next interval where the last one ended, so that time without ticks also counts.
    if (nextInterval) {
        // IsFull must see the new charges, so this comes after SetCharges. With 30-minute
        // intervals started at 10:00, a tick at 11:05 adds one charge and moves the start to
        // 10:30, and the next tick adds another and moves it to 11:00.
        freeRechargeStartedAt = IsFull() ? Engine::DateTime() : freeRechargeStartedAt + Config().FreeRechargeDuration();
    }
    NotifyObservers();
}
void MetagameEnergyCache::UpdateUnlimitedEnergy(Engine::TimeSpan duration) {
    if (!Enabled()) return;
    // Adds to the time that is left: at 12:00, one more hour gives 13:30 if the energy lasted
    // until 12:30, but 13:00 if it ended at 11:00.
    unlimitedEnergyUntil = std::max(unlimitedEnergyUntil, AppDateTime::UtcNow()) + duration;
    trackUnlimitedEnergy = true;
    NotifyObservers();
}

void MetagameEnergyCache::ExecuteOnTick() {
    // Before the first UpdateCache, the charges and dates are only defaults, and no recharge may
    // be derived from them.
    if (!Enabled() || !initialized) return;
    if (!IsFull() && FreeRechargeTimeRemaining() == Engine::TimeSpan()) Recharge(1, true);
    // The end of unlimited energy is only a matter of time passing, so the flag is needed to
    // notify the observers of it, and to do so once.
    if (trackUnlimitedEnergy && !HasUnlimitedEnergy()) {
        trackUnlimitedEnergy = false;
        NotifyObservers();
    }
}

}  // namespace Stratolance
