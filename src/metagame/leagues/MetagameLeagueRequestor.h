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

/// Learns what each league period has brought the player. The server needs a while to work it out, so on its ticks this
/// asks again and again once a period is over.
class MetagameLeagueRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameLeagueRequestor(const MetagameServices& services);

    void RunGetLeagueInfo(OnSuccess<protos::GetLeagueInfoResponse> success = {}, OnFailure failure = {});

    /// The first login fills the caches. A later one, after a break of the connection, may bring a result that the
    /// server tells only once.
    void HookPlayerData(const protos::AuthenticateResponse& login);

    // For tests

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
    // Seconds
    int leagueInfoBackoff = 0;
    /// After the end of a period, so that not all clients ask at once. Drawn when the configuration is there.
    std::optional<int> waitProcessTimeDelay;
};

}  // namespace Stratolance
