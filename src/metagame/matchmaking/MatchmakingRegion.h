#pragma once

#include <string>
#include <string_view>

#include "core/preferences/Settings.h"
#include "engine/world/Task.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameMatchmakingRequestor;

/// Where in the world the player's matches run: where he wants it, or else where the answers come fastest from.
class MatchmakingRegion : public Engine::Object {
public:
    MatchmakingRegion(const MetagameCacheCollection& caches, MetagameMatchmakingRequestor& matchmaking)
        : caches(caches), matchmaking(matchmaking) {}

    /// Pings the regions, once. After the login.
    void FindClosestRegion();
    /// North America until it is found.
    GameplayRegion ClosestRegion() const { return closestRegion; }

    /// For FindMatch: "eu"
    std::string GetCurrentRegionName() const;

    // "na", "ap", "eu" and "sa"; North America for everything else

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
