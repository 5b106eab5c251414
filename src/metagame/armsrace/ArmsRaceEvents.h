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

/// Milestones that the player has reached, by score; true once he has claimed them.
using MilestoneStatus = std::map<int64_t, bool>;

/// One day of an arms race, and how the player does in it.
struct InnerEventInfo {
    /// Of the configured event, and of this one alone.
    std::string innerEventId, innerEventUniqueId;
    Engine::DateTime startDate, endDate;
    int64_t score = 0;
    MilestoneStatus milestonesClaimStatus;

    explicit InnerEventInfo(const protos::InnerEventInfo& message);
    bool IsActive(Engine::DateTime now) const { return startDate <= now && now < endDate; }
};

/// A whole arms race.
struct OuterEventInfo {
    /// The phone lets it run a little longer than the server.
    static constexpr int SafetyDelay = 5;

    std::string outerEventId, outerEventUniqueId;
    Engine::DateTime startDate, endDate;
    int64_t score = 0;
    MilestoneStatus milestoneStatus;
    std::vector<InnerEventInfo> innerEvents;
    /// Which players it is for, and with which of them he is ranked.
    std::string filterId, bracketId;

    explicit OuterEventInfo(const protos::OuterEventInfo& message);
};

}  // namespace Stratolance
