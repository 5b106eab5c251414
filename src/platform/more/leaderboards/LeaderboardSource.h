#pragma once

#include "platform/more/leaderboards/OstrelApi.h"
#include "platform/more/leaderboards/OstrelCache.h"

namespace Harrowen::Platform::Leaderboards {

/// Where all leaderboards get their entities, whatever the game reads the metadata as.
struct LeaderboardSource : Engine::Object {
    const OstrelApi api;
    OstrelCache cache;

    LeaderboardSource(OstrelApi api, OstrelCache cache) : api(std::move(api)), cache(std::move(cache)) {}

    using Found = Result<std::vector<StoredEntity>>;
    /// Asks the service and remembers what it says.
    Engine::Task<Found> Fetch(LeaderboardQuery query);
    /// The query is for one entity. Its metadata is what the cache knows: the service tells none.
    Engine::Task<Found> UpsertScore(LeaderboardQuery query, int64_t score, int32_t scoreTtlInSeconds);
};

}  // namespace Harrowen::Platform::Leaderboards
