/*
 * Finds the region with the lowest average ping and decides which region name to use for matches.
 * FindClosestRegion asks for the server addresses of each region, Measure pings them and stores
 * the winner in closestRegion. GetCurrentRegionName weighs that against the player's setting and
 * the feature toggles.
 */
#include "metagame/matchmaking/MatchmakingRegion.h"

#include <algorithm>
#include <limits>

#include "data/match/MatchRegions.h"
#include "engine/net/UdpSocket.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "protocol/account_match/ips_per_region.pb.h"

namespace Stratolance {
namespace {

/// Returns the ping in milliseconds. Empty if the server doesn't answer.
Engine::Task<std::optional<double>> PingServer(std::string host) {
    try {
        auto addresses = co_await Engine::Resolve(host);
        // Caught below, so that it is logged and treated like a failed ping.
        if (addresses.empty()) throw std::runtime_error(host + " has no address");
        if (addresses[0].starts_with("127.")) co_return 0;  // the server runs on this machine
        Engine::PingReply reply = co_await Engine::Ping(addresses[0]);
        if (reply.time) co_return reply.time->TotalMilliseconds();
        Logger::GetLogger()->LogInfo("ClosestGameServerFinder :: FindClosestRegion :: {0}", reply.error);
    } catch (const Engine::TaskCancelled&) {
        // Cancellation must reach the awaiting coroutine instead of passing for a server that
        // doesn't answer.
        throw;
    } catch (const std::exception& error) {
        Logger::LogError("ClosestGameServerFinder :: FindClosestRegion :: [error: {0}]", error.what());
    }
    co_return std::nullopt;
}

}  // namespace

void MatchmakingRegion::FindClosestRegion() {
    // Only the first call measures; later ones return at once.
    if (std::exchange(initialized, true)) return;
    matchmaking.SampleRooms([self = Engine::Ref(this)](const protos::GetIPsPerRegionResponse& reply) {
        Addresses regions;
        for (auto& region : reply.ips_per_region()) {
            regions.push_back({region.key(), {region.value().ips().begin(), region.value().ips().end()}});
        }
        Measure(self, std::move(regions));
    });
}

// The arguments are taken by value because the coroutine goes on after its caller has returned.
Engine::Task<> MatchmakingRegion::Measure(Engine::Ref<MatchmakingRegion> self, Addresses regions) {
    double shortest = std::numeric_limits<double>::max();
    std::string closest;
    // One region at a time, so that the measurements don't disturb each other.
    for (auto& [code, hosts] : regions) {
        std::vector<Engine::Task<std::optional<double>>> pings;
        for (const std::string& host : hosts) pings.push_back(PingServer(host));
        double sum = 0;
        int answers = 0;
        for (auto& ping : pings) {
            std::optional<double> time = co_await ping;
            // Left out of the average instead of counting as 0. Answers of 40 and 60 ms plus a
            // silent server give 50 ms, which loses to a region with 45 ms.
            if (!time) continue;
            sum += *time;
            ++answers;
        }
        // Checking for no answers first avoids a division by zero. In a tie the earlier region
        // stays.
        if (answers == 0 || sum / answers >= shortest) continue;
        shortest = sum / answers;
        closest = code;
    }
    // The object may have been destroyed during the pings.
    if (self) self->closestRegion = GetGameplayRegion(closest);
}

std::string MatchmakingRegion::GetCurrentRegionName() const {
    const MetagameFeatureToggles& toggles = caches.featureToggles->Toggles();
    GameplayRegion chosen = Settings::GameplayRegion;
    std::string name = GetRegionName(chosen == GameplayRegion::Automatic ? closestRegion : chosen);
    const auto& available = toggles.regionsAvailable;
    bool offered = std::find(available.begin(), available.end(), name) != available.end();
    // The player's choice only counts if selection is enabled and the region is on offer.
    // Otherwise the closest region is used, without a look at the list.
    return toggles.regionSelectionEnabled && offered ? name : GetRegionName(closestRegion);
}

GameplayRegion MatchmakingRegion::GetGameplayRegion(std::string_view regionCode) {
    // Enum values follow the order of MatchRegions, shifted by one: index 0 becomes 1. An unknown
    // code yields the array's size and falls back to NorthAmerica.
    const auto region = std::ranges::find(MatchRegions, regionCode) - MatchRegions;
    return region < std::ssize(MatchRegions) ? GameplayRegion(region + 1) : GameplayRegion::NorthAmerica;
}
std::string MatchmakingRegion::GetRegionName(GameplayRegion region) {
    // Reverses that shift, so 3 reads index 2. Automatic is raised to 1 and gives the first
    // region.
    return MatchRegions[std::max(int(region), 1) - 1];  // 0 is Automatic
}

}  // namespace Stratolance
