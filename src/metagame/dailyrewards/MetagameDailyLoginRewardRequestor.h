#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/MetagameRequestor.h"
#include "store/daily-login-rewards/DailyLoginRewardsProvider.h"

namespace Stratolance {

/// Fetches the calendars of daily login rewards, and collects rewards. Fetches them again by itself each day.
class MetagameDailyLoginRewardRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameDailyLoginRewardRequestor(const MetagameServices& services);

    Harrowen::DailyLoginRewards::DailyLoginRewardsConfigProvider& Configs() { return provider.configs; }

    /// Fetches the calendars into the cache. Does nothing if a fetch is pending or has failed a moment ago.
    void GetActiveTracks(OnSuccess<> success = {}, OnFailure failure = {});
    /// Collects the first reward that is ready. Does nothing if there is none.
    void CollectRewardFromTrack(const std::string& trackId, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    Engine::Task<> FetchTracks(OnSuccess<> success, OnFailure failure);
    Engine::Task<> Collect(std::string trackId, int day, OnSuccess<> success, OnFailure failure);

    Harrowen::DailyLoginRewards::DailyLoginRewardsProvider provider;
    FetchPace pace;
    /// Day of the last automatic fetch.
    Engine::DateTime lastChecked;
    int collected = 0;
};

}  // namespace Stratolance
