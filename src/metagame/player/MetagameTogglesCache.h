#pragma once

#include <string>
#include <vector>

#include "metagame/cache/MetagameCache.h"

namespace protos {
class FeatureToggles;
}

namespace Stratolance {

struct LeaderboardToggles {
    bool globalEnabled = false, regionalEnabled = false, leagueEnabled = false, clansEnabled = false;
};

/// Features that the server has enabled for this player.
struct MetagameFeatureToggles {
    bool dailyOffersEnabled = false, regionSelectionEnabled = false, chatEnabled = false;
    /// Regions that the player can choose for matches, such as "eu" and "na".
    std::vector<std::string> regionsAvailable;
    LeaderboardToggles leaderboards;
};

/// Holds the feature toggles of the last login. Doesn't notify observers.
class MetagameTogglesCache final : public MetagameCache<MetagameTogglesCache> {
public:
    void UpdateCache(const protos::FeatureToggles& message);
    const MetagameFeatureToggles& Toggles() const { return toggles; }

private:
    MetagameFeatureToggles toggles;
};

}  // namespace Stratolance
