#pragma once

#include "match/control/client/PlayerAccount.h"

namespace Stratolance {

class MetagameCacheCollection;
class MetagameRequestorCollection;

/// The player's account, as matches see it.
class MatchAccount final : public Match::IPlayerAccount {
public:
    /// Without a server there are no requestors.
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
