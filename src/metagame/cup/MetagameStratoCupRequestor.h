#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class ClaimRewardsResponse;
}

namespace Stratolance {

/// Fetches the player's result in the Strato Cup and claims the rewards. Refreshes the result by itself while the cup
/// is running, but only after GetPlayerPerformance has been called once.
class MetagameStratoCupRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameStratoCupRequestor(const MetagameServices& services);

    /// Fetches the player's result into the cache. Does nothing if a fetch is pending or has failed a moment ago.
    void GetPlayerPerformance(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the rewards to the player. Fails with "QV-400" if there is nothing to claim.
    void ClaimRewards(OnSuccess<protos::ClaimRewardsResponse> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    FetchPace pace;
    /// Whether the cup was available at the last tick.
    bool isAvailable = false;
    SharedAnswers<protos::ClaimRewardsResponse> claims;
};

}  // namespace Stratolance
