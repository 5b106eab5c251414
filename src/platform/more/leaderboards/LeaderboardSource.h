#pragma once

#include "platform/more/leaderboards/OstrelApi.h"
#include "platform/more/leaderboards/OstrelCache.h"

namespace Harrowen::Platform::Leaderboards {

/// Where all leaderboards get their entities, whatever the game reads the metadata as.
struct LeaderboardSource {
    OstrelApi api;
    OstrelCache cache;

    using Found = Result<std::vector<StoredEntity>>;
    /// Asks the service and remembers what it says.
    static Engine::Task<Found> Fetch(std::shared_ptr<LeaderboardSource> source, LeaderboardQuery query);
    /// The query is for one entity. Its metadata is what the cache knows: the service tells none.
    static Engine::Task<Found> UpsertScore(std::shared_ptr<LeaderboardSource> source, LeaderboardQuery query,
                                           int64_t score, int32_t scoreTtlInSeconds);
};

}  // namespace Harrowen::Platform::Leaderboards
