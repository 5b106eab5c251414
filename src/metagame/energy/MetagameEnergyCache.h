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

/// The fuel that online matches use up. While some is missing, one charge comes back after each interval. Where the
/// configuration switches energy off, nothing changes it and nobody lacks any.
class MetagameEnergyCache final : public MetagameCache<MetagameEnergyCache>, public ITickRunner {
public:
    MetagameEnergyCache(const RemoteConfigCollection& configs, TickSystem& ticks, const MetagamePlayerCache& player);

    void UpdateCache(const protos::Energy& energy);

    bool Enabled() const;
    /// May be negative.
    int Charges() const;
    int MaxCharges() const;
    /// Without those of club members.
    int MaxChargesRaw() const;
    bool IsFull() const { return Enabled() && Charges() >= MaxCharges(); }
    bool HasEnoughEnergyForPvP() const;
    bool HasUnlimitedEnergy() const;
    /// Negative once it is over.
    Engine::TimeSpan UnlimitedEnergyTimeRemaining() const;
    Engine::DateTime UnlimitedEnergyUntil() const { return unlimitedEnergyUntil; }
    /// The smallest date while no charge is on its way.
    Engine::DateTime FreeRechargeStartedAt() const { return freeRechargeStartedAt; }
    /// Until the next charge.
    Engine::TimeSpan FreeRechargeTimeRemaining() const;

    /// What an online match costs.
    void ConsumePvPEnergy();
    void Consume(int amount);
    void Refill();
    /// With nextInterval the amount is what the running interval brought.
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
