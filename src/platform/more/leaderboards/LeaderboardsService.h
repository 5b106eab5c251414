#pragma once

#include "platform/more/leaderboards/Leaderboard.h"

namespace Harrowen::Platform {

class PlatformAccountManager;

/// Provides the game's leaderboards. They can be used immediately; their requests wait for the login.
class LeaderboardsService {
public:
    LeaderboardsService(const PlatformNetworking& networking, PlatformAccountManager& accounts,
                        FilePersistency cacheFile, PlatformMetrics& metrics, const PlatformLogger& logger);

    /// T is the type of the additional data that is stored with the scores.
    template <class T = void>
    Leaderboards::Leaderboard<T> Fetch(std::string leaderboardId) const {
        return {std::move(leaderboardId), source};
    }

private:
    const std::shared_ptr<Leaderboards::LeaderboardSource> source;
};

}  // namespace Harrowen::Platform
