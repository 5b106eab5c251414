/*
 * Keeps leaderboard answers in a table in memory and mirrors it to a file. The constructor loads
 * the file, counts and drops what is too old, and writes the rest back. Later, each Store rewrites
 * the file, while Find reads only the table. File errors are logged and never reach the caller.
 */
#include "platform/more/leaderboards/OstrelCache.h"

#include "engine/world/World.h"

namespace Harrowen::Platform::Leaderboards {
namespace {

const Engine::TimeSpan LongestAge = Engine::TimeSpan::FromHours(12);

}  // namespace

OstrelCache::OstrelCache(FilePersistency file, PlatformMetrics& metrics, const PlatformLogger& logger)
    : file(std::move(file)), logger(logger) {
    const auto valid = metrics.CreateCounter("harrowen.platform.sdk.leaderboards.cache_hits_valid",
                                             "Leaderboards SDK valid cache hits");
    const auto expired = metrics.CreateCounter("harrowen.platform.sdk.leaderboards.cache_hits_expired",
                                               "Leaderboards SDK expired cache hits");
    // Age is checked only here. At a start at 20:00, an answer from 07:59 is dropped and one from
    // 08:00 is kept.
    const Engine::DateTime oldest = Engine::World::Current().Time().UtcNow() - LongestAge;
    for (auto& [key, data] : Load()) {
        const bool isExpired = data.WriteTime < oldest;
        (isExpired ? expired : valid)->Add(1);
        if (!isExpired) cache[key] = data;
    }
    Save();
}

OstrelCache::Table OstrelCache::Load() const {
    try {
        return file.Read<Table>().value_or(Table());
    } catch (const std::exception& error) {
        logger.LogWarning(std::string("Begins without the known leaderboards: ") + error.what());
        return {};
    }
}

void OstrelCache::Save() const {
    try {
        file.Write(cache);
    } catch (const std::exception& error) {
        logger.LogWarning(std::string("Can't keep the leaderboards: ") + error.what());
    }
}

void OstrelCache::Store(const LeaderboardQuery& query, std::vector<StoredEntity> entities) {
    cache[std::to_string(query.CacheKey())] = {Engine::World::Current().Time().UtcNow(), std::move(entities)};
    Save();
}

// The pointer leads into the table, so copy the entities if they are needed beyond the next Store.
const std::vector<StoredEntity>* OstrelCache::Find(const LeaderboardQuery& query) const {
    const OstrelCacheData* data = cache.Find(std::to_string(query.CacheKey()));
    return data ? &data->Entities : nullptr;
}

}  // namespace Harrowen::Platform::Leaderboards
