#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/battlepass/MetagameBattlePass.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class ClaimRewardsResponse;
}

namespace Stratolance {

/// Fetches the battle passes and claims the rewards of their milestones. When a pass has ended or has new missions,
/// fetches all passes again automatically. Claims fail with "QV-BP-000" if the pass has ended, and with "QV-BP-001" if
/// the premium lane isn't bought.
class MetagameBattlePassRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameBattlePassRequestor(const MetagameServices& services);

    /// Fetches the passes if the cached ones have expired or forceRefresh is true. Success receives whether any pass is
    /// active.
    void RefreshBattlePasses(bool forceRefresh, OnSuccess<bool> success = {}, OnFailure failure = {});
    /// Claims one reward. Pass the aircraft that gets the paint job if the reward is one, and an empty id otherwise.
    void ClaimBattlePassMilestoneLane(int64_t battlePassId, int milestone, int lane, const std::string& aircraftId,
                                      OnSuccess<protos::ClaimRewardsResponse> success = {}, OnFailure failure = {});
    void ClaimBattlePassMultipleMilestones(int64_t battlePassId, const BattlePassMilestonesByLane& milestones,
                                           OnSuccess<protos::ClaimRewardsResponse> success = {},
                                           OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    void Claim(const std::string& method, const Quenza::Body& argument, int64_t battlePassId,
               const BattlePassMilestonesByLane& milestones, OnSuccess<protos::ClaimRewardsResponse> success,
               OnFailure failure);

    SharedAnswers<protos::ClaimRewardsResponse> claims;
    FetchPace pace;
    /// Earliest time of the next automatic fetch, in seconds of the frame clock.
    double nextLook = 0;
};

}  // namespace Stratolance
