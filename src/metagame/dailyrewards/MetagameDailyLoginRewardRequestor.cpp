#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"

#include "data/economy/Reward.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"

namespace Stratolance {
namespace {

Reward DailyRewardOf(const Harrowen::DailyLoginRewards::Content& content) {
    DailyRewardContent day;
    for (auto& item : content.items) day.items.push_back({item.id, item.metadata});
    for (auto& currency : content.currencies) day.currencies.push_back({currency.type, currency.amount});
    return Reward::BuildReward(day);
}

}  // namespace

MetagameDailyLoginRewardRequestor::MetagameDailyLoginRewardRequestor(const MetagameServices& services)
    : MetagameRequestor(services),
      provider(requestHandler, [this](const Harrowen::DailyLoginRewards::Content& content) {
          rewardApplier.ApplyReward(DailyRewardOf(content), "dailyLoginReward");
      }) {
    ticks.AddRunner(*this);
}

void MetagameDailyLoginRewardRequestor::ExecuteOnTick() {
    // The game doesn't notice if its clock is up to this many seconds ahead of the server's. If it asked right at
    // midnight, it might hear that the day's reward isn't ready, and wouldn't ask again until the next day.
    constexpr double ClockTolerance = 10;
    const Engine::DateTime today = AppDateTime::UtcNow().AddSeconds(-ClockTolerance).Date();
    if (!client.IsConnected() || today == lastChecked) return;
    lastChecked = today;
    GetActiveTracks();
}

void MetagameDailyLoginRewardRequestor::GetActiveTracks(OnSuccess<> success, OnFailure failure) {
    pace.Start(2, [=, this] { FetchTracks(success, failure); });
}

Engine::Task<> MetagameDailyLoginRewardRequestor::FetchTracks(OnSuccess<> success, OnFailure failure) {
    const int collectedBefore = collected;
    const auto tracks = co_await provider.GetAllRewardTracks();
    if (tracks.error) {
        pace.Failed();
        caches.dailyLoginRewards->Miss();
        failure(*tracks.error);
        co_return;
    }
    pace.Succeeded();
    // If the player has collected a reward since the request was sent, the answer is outdated and would offer it again.
    if (collected != collectedBefore) {
        GetActiveTracks(std::move(success), std::move(failure));
        co_return;
    }
    caches.dailyLoginRewards->UpdateCache(*tracks);
    success();
}

void MetagameDailyLoginRewardRequestor::CollectRewardFromTrack(const std::string& trackId, OnSuccess<> success,
                                                               OnFailure failure) {
    const auto track = caches.dailyLoginRewards->GetTrackByID(trackId);
    const int day = caches.dailyLoginRewards->GetClaimableRewardDayFromTrack(trackId);
    if (track && !track->CanCollect(day, AppDateTime::UtcNow())) {
        Collect(trackId, day, std::move(success), std::move(failure));
    }
}

Engine::Task<> MetagameDailyLoginRewardRequestor::Collect(std::string trackId, int day, OnSuccess<> success,
                                                          OnFailure failure) {
    ++collected;
    const auto error = co_await provider.CollectTrackReward(trackId, day, "DailyLoginPopup");
    if (error) {
        failure(*error);
        co_return;
    }
    GetActiveTracks();
    success();
}

}  // namespace Stratolance
