#pragma once

#include <string>
#include <string_view>

#include "core/preferences/Settings.h"
#include "engine/world/Task.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameMatchmakingRequestor;

/// The region where the player's matches run: the one chosen in the settings, or else the one with the shortest ping.
class MatchmakingRegion : public Engine::Object {
public:
    MatchmakingRegion(const MetagameCacheCollection& caches, MetagameMatchmakingRequestor& matchmaking)
        : caches(caches), matchmaking(matchmaking) {}

    /// Measures the ping to all regions. Call it after the login; further calls do nothing.
    void FindClosestRegion();
    /// North America until FindClosestRegion has finished.
    GameplayRegion ClosestRegion() const { return closestRegion; }

    /// Returns the region to pass to FindMatch, such as "eu". Ignores the player's setting if the server doesn't offer
    /// that region.
    std::string GetCurrentRegionName() const;

    // Conversions from and to the names "na", "ap", "eu" and "sa". Anything else becomes North America.

    static GameplayRegion GetGameplayRegion(std::string_view regionCode);
    static std::string GetRegionName(GameplayRegion region);

private:
    using Addresses = std::vector<std::pair<std::string, std::vector<std::string>>>;
    static Engine::Task<> Measure(Engine::Ref<MatchmakingRegion> self, Addresses regions);

    const MetagameCacheCollection& caches;
    MetagameMatchmakingRequestor& matchmaking;
    bool initialized = false;
    GameplayRegion closestRegion = GameplayRegion::NorthAmerica;
};

}  // namespace Stratolance
