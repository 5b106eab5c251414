#pragma once

#include "libs/persistence/FilePersistency.h"
#include "platform/core/telemetry/PlatformMetrics.h"
#include "platform/more/leaderboards/Entity.h"
#include "platform/more/leaderboards/LeaderboardQuery.h"

namespace Harrowen::Platform::Leaderboards {

/// Stores the last answer to every query in a file, so that leaderboards can be shown before the service answers.
/// Answers that are older than 12 hours are deleted when the game starts.
class OstrelCache {
public:
    OstrelCache(FilePersistency file, PlatformMetrics& metrics, const PlatformLogger& logger);

    void Store(const LeaderboardQuery& query, std::vector<StoredEntity> entities);
    /// Null if no answer is cached.
    const std::vector<StoredEntity>* Find(const LeaderboardQuery& query) const;

private:
    struct OstrelCacheData {
        Engine::DateTime WriteTime;
        std::vector<StoredEntity> Entities;
        void Describe(Engine::Fields& fields) { fields("WriteTime", WriteTime)("Entities", Entities); }
    };
    using Table = Engine::OrderedMap<std::string, OstrelCacheData>;
    Table Load() const;
    void Save() const;

    const FilePersistency file;
    const PlatformLogger logger;
    /// Answers by LeaderboardQuery::CacheKey.
    Table cache;
};

}  // namespace Harrowen::Platform::Leaderboards
