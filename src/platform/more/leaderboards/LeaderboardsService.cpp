/*
 * Builds the one LeaderboardSource that the Leaderboards from Fetch share, giving it network
 * access together with the login task, and a cache file with the metrics and a logger of its own.
 */
#include "platform/more/leaderboards/LeaderboardsService.h"

#include "platform/core/account/WhenAuthenticated.h"

namespace Harrowen::Platform {

LeaderboardsService::LeaderboardsService(const PlatformNetworking& networking, PlatformAccountManager& accounts,
                                         FilePersistency cacheFile, PlatformMetrics& metrics,
                                         const PlatformLogger& logger)
    : source(new Leaderboards::LeaderboardSource({networking, WhenAuthenticated(accounts)},
                                                 {std::move(cacheFile), metrics, logger.Extend("[Leaderboards]")})) {}

}  // namespace Harrowen::Platform
