#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Time.h"

namespace protos {
class InnerEventInfo;
class OuterEventInfo;
}  // namespace protos

namespace Stratolance {

/// Milestones that the player has reached, by score. The value is true if the reward has been claimed.
using MilestoneStatus = std::map<int64_t, bool>;

/// One stage of an arms race, usually a day, and the player's score in it.
struct InnerEventInfo {
    /// Id of the event in the configuration, and id of this particular occurrence.
    std::string innerEventId, innerEventUniqueId;
    Engine::DateTime startDate, endDate;
    int64_t score = 0;
    MilestoneStatus milestonesClaimStatus;

    explicit InnerEventInfo(const protos::InnerEventInfo& message);
    bool IsActive(Engine::DateTime now) const { return startDate <= now && now < endDate; }
};

/// A whole arms race with its inner events.
struct OuterEventInfo {
    /// Seconds that the client adds to the end date, so that the event doesn't end here before it ends on the server.
    static constexpr int SafetyDelay = 5;

    std::string outerEventId, outerEventUniqueId;
    Engine::DateTime startDate, endDate;
    int64_t score = 0;
    MilestoneStatus milestoneStatus;
    std::vector<InnerEventInfo> innerEvents;
    /// Id of the player segment that the race is for, and id of the group of players that this player is ranked in.
    std::string filterId, bracketId;

    explicit OuterEventInfo(const protos::OuterEventInfo& message);
};

}  // namespace Stratolance
