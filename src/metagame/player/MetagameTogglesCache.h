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

/// What the server switches on for this player.
struct MetagameFeatureToggles {
    bool dailyOffersEnabled = false, regionSelectionEnabled = false, chatEnabled = false;
    /// Where matches can be played: "eu", "na", …
    std::vector<std::string> regionsAvailable;
    LeaderboardToggles leaderboards;
};

/// Read when needed: nobody is told of changes.
class MetagameTogglesCache final : public MetagameCache<MetagameTogglesCache> {
public:
    void UpdateCache(const protos::FeatureToggles& message);
    const MetagameFeatureToggles& Toggles() const { return toggles; }

private:
    MetagameFeatureToggles toggles;
};

}  // namespace Stratolance
