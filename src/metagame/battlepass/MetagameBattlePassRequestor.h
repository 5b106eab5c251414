#pragma once

#include "metagame/battlepass/MetagameBattlePass.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class ClaimRewardsResponse;
}

namespace Stratolance {

/// Fetches the battle passes and claims what their milestones give. Claims fail with "QV-BP-000" when the pass has
/// ended and with "QV-BP-001" when the premium lane isn't bought.
class MetagameBattlePassRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Tells whether there is any. Answers at once from the cache while that is fresh, unless forced.
    void RefreshBattlePasses(bool forceRefresh, OnSuccess<bool> success = {}, OnFailure failure = {});
    /// The aircraft is the one that gets the paint job, if that is the reward; otherwise empty.
    void ClaimBattlePassMilestoneLane(int64_t battlePassId, int milestone, int lane, const std::string& aircraftId,
                                      OnSuccess<protos::ClaimRewardsResponse> success = {}, OnFailure failure = {});
    void ClaimBattlePassMultipleMilestones(int64_t battlePassId, const BattlePassMilestonesByLane& milestones,
                                           OnSuccess<protos::ClaimRewardsResponse> success = {},
                                           OnFailure failure = {});

private:
    void Claim(const std::string& method, const Quenza::Body& argument, int64_t battlePassId,
               const BattlePassMilestonesByLane& milestones, OnSuccess<protos::ClaimRewardsResponse> success,
               OnFailure failure);

    SharedAnswers<protos::ClaimRewardsResponse> claims;
};

}  // namespace Stratolance
