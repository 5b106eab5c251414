#pragma once

#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/leaderboards/Entity.h"
#include "platform/more/leaderboards/LeaderboardQuery.h"

namespace Harrowen::Platform::Leaderboards {

struct OstrelResponse {
    std::vector<StoredEntity> members;
    /// Explains why the request was refused. Empty after success.
    std::string reason;
    void Describe(Engine::Fields& fields) { fields("members", members)("reason", reason); }
};

struct EntityUpdate {
    std::string id;
    int32_t rank = 0;
    void Describe(Engine::Fields& fields) { fields("publicID", id)("rank", rank); }
};

/// Sends the requests to the leaderboard service, after the player has logged in. Failures are LeaderboardExceptions.
class OstrelApi {
public:
    OstrelApi(const PlatformNetworking& networking, Engine::Task<> authenticated)
        : networking(networking), authenticated(std::move(authenticated)) {}

    Engine::Task<Result<std::vector<StoredEntity>>> Fetch(const LeaderboardQuery& query) const;
    /// scoreTtlInSeconds is the lifetime of the score. -1 uses the service's default.
    Engine::Task<Result<EntityUpdate>> UpsertScore(const std::string& leaderboardId, const std::string& entityId,
                                                   int64_t score, int32_t scoreTtlInSeconds) const;

private:
    PlatformRequest RequestFor(const LeaderboardQuery& query) const;

    const PlatformNetworking networking;
    const Engine::Task<> authenticated;
};

}  // namespace Harrowen::Platform::Leaderboards
