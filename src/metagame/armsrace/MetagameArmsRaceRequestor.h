#pragma once

#include "core/ticks/TickSystem.h"
#include "engine/base/Time.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class ClaimArmsRaceMilestoneResponse;
}

namespace Stratolance {

/// The arms race. On its ticks it fetches the events once, and again when one of them is over.
class MetagameArmsRaceRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameArmsRaceRequestor(const MetagameServices& services);

    /// Fills the cache and the race's configuration anew. Nothing happens while another is on its way.
    void GetArmsRaceEvents(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what the milestone brings, points for the race included. An empty inner id means one of the
    /// whole race.
    void ClaimMilestone(const std::string& outerEventUniqueId, const std::string& innerEventUniqueId,
                        int64_t milestoneScore, OnSuccess<protos::ClaimArmsRaceMilestoneResponse> success = {},
                        OnFailure failure = {});

    // For tests: ends what is on and goes to what comes next

    void MigrateFromEvent(OnSuccess<> success = {}, OnFailure failure = {});
    void MigrateToNextInnerEvent(OnSuccess<> success = {}, OnFailure failure = {});
    void MigrateToNextOuterEvent(OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    SharedAnswers<protos::ClaimArmsRaceMilestoneResponse> claims;
    bool fetching = false;
    /// Not before it by itself: the server may have no race to tell of.
    Engine::DateTime nextFetch;
    /// When the inner event began that the cache was last filled for.
    Engine::DateTime lastEvent;
};

}  // namespace Stratolance
