#pragma once

#include "libs/persistence/FilePersistency.h"
#include "platform/core/telemetry/PlatformMetrics.h"
#include "platform/more/leaderboards/Entity.h"
#include "platform/more/leaderboards/LeaderboardQuery.h"

namespace Harrowen::Platform::Leaderboards {

/// The last answer to every query, kept in a file, so that a leaderboard can be shown before the network answers. What
/// is older than 12 hours when the game starts is forgotten.
class OstrelCache {
public:
    OstrelCache(FilePersistency file, PlatformMetrics& metrics, const PlatformLogger& logger);

    void Store(const LeaderboardQuery& query, std::vector<StoredEntity> entities);
    /// Null when there is no answer yet.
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
    /// By the query's key.
    Table cache;
};

}  // namespace Harrowen::Platform::Leaderboards
