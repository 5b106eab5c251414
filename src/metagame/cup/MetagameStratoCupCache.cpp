/*
 * Keeps the player's last fetched cup result and derives the cup's phase from the configured
 * schedule and the clock. A fetched result names the player's cup by its unique id; FindCup looks
 * that id up in the configuration and shifts the dates where they depend on the game server.
 * UpdateState turns those dates into the state and the two availability flags. The getters return
 * these stored values, so they are only as recent as the last UpdateState.
 */
#include "metagame/cup/MetagameStratoCupCache.h"

#include <algorithm>

#include "data/PlayerState.h"
#include "data/RemoteConfigCollection.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/split_server.pb.h"
#include "protocol/social/strato_cup.pb.h"

namespace Stratolance {
namespace {

/// Returns whether the cup has started and its rewards can still be claimed.
bool IsOn(const RepeatableStratoCupLiveOps& schedule, Engine::DateTime now) {
    // The end of the cup is ignored because rewards are claimed after it. If the cup ends at 100
    // and claims expire at 150, it is on at 120 and off from 150.
    constexpr bool IgnoreEnd = true;
    return schedule.IsActive(now, IgnoreEnd) && now < schedule.GetClaimExpiredAt();
}

}  // namespace

void MetagameStratoCupCache::UpdateCache(const protos::GetPlayerPerfomanceResponse& reply) {
    score = reply.score();
    absolutePosition = reply.absolute_position();
    relativePosition = reply.relative_position();
    achievedRewards.assign(reply.achieved_rewards().begin(), reply.achieved_rewards().end());
    claimedRewards = reply.claimed();
    rewards = Cup::EventRewardsToRewards(reply.rewards());
    stratoCupUniqueId = reply.strato_cup_unique_id();
    refreshedAt = AppDateTime::UtcNow();
    // Must follow the assignment of the unique id, by which the cup is found. The notification
    // below is still needed, as the score can change while the state doesn't.
    UpdateState();
    NotifyObservers();
}
// Only the flag changes. The achieved rewards stay, so HasClaimableRewards keeps its value.
void MetagameStratoCupCache::UpdateCache(const protos::ClaimRewardsResponse&) {
    claimedRewards = true;
    UpdateState();
    NotifyObservers();
}

bool MetagameStratoCupCache::HasClaimableRewards() const {
    return std::ranges::find(achievedRewards, true) != achievedRewards.end();
}

template <class Condition>
std::optional<MetagameStratoCupCache::Scheduled> MetagameStratoCupCache::FindCup(Condition isWanted) const {
    const protos::SplitServer* server = caches.player->Server();
    const SegmentationEntry entry = SegmentationEntry::Create(*caches.playerState);
    for (auto& [id, cup] : configs.StratoCup().StratoCupConfig().cups) {
        if (!isWanted(cup) || !cup.liveOpsInfo || !cup.filter.IsEntryValid(entry)) continue;
        // Copies the schedule, so that the shift below doesn't change the configuration.
        Scheduled found{&cup, *cup.liveOpsInfo};
        // The dates are relative to the creation of the player's game server.
        if (cup.filter.isServerEvent && cup.filter.isServerEvent->value && server) {
            // Example: with a reference time of 1000, a start at 1500 and a server created at
            // 9000, the cup starts at 1500 + 9000 - 1000 = 9500, again 500 after the reference.
            found.schedule.startUnix =
                found.schedule.GetStartUnix() + server->creation_timestamp_unix() - server->liveops_reference_unix();
        }
        // Check for the announcement first. Time passes between the two calls, and a cup that starts just then must be
        // found.
        if (found.schedule.IsStarting() || IsOn(found.schedule, AppDateTime::UtcNow())) return found;
    }
    return std::nullopt;
}
std::optional<MetagameStratoCupCache::Scheduled> MetagameStratoCupCache::FindActiveCup() const {
    // Without this check, a configured cup with an empty id would match a player who is in no cup.
    if (stratoCupUniqueId.empty()) return std::nullopt;
    return FindCup([this](const Cup& cup) { return cup.uniqueId == stratoCupUniqueId; });
}
std::optional<Cup> MetagameStratoCupCache::GetActiveCup() const {
    const auto found = FindActiveCup();
    if (!found) return std::nullopt;
    Cup cup = *found->cup;
    // Replaces the configured dates with the shifted ones, so callers needn't know about server
    // events.
    cup.liveOpsInfo = found->schedule;
    return cup;
}

bool MetagameStratoCupCache::MayPlay(const Cup& cup) const {
    return configs.IsNewEconomyOn() || caches.player->HasEnoughRank(int(cup.minimumPlayerRank));
}

bool MetagameStratoCupCache::IsCupUnknown() const {
    // The flags come first, so the configuration is searched only if no known cup is available or
    // starting.
    return !isAvailable && !isStarting && FindCup([this](const Cup& cup) { return MayPlay(cup); });
}

void MetagameStratoCupCache::UpdateState() {
    const auto active = FindActiveCup();
    const Engine::DateTime now = AppDateTime::UtcNow();
    const StratoCupState before = state;
    if (!active) {
        state = StratoCupState::None;
        isAvailable = isStarting = false;
        // Notify, or screens would continue to offer a cup that is over.
        if (state != before) NotifyObservers();
        return;
    }
    const RepeatableStratoCupLiveOps& schedule = active->schedule;
    // Tests the latest date first, so the first match is the current phase. With reveal at 10,
    // start at 20, end at 30 and claims until 40, the time 35 fails 40 < 35 and passes 30 < 35,
    // which gives Claim.
    state = schedule.GetClaimExpiredAt() < now ? StratoCupState::Expired
            : schedule.GetExpiredAt() < now    ? StratoCupState::Claim
            : schedule.GetStartsAt() < now     ? StratoCupState::Ongoing
            : schedule.GetRevealedAt() < now   ? StratoCupState::Starting
                                               : StratoCupState::None;
    // Restricts only the flags. A player who may not take part still gets the real phase as the
    // state.
    const bool mayPlay = MayPlay(*active->cup);
    isAvailable = mayPlay && IsOn(schedule, now);
    isStarting = mayPlay && schedule.IsStarting();
    if (state != before) NotifyObservers();
}

bool MetagameStratoCupCache::IsInvalidated() const {
    // A result exactly as old as the limit is still valid.
    const double age = (AppDateTime::UtcNow() - refreshedAt).TotalSeconds();
    return age > double(configs.StratoCup().StratoCupConfig().cacheTimeInSeconds);
}

}  // namespace Stratolance
