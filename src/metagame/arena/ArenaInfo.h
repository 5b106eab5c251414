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

/// Rewards at the end of the season for players ranked from minRankPosition to maxRankPosition, both included.
struct SeasonalRewardsByRange {
    int minRankPosition = 0, maxRankPosition = 0;
    std::vector<SimpleReward> rewards;
};

/// The current arena season as the server describes it to the player.
struct ArenaInfo {
    bool enabled = false;
    std::string seasonId;
    Engine::DateTime seasonEndDate;
    SquadInfo squad;
    /// The top players and the player themselves, sorted by rank.
    std::vector<ArenaPlayerEntry> ranking;
    /// Opponents that the player can challenge.
    std::vector<ArenaPlayerEntry> challengeLineup;
    std::vector<SeasonalRewardsByRange> seasonalRewards;
    /// Rewards for reaching a rank for the first time, by rank.
    std::map<int, std::vector<SimpleReward>> rankingMilestones;
    int64_t cacheTTLInSeconds = 0;
    int matchDailyLimit = 0, maxMatchDurationInSeconds = 0;
    /// Best rank that the player has reached, 1 being the top. 0 if they have no rank yet.
    int64_t highestAchievedPosition = 0;
    BattleHistoryCollection battleHistory;

    explicit ArenaInfo(const protos::GetArenaAnswer& message);

    /// Returns how many matches the player has left today. Includes the free matches of a new day even if the arena
    /// hasn't been fetched since the daily reset.
    DailyMatchCountData GetDailyMatchCountData() const;
    void UpdateDailyMatchCount(const DailyMatchCountData& count) { dailyMatchCount = count; }
    /// Updates highestAchievedPosition if the new rank is better. Does nothing for 0, which means that the player has
    /// no rank.
    void ReachPosition(int64_t position);
    bool IsCurrentSeasonOver() const;
    /// Null if the player isn't in the ranking.
    const ArenaPlayerEntry* FindArenaEntryWithId(std::string_view playerId) const;

private:
    DailyMatchCountData dailyMatchCount;
};

}  // namespace Stratolance
