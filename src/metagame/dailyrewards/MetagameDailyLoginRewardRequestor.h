#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/MetagameRequestor.h"
#include "store/daily-login-rewards/DailyLoginRewardsProvider.h"

namespace Stratolance {

/// Fetches and collects the daily login's rewards. On its ticks it requests the calendars each day, and each minute
/// while a day is overdue.
class MetagameDailyLoginRewardRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameDailyLoginRewardRequestor(const MetagameServices& services);

    Harrowen::DailyLoginRewards::DailyLoginRewardsConfigProvider& Configs() { return provider.configs; }

    /// Nothing happens while another is on its way, or soon after one that failed.
    void GetActiveTracks(OnSuccess<> success = {}, OnFailure failure = {});
    /// The first day that waits. Nothing happens when there is none.
    void CollectRewardFromTrack(const std::string& trackId, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    Engine::Task<> FetchTracks(OnSuccess<> success, OnFailure failure);
    Engine::Task<> Collect(std::string trackId, int day, OnSuccess<> success, OnFailure failure);

    Harrowen::DailyLoginRewards::DailyLoginRewardsProvider provider;
    FetchPace pace;
    Engine::DateTime lastChecked;
    int collected = 0;
};

}  // namespace Stratolance
