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

    /// Applies a league result that arrives with the login after a lost connection: the server sends it only once. Does
    /// nothing at the first login, which fills the player cache. Call it before the caches are updated.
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
