#pragma once

#include <map>
#include <string>
#include <vector>

#include "data/economy/SimpleReward.h"
#include "metagame/arena/ArenaBattleHistory.h"
#include "metagame/arena/ArenaSquad.h"
#include "metagame/arena/DailyMatchCountData.h"

namespace protos {
class GetArenaAnswer;
}

namespace Stratolance {

/// What the places of a range bring at the season's end. Both ends belong to it.
struct SeasonalRewardsByRange {
    int minRankPosition = 0, maxRankPosition = 0;
    std::vector<SimpleReward> rewards;
};

/// The arena as the player sees it.
struct ArenaInfo {
    bool enabled = false;
    std::string seasonId;
    Engine::DateTime seasonEndDate;
    SquadInfo squad;
    /// The best and the player himself, by position.
    std::vector<ArenaPlayerEntry> ranking;
    /// Whom he may challenge.
    std::vector<ArenaPlayerEntry> challengeLineup;
    std::vector<SeasonalRewardsByRange> seasonalRewards;
    /// What reaching a position for the first time brings.
    std::map<int, std::vector<SimpleReward>> rankingMilestones;
    int64_t cacheTTLInSeconds = 0;
    int matchDailyLimit = 0, maxMatchDurationInSeconds = 0;
    /// 0: none yet.
    int64_t highestAchievedPosition = 0;
    BattleHistoryCollection battleHistory;

    explicit ArenaInfo(const protos::GetArenaAnswer& message);

    /// With the free ones of a day that has begun since.
    DailyMatchCountData GetDailyMatchCountData() const;
    void UpdateDailyMatchCount(const DailyMatchCountData& count) { dailyMatchCount = count; }
    /// 0 for a player without one, which changes nothing.
    void ReachPosition(int64_t position);
    bool IsCurrentSeasonOver() const;
    /// Null for a player who isn't in the ranking.
    const ArenaPlayerEntry* FindArenaEntryWithId(std::string_view playerId) const;

private:
    DailyMatchCountData dailyMatchCount;
};

}  // namespace Stratolance
