#pragma once

#include "core/ticks/TickSystem.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class Energy;
}

namespace Stratolance {

class EnergyData;
class MetagamePlayerCache;
class RemoteConfigCollection;

/// The player's energy: charges that online matches consume. Until all charges are full, one is added after each
/// recharge interval. If the configuration disables energy, the charges never change and matches are always allowed.
class MetagameEnergyCache final : public MetagameCache<MetagameEnergyCache>, public ITickRunner {
public:
    MetagameEnergyCache(const RemoteConfigCollection& configs, TickSystem& ticks, const MetagamePlayerCache& player);

    void UpdateCache(const protos::Energy& energy);

    bool Enabled() const;
    /// Can be negative, because Consume doesn't check whether enough charges are left.
    int Charges() const;
    int MaxCharges() const;
    /// Returns the maximum without the extra charges of club members.
    int MaxChargesRaw() const;
    bool IsFull() const { return Enabled() && Charges() >= MaxCharges(); }
    bool HasEnoughEnergyForPvP() const;
    bool HasUnlimitedEnergy() const;
    /// Negative if the time is over.
    Engine::TimeSpan UnlimitedEnergyTimeRemaining() const;
    Engine::DateTime UnlimitedEnergyUntil() const { return unlimitedEnergyUntil; }
    /// Start of the current recharge interval. DateTime() if all charges are full.
    Engine::DateTime FreeRechargeStartedAt() const { return freeRechargeStartedAt; }
    /// Returns the time until the next charge. Always one hour if energy or recharging is disabled.
    Engine::TimeSpan FreeRechargeTimeRemaining() const;

    /// Consumes the charges for an online match, unless the player has unlimited energy.
    void ConsumePvPEnergy();
    void Consume(int amount);
    void Refill();
    /// Adds charges. Pass true for nextInterval if a recharge interval has ended, to start the next one.
    void Recharge(int amount, bool nextInterval);
    void UpdateUnlimitedEnergy(Engine::TimeSpan duration);

    void ExecuteOnTick() override;

private:
    const EnergyData& Config() const;
    void SetCharges(int value);

    const RemoteConfigCollection& configs;
    const MetagamePlayerCache& player;
    bool initialized = false, trackUnlimitedEnergy = false;
    int charges = 0;
    Engine::DateTime freeRechargeStartedAt, unlimitedEnergyUntil;
};

}  // namespace Stratolance
