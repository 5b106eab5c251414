#pragma once

#include "data/PlayerState.h"

namespace Stratolance {

class MetagameCacheCollection;

/// Provides the data of the local player that the configuration's rules depend on. Reads it from the caches.
class MetagamePlayerState final : public IPlayerState {
public:
    explicit MetagamePlayerState(const MetagameCacheCollection& caches) : caches(caches) {}

    int64_t XP() const override;
    int Tier() const override;
    const Stratolance::Rank* Rank() const override;
    int64_t CreatedAtUnix() const override;
    const protos::SplitServer* Server() const override;
    bool HasDivAduzPass() const override;
    bool CanExtendDivAduz() const override;
    double RewardsMultiplier() const override;
    std::vector<std::string> OwnedAircrafts() const override;
    bool IsOwned(std::string_view aircraftId) const override;
    bool NeedsEnergy() const override;
    bool IsEnergyFull() const override;
    bool IsLootboxDeliveryRunning() const override;
    bool IsUpgradeDeliveryRunning() const override;

private:
    const MetagameCacheCollection& caches;
};

}  // namespace Stratolance
