#pragma once

#include "engine/base/TypeName.h"
#include "platform/more/leaderboards/LeaderboardException.h"
#include "platform/more/leaderboards/LeaderboardSource.h"

namespace Harrowen::Platform::Leaderboards {

/// One leaderboard. Copies share their data and may outlive LeaderboardsService. The functions for cached entities
/// return the last answer to the same call, possibly from an earlier run of the game, or null if there is none.
template <class T = void>
class Leaderboard {
public:
    using Entry = Entity<T>;
    using Entries = std::vector<Entry>;

    Leaderboard(std::string id, std::shared_ptr<LeaderboardSource> source)
        : id(std::move(id)), source(std::move(source)) {}

    Engine::Task<Result<Entry>> FetchEntity(const std::string& entityId) const {
        return First(source->Fetch(One(entityId)));
    }
    std::optional<Entry> TryGetCachedEntity(const std::string& entityId) const {
        const auto found = Cached(One(entityId));
        return found && !found->empty() ? std::optional(found->front()) : std::nullopt;
    }

    /// Returns the requested entities in the order of the service's answer, without those that the service doesn't
    /// know.
    Engine::Task<Result<Entries>> FetchEntities(const std::vector<std::string>& entityIds) const {
        return All(source->Fetch(Several(entityIds)));
    }
    std::optional<Entries> TryGetCachedEntities(const std::vector<std::string>& entityIds) const {
        return Cached(Several(entityIds));
    }

    /// pageSize must be from 1 to 100.
    Engine::Task<Result<Entries>> FetchEntitiesAroundEntity(const std::string& entityId, int pageSize = 10) const {
        return All(source->Fetch(Around(entityId, pageSize)));
    }
    std::optional<Entries> TryGetCachedEntitiesAroundEntity(const std::string& entityId, int pageSize = 10) const {
        return Cached(Around(entityId, pageSize));
    }

    /// Fails with LeaderboardException::NotFound as long as nobody has a score.
    Engine::Task<Result<Entries>> FetchTopEntities(int pageSize = 10) const {
        return All(source->Fetch(Top(pageSize)));
    }
    std::optional<Entries> TryGetCachedTopEntities(int pageSize = 10) const { return Cached(Top(pageSize)); }

    /// Sets the score, even if the old one was better. Returns the entity with its new rank. Its metadata comes from
    /// the cache, because the service doesn't return it. It has none if the cached metadata can't be converted to T.
    Engine::Task<Result<Entry>> UpsertScore(const std::string& entityId, int64_t score,
                                            int32_t scoreTtlInSeconds = -1) const {
        return Updated(source->UpsertScore(One(entityId), score, scoreTtlInSeconds));
    }

private:
    using Found = LeaderboardSource::Found;

    LeaderboardQuery Query(QueryKind kind, std::vector<std::string> entityIds, int pageSize = 0) const {
        const bool isAnything = std::is_void_v<T> || std::is_same_v<T, Engine::Json>;
        return {kind, id, isAnything ? "Object" : Engine::TypeName(typeid(T)), std::move(entityIds), pageSize};
    }
    LeaderboardQuery One(const std::string& entityId) const { return Query(QueryKind::MemberScoreAndRank, {entityId}); }
    LeaderboardQuery Several(const std::vector<std::string>& entityIds) const {
        return Query(QueryKind::MultipleMembersScoreAndRank, entityIds);
    }
    LeaderboardQuery Around(const std::string& entityId, int pageSize) const {
        return Query(QueryKind::MembersAroundMember, {entityId}, pageSize);
    }
    LeaderboardQuery Top(int pageSize) const { return Query(QueryKind::TopNMembers, {}, pageSize); }

    /// Null if the metadata can't be converted to T, which may happen after an update of the game.
    static std::optional<Entries> Typed(const std::vector<StoredEntity>& stored) {
        Entries entries;
        try {
            for (const StoredEntity& entity : stored) {
                Entry& entry = entries.emplace_back();
                static_cast<Entity<>&>(entry) = entity;
                if constexpr (!std::is_void_v<T>) {
                    if (entity.metadata) entry.metadata = Engine::FromJson<T>(*entity.metadata);
                }
            }
        } catch (const Engine::JsonError&) {
            return std::nullopt;
        }
        return entries;
    }
    std::optional<Entries> Cached(const LeaderboardQuery& query) const {
        const std::vector<StoredEntity>* stored = source->cache.Find(query);
        return stored ? Typed(*stored) : std::nullopt;
    }
    static Engine::Task<Result<Entries>> All(Engine::Task<Found> asked) {
        const Found found = co_await asked;
        if (!found.IsSuccessful()) co_return Result<Entries>::Error(found.Exception());
        if (auto entries = Typed(found.Value())) co_return Result<Entries>::Success(std::move(*entries));
        co_return Result<Entries>::Error(std::make_exception_ptr(LeaderboardException(LeaderboardException::NotFound)));
    }
    static Engine::Task<Result<Entry>> First(Engine::Task<Found> asked) {
        const Result<Entries> found = co_await All(std::move(asked));
        if (!found.IsSuccessful()) co_return Result<Entry>::Error(found.Exception());
        co_return Result<Entry>::Success(found.Value().front());
    }
    static Engine::Task<Result<Entry>> Updated(Engine::Task<Found> asked) {
        const Found found = co_await asked;
        if (!found.IsSuccessful()) co_return Result<Entry>::Error(found.Exception());
        Entry entry;
        static_cast<Entity<>&>(entry) = found.Value().front();
        if (const auto readable = Typed(found.Value())) entry = readable->front();
        co_return Result<Entry>::Success(std::move(entry));
    }

    std::string id;
    std::shared_ptr<LeaderboardSource> source;
};

}  // namespace Harrowen::Platform::Leaderboards
