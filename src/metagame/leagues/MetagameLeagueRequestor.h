#pragma once

#include <optional>

#include "core/ticks/TickSystem.h"
#include "engine/base/Time.h"
#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class AuthenticateResponse;
class GetLeagueInfoResponse;
class Rewards;
}  // namespace protos

namespace Stratolance {

/// Fetches the player's result of each league season and applies its rewards. The server needs some time to calculate
/// it, so requests are repeated after the end of a season until there is a result.
class MetagameLeagueRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameLeagueRequestor(const MetagameServices& services);

    void RunGetLeagueInfo(OnSuccess<protos::GetLeagueInfoResponse> success = {}, OnFailure failure = {});

    /// Call it with the answer to each login, before the caches are updated. Applies the league result that the answer
    /// may contain after a lost connection. Does nothing at the first login, when the player cache reads the result
    /// itself.
    void HookPlayerData(const protos::AuthenticateResponse& login);

    // Cheats for testing.

    void SetLeagueScore(int64_t score, OnSuccess<> success = {}, OnFailure failure = {});
    void SetLeagueIndex(int index, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    void TakeNews(const protos::GetLeagueInfoResponse& news);
    void ApplyLeaguePromotionRewards(const protos::Rewards& rewards);
    void FinishPoll(bool hasResult);

    Engine::DateTime lastLeagueUpdatedAt, leagueInfoLastRequestedAt;
    bool waitingForLeagueInfoResponse = false;
    int leagueInfoRetries = 0;
    // Seconds to wait before the next request.
    int leagueInfoBackoff = 0;
    /// Random number of seconds to wait after the end of a season, so that not all clients send their request at once.
    /// Empty until the configuration is loaded.
    std::optional<int> waitProcessTimeDelay;
};

}  // namespace Stratolance
