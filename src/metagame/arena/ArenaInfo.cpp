/*
 * Converts the server's arena answer into plain data and answers questions that depend on the
 * time. Whether the daily counts have expired or the season is over is worked out from
 * AppDateTime::UtcNow() at each call, so the stored data needs no timer to stay current.
 */
#include "metagame/arena/ArenaInfo.h"

#include <algorithm>

#include "libs/clock/AppDateTime.h"
#include "protocol/social/arena.pb.h"

namespace Stratolance {

// time_to_reset is read as a point in time, in Unix seconds, and not as a remaining duration.
DailyMatchCountData::DailyMatchCountData(const protos::DailyMatchCountData& message)
    : freeMatchCount(message.free_match_count()),
      paidMatchCount(message.paid_match_count()),
      totalPaidDailyMatchCounter(message.total_paid_daily_match_counter()),
      totalDailyMatchCounter(message.total_daily_match_counter()),
      expirationTime(Engine::DateTime::FromUnixSeconds(message.time_to_reset())),
      paidAttemptCost(message.paid_attempt_cost()) {}

ArenaInfo::ArenaInfo(const protos::GetArenaAnswer& message)
    : enabled(message.enabled()),
      seasonId(message.season_id()),
      seasonEndDate(Engine::DateTime::FromUnixSeconds(message.season_end_date())),
      squad(message.squad()),
      ranking(ArenaPlayerEntry::FromProto(message.arena_ranking_players())),
      challengeLineup(ArenaPlayerEntry::FromProto(message.challenge_lineup())),
      cacheTTLInSeconds(message.client_cache_ttl_in_seconds()),
      matchDailyLimit(message.match_daily_limit()),
      maxMatchDurationInSeconds(message.max_match_duration_in_seconds()),
      highestAchievedPosition(message.highest_achieved_position()),
      battleHistory(message.battle_history()),
      dailyMatchCount(message.daily_match_count_data()) {
    for (auto& range : message.seasonal_rewards()) {
        seasonalRewards.push_back({int(range.min_rank_position()), int(range.max_range_position()),
                                   SimpleReward::FromProto(range.rewards().reward_list())});
    }
    for (auto& milestone : message.ranking_milestones()) {
        rankingMilestones[int(milestone.key())] = SimpleReward::FromProto(milestone.value().reward_list());
    }
}

DailyMatchCountData ArenaInfo::GetDailyMatchCountData() const {
    DailyMatchCountData count = dailyMatchCount;
    // Works on a copy, so the stored counts stay as they were last received. With a limit of 5 and
    // 1 free match left, the caller gets 1 before the expiration time and 5 from that moment on.
    // Only freeMatchCount is replaced.
    if (AppDateTime::UtcNow() >= count.expirationTime) count.freeMatchCount = matchDailyLimit;
    return count;
}
void ArenaInfo::ReachPosition(int64_t position) {
    if (position <= 0) return;
    // A lower number is a better rank, but 0 stands for no rank and would win every std::min, so
    // the first real rank is taken as it is. Reaching 12, 8 and then 10 leaves 8.
    highestAchievedPosition = highestAchievedPosition == 0 ? position : std::min(highestAchievedPosition, position);
}
bool ArenaInfo::IsCurrentSeasonOver() const {
    return AppDateTime::UtcNow() >= seasonEndDate;
}
// The pointer refers to an element of ranking, so it must not be kept across a change to that
// vector.
const ArenaPlayerEntry* ArenaInfo::FindArenaEntryWithId(std::string_view playerId) const {
    const auto found = std::ranges::find(ranking, playerId, &ArenaPlayerEntry::id);
    return found == ranking.end() ? nullptr : &*found;
}

}  // namespace Stratolance
