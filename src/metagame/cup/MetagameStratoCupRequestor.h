#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class ClaimRewardsResponse;
}

namespace Stratolance {

/// The player's standing in the cup. On its ticks it renews one that is too old, once the first fetch has told that the
/// cup is on.
class MetagameStratoCupRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameStratoCupRequestor(const MetagameServices& services);

    /// Fills the cache anew. Nothing happens while another is on its way, or soon after one that failed.
    void GetPlayerPerformance(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what he has won. Fails with "QV-400" when there is nothing to claim.
    void ClaimRewards(OnSuccess<protos::ClaimRewardsResponse> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    FetchPace pace;
    SharedAnswers<protos::ClaimRewardsResponse> claims;
};

}  // namespace Stratolance
