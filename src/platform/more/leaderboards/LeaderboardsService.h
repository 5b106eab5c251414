#pragma once

#include "platform/more/leaderboards/Leaderboard.h"

namespace Harrowen::Platform {

class PlatformAccountManager;

/// Gives games their leaderboards. These can be asked at once; their requests wait for the login.
class LeaderboardsService {
public:
    LeaderboardsService(const PlatformNetworking& networking, PlatformAccountManager& accounts,
                        FilePersistency cacheFile, PlatformMetrics& metrics, const PlatformLogger& logger);

    /// T is what the game keeps beside the scores; without it there is none.
    template <class T = void>
    Leaderboards::Leaderboard<T> Fetch(std::string leaderboardId) const {
        return {std::move(leaderboardId), source};
    }

private:
    const std::shared_ptr<Leaderboards::LeaderboardSource> source;
};

}  // namespace Harrowen::Platform
