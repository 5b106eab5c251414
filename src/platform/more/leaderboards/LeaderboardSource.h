#pragma once

#include "platform/more/leaderboards/OstrelApi.h"
#include "platform/more/leaderboards/OstrelCache.h"

namespace Harrowen::Platform::Leaderboards {

/// Fetches leaderboard entries from the service and caches them. Shared by all leaderboards, so it leaves the metadata
/// of the entries as JSON.
struct LeaderboardSource : Engine::Object {
    const OstrelApi api;
    OstrelCache cache;

    LeaderboardSource(OstrelApi api, OstrelCache cache) : api(std::move(api)), cache(std::move(cache)) {}

    using Found = Result<std::vector<StoredEntity>>;
    /// Requests the entities from the service and caches the answer.
    Engine::Task<Found> Fetch(LeaderboardQuery query);
    /// query must name exactly one entity. The metadata comes from the cache, because the service doesn't return it.
    Engine::Task<Found> UpsertScore(LeaderboardQuery query, int64_t score, int32_t scoreTtlInSeconds);
};

}  // namespace Harrowen::Platform::Leaderboards
