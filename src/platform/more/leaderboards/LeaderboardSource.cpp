/*
 * Connects the service to the cache: Fetch stores what the service returns, and UpsertScore merges
 * a new score and rank into the cached entry. Successful results hold at least one entity, which
 * Leaderboard relies on when it takes the first. Failures leave the cache unchanged.
 */
#include "platform/more/leaderboards/LeaderboardSource.h"

#include "platform/more/leaderboards/LeaderboardException.h"

namespace Harrowen::Platform::Leaderboards {
namespace {

constexpr int LargestPage = 100;

std::exception_ptr NothingFound() {
    return std::make_exception_ptr(LeaderboardException(LeaderboardException::NotFound));
}

}  // namespace

Engine::Task<LeaderboardSource::Found> LeaderboardSource::Fetch(LeaderboardQuery query) {
    // Sizes 1 and 100 pass, 0 and 101 fail before anything is sent. Queries without pages skip the
    // check, as their pageSize is normally 0.
    if (query.HasPages() && (query.pageSize < 1 || query.pageSize > LargestPage)) {
        co_return Found::Error(
            std::make_exception_ptr(std::out_of_range("pageSize: page size must be between 1 and 100")));
    }
    const Found found = co_await api.Fetch(query);
    if (!found.IsSuccessful()) co_return found;
    std::vector<StoredEntity> members = found.Value();
    // Must precede resize(1), which would otherwise invent a blank entity.
    if (members.empty()) co_return Found::Error(NothingFound());
    if (query.kind == QueryKind::MemberScoreAndRank) members.resize(1);
    if (!query.HasPages()) {
        // Use the ids in the answer as the key, because the service may not know all requested ones.
        query.entityIds.clear();
        for (const StoredEntity& member : members) query.entityIds.push_back(member.id);
    }
    cache.Store(query, members);
    co_return Found::Success(std::move(members));
}

Engine::Task<LeaderboardSource::Found> LeaderboardSource::UpsertScore(LeaderboardQuery query, int64_t score,
                                                                      int32_t scoreTtlInSeconds) {
    const std::string id = query.entityIds.at(0);
    const Result<EntityUpdate> update = co_await api.UpsertScore(query.leaderboardId, id, score, scoreTtlInSeconds);
    if (!update.IsSuccessful()) co_return Found::Error(update.Exception());
    if (update.Value().id != id) co_return Found::Error(NothingFound());
    const std::vector<StoredEntity>* known = cache.Find(query);
    // With 50 points cached and a new score of 80 at rank 4, the result has 80, rank 4 and the
    // cached metadata. Only this single-entity answer is updated, not cached pages.
    StoredEntity entity = known && !known->empty() ? known->front() : StoredEntity();
    entity.id = id;
    entity.score = score;
    entity.rank = update.Value().rank;
    cache.Store(query, {entity});
    co_return Found::Success({entity});
}

}  // namespace Harrowen::Platform::Leaderboards
