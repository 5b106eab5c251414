/*
 * Decides whether a player meets the conditions of an event. Create takes a snapshot of the
 * player's state, and IsEntryValid compares it with the filter, whose conditions must all hold.
 */
#include "data/events/SegmentationFilter.h"

#include "data/PlayerState.h"
#include "protocol/account_match/split_server.pb.h"

namespace Stratolance {
namespace {

// With a minimum of 5 and a maximum of 10, 5 and 10 pass and 11 fails. A missing limit leaves that
// side open.
template <class T>
bool IsInRange(const std::optional<T>& value, const std::optional<Nested<T>>& min,
               const std::optional<Nested<T>>& max) {
    return !value || ((!max || *value <= max->value) && (!min || *value >= min->value));
}

bool IsEqual(const std::optional<bool>& value, const std::optional<NestedBool>& condition) {
    return !value || !condition || *value == condition->value;
}

}  // namespace

SegmentationEntry SegmentationEntry::Create(const IPlayerState& player) {
    const protos::SplitServer* server = player.Server();
    // The values must follow the order of the fields in SegmentationEntry. A player without a
    // server gets false, not an empty value, so a filter can tell them apart.
    return {player.XP(), player.Tier(), player.HasDivAduzPass(), player.CreatedAtUnix(),
            server && !server->is_legacy()};
}

void SegmentationFilter::Describe(Engine::Fields& fields) {
    fields("MinXP", minXP)("MaxXP", maxXP)("MinTier", minTier)("MaxTier", maxTier)("HasDivAduz", hasDivAduz);
    fields("MinCreatedAtDate", minCreatedAtDate)("MaxCreatedAtDate", maxCreatedAtDate);
    fields("IsServerEvent", isServerEvent);
}

bool SegmentationFilter::IsEntryValid(const SegmentationEntry& entry) const {
    return IsInRange(entry.xp, minXP, maxXP) && IsInRange(entry.tier, minTier, maxTier) &&
           IsEqual(entry.hasDivAduz, hasDivAduz) && IsEqual(entry.isSplitServer, isServerEvent) &&
           IsInRange(entry.createdAtDate, minCreatedAtDate, maxCreatedAtDate);
}

}  // namespace Stratolance
