/*
 * Converts the server's arms race messages into the structs that the cache keeps, turning Unix
 * seconds into DateTime and the milestone lists into maps sorted by score. An outer event builds
 * its inner events from the nested messages. If a list names the same score twice, the last entry
 * wins.
 */
#include "metagame/armsrace/ArmsRaceEvents.h"

#include "protocol/social/arms_race.pb.h"

namespace Stratolance {

InnerEventInfo::InnerEventInfo(const protos::InnerEventInfo& message)
    : innerEventId(message.inner_event_id()),
      innerEventUniqueId(message.inner_event_unique_id()),
      startDate(Engine::DateTime::FromUnixSeconds(message.inner_event_start_date())),
      endDate(Engine::DateTime::FromUnixSeconds(message.inner_event_end_date())),
      score(message.score()) {
    for (auto& milestone : message.milestones_claim_status())
        milestonesClaimStatus[milestone.key()] = milestone.value();
}

// Only the outer end date gets SafetyDelay: an end of 1000 becomes 1005 here, while the inner
// events keep their exact ends.
OuterEventInfo::OuterEventInfo(const protos::OuterEventInfo& message)
    : outerEventId(message.outer_event_id()),
      outerEventUniqueId(message.outer_event_unique_id()),
      startDate(Engine::DateTime::FromUnixSeconds(message.outer_event_start_date())),
      endDate(Engine::DateTime::FromUnixSeconds(message.outer_event_end_date()).AddSeconds(SafetyDelay)),
      score(message.score()),
      innerEvents(message.inner_event_infos().begin(), message.inner_event_infos().end()),
      filterId(message.filter_id()),
      bracketId(message.bracket_id()) {
    for (auto& milestone : message.milestones_claim_status()) milestoneStatus[milestone.key()] = milestone.value();
}

}  // namespace Stratolance
