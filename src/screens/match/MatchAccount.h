#pragma once

#include "match/control/client/PlayerAccount.h"

namespace Stratolance {

class MetagameCacheCollection;
class MetagameRequestorCollection;

/// Gives the match access to the player's account.
class MatchAccount final : public Match::IPlayerAccount {
public:
    /// requestors is null if the game runs without a server.
    MatchAccount(MetagameCacheCollection& caches, MetagameRequestorCollection* requestors)
        : caches(caches), requestors(requestors) {}

    int TotalBattles() const override;
    void ConsumePvPEnergy() override;
    void UpdateEnergy(const Match::SetEnergyArgs& energy) override;
    std::string RegionName() const override;
    void InstantRespawn() override;

private:
    MetagameCacheCollection& caches;
    MetagameRequestorCollection* requestors;
};

}  // namespace Stratolance
