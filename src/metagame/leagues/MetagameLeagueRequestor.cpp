/*
 * Polls the server for the player's league result once a season has ended, and stores what it
 * gets. Each tick checks whether the season of the last update is over and whether the waiting
 * times have passed, then schedules one request. Results from polls, direct calls and repeated
 * logins all pass through TakeNews, which updates the player cache, applies rewards and moves
 * lastLeagueUpdatedAt, so that polling rests until the next season ends.
 */
#include "metagame/leagues/MetagameLeagueRequestor.h"

#include "data/RemoteConfigCollection.h"
#include "data/economy/Reward.h"
#include "data/progress/LeaguesData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/NetworkUtils.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/get_league_info.pb.h"
#include "protocol/economy/set_league_score.pb.h"

namespace Stratolance {

static constexpr const char* PromotionReason = "leaguePromotion";

MetagameLeagueRequestor::MetagameLeagueRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

void MetagameLeagueRequestor::ExecuteOnTick() {
    const Engine::DateTime now = AppDateTime::UtcNow();
    const LeaguesData& leagues = configs.Leagues();
    // The first tick starts both clocks, even before there is a connection. The first season to be
    // polled is therefore the one in which the client was started.
    if (lastLeagueUpdatedAt == Engine::DateTime()) lastLeagueUpdatedAt = leagueInfoLastRequestedAt = now;
    if (!client.IsConnected() || waitingForLeagueInfoResponse || !leagues.Loaded()) return;

    Engine::Random& random = Engine::World::Current().Randoms();
    // Drawn once when the configuration is available, then kept for later seasons too.
    if (!waitProcessTimeDelay) waitProcessTimeDelay = random.Range(5, leagues.WaitProcessTime());
    Engine::DateTime periodEnd = leagues.GetPeriodForTimestamp(lastLeagueUpdatedAt).second;
    // Both times must lie strictly in the past. If the season ends at 12:00:00 and the delay is 40
    // seconds, the check still returns at 12:00:40 and passes just after it.
    if (leagueInfoLastRequestedAt.AddSeconds(leagueInfoBackoff) >= now ||
        periodEnd.AddSeconds(*waitProcessTimeDelay) >= now) {
        return;
    }
    // Set before the delayed call rather than when the request is sent. Otherwise each tick during
    // the delay of up to 10 seconds would schedule another request.
    waitingForLeagueInfoResponse = true;
    MainThreadDispatcher::DispatchAfter(random.Range(0.1f, 10.0f), [self = Engine::Ref(this)] {
        // The requestor may be gone by the time the delay is over.
        if (!self) return;
        self->RunGetLeagueInfo(
            [requestor = self.Get()](const protos::GetLeagueInfoResponse& reply) {
                requestor->FinishPoll(reply.has_result());
            },
            [requestor = self.Get()](const MetagameError&) { requestor->FinishPoll(false); });
    });
}

void MetagameLeagueRequestor::FinishPoll(bool hasResult) {
    // An answer without a result counts as a retry just like an error, since the server may still
    // be calculating. Three such polls in a row give 3, and the first result sets it back to 0.
    leagueInfoRetries = hasResult ? 0 : leagueInfoRetries + 1;
    leagueInfoBackoff = NetworkUtils::CalculateRetryBackoff(leagueInfoRetries, 16);
    waitingForLeagueInfoResponse = false;
}

void MetagameLeagueRequestor::RunGetLeagueInfo(OnSuccess<protos::GetLeagueInfoResponse> success, OnFailure failure) {
    auto received = [=, this](const protos::GetLeagueInfoResponse& reply) {
        // The caches are updated before success runs, so the callback sees the new league.
        TakeNews(reply);
        success(reply);
    };
    Request<protos::GetLeagueInfoResponse>("metagame.leaguesHandler.getLeagueInfo", protos::Response(), received,
                                           std::move(failure), {.enqueue = false});
    // Taken when the request is sent, so the backoff counts from there and not from the answer.
    // Direct calls also postpone the next poll this way.
    leagueInfoLastRequestedAt = AppDateTime::UtcNow();
}

void MetagameLeagueRequestor::TakeNews(const protos::GetLeagueInfoResponse& news) {
    // Returning here leaves lastLeagueUpdatedAt in the old season, which keeps the polling going.
    if (!news.has_result()) return;
    caches.player->UpdateLeagueInfo(news);
    caches.leaderboards->InvalidateLeaderboard(LeaderboardType::League);
    lastLeagueUpdatedAt = AppDateTime::UtcNow();
    if (news.result().has_rewards()) ApplyLeaguePromotionRewards(news.result().rewards());
}

void MetagameLeagueRequestor::HookPlayerData(const protos::AuthenticateResponse& login) {
    // The player id tells a first login from a repeated one, which only works while the player
    // cache hasn't taken in this answer yet.
    const bool isFirst = caches.player->PlayerId().empty();
    if (isFirst || !login.has_league_progress_result()) return;
    // Wrapped in the message that a poll would return, so that both ways share TakeNews.
    protos::GetLeagueInfoResponse news;
    *news.mutable_result() = login.league_progress_result();
    TakeNews(news);
}

void MetagameLeagueRequestor::ApplyLeaguePromotionRewards(const protos::Rewards& rewards) {
    // Only hard and soft currency are taken from the message.
    rewardApplier.ApplyReward({.currency = {.hard = rewards.hard(), .soft = rewards.soft()}}, PromotionReason);
}

void MetagameLeagueRequestor::SetLeagueScore(int64_t score, OnSuccess<> success, OnFailure failure) {
    protos::SetLeagueScore args;
    args.set_score(score);
    Request("metagame.leaguesCheatsHandler.setLeagueScore", args, std::move(success), std::move(failure));
}
void MetagameLeagueRequestor::SetLeagueIndex(int index, OnSuccess<> success, OnFailure failure) {
    protos::SetLeagueScore args;
    // The index travels in the score field, because both cheats share one message type. The route
    // tells them apart.
    args.set_score(index);
    Request("metagame.leaguesCheatsHandler.setLeagueIndex", args, std::move(success), std::move(failure));
}

}  // namespace Stratolance
