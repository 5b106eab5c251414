#pragma once

#include "core/ticks/TickSystem.h"
#include "engine/base/Time.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class ClaimArmsRaceMilestoneResponse;
}

namespace Stratolance {

/// Fetches the arms race and claims its milestones. Fetches by itself after the login and when a race or an inner event
/// has ended.
class MetagameArmsRaceRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameArmsRaceRequestor(const MetagameServices& services);

    /// Fetches the events and their configuration. Does nothing if a fetch is already pending.
    void GetArmsRaceEvents(OnSuccess<> success = {}, OnFailure failure = {});
    /// Claims a milestone and gives its rewards to the player. Pass an empty inner id for a milestone of the whole
    /// race. Fails if it has been claimed already.
    void ClaimMilestone(const std::string& outerEventUniqueId, const std::string& innerEventUniqueId,
                        int64_t milestoneScore, OnSuccess<protos::ClaimArmsRaceMilestoneResponse> success = {},
                        OnFailure failure = {});

    // Cheats for testing, which end the current event and start the next one.

    void MigrateFromEvent(OnSuccess<> success = {}, OnFailure failure = {});
    void MigrateToNextInnerEvent(OnSuccess<> success = {}, OnFailure failure = {});
    void MigrateToNextOuterEvent(OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    SharedAnswers<protos::ClaimArmsRaceMilestoneResponse> claims;
    bool fetching = false;
    /// Earliest time of the next automatic fetch. Without it, the game would fetch on every tick while the server has
    /// no race.
    Engine::DateTime nextFetch;
    /// Start of the inner event that was running at the last fetch. Unset if the next tick has to read it from the
    /// cache.
    Engine::DateTime lastEvent;
};

}  // namespace Stratolance
