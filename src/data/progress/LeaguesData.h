#pragma once

#include <compare>
#include <string>
#include <utility>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/economy/Reward.h"

namespace Stratolance {

/// Number of players who are demoted and promoted at the end of a season, in a full bracket. Brackets are the groups in
/// which players of a division compete.
struct LeagueProgressConfig {
    int demoted = 0, promoted = 0;
    void Describe(Engine::Fields& fields);
};

struct LeagueDivisionConfig {
    LeagueProgressConfig progress;
    Reward promotionReward;
    // Bonuses that are added to the rewards of a match.
    Reward winMatchBonusReward, loseMatchBonusReward;

    void Describe(Engine::Fields& fields);
};

struct LeagueTierConfig {
    std::string id;
    /// Divisions of the league, lowest first.
    std::vector<LeagueDivisionConfig> divisions;
    void Describe(Engine::Fields& fields);
};

/// Seasons of equal length that follow each other without a gap. Times are in seconds.
struct LeagueSchedule {
    /// Unix time at which any one of the seasons starts.
    int64_t baseStart = 0;
    int64_t duration = 7 * 24 * 3600;
    void Describe(Engine::Fields& fields);
};

struct LeagueConfig {
    /// Leagues, lowest first.
    std::vector<LeagueTierConfig> leagues;
    LeagueSchedule schedule;
    int waitProcessTime = 0, maxBracketSize = 0;

    void Describe(Engine::Fields& fields);
};

/// One division of a league. Higher divisions compare as greater.
struct League {
    std::string tierId;
    int tierIndex = 0;
    /// Number that players see. 1 is the highest division of its league.
    int division = 1;
    Reward promotionReward, winMatchBonusReward, loseMatchBonusReward;
    int demotedCount = 0, promotedCount = 0;

    League() = default;
    League(const std::vector<LeagueTierConfig>& tiers, size_t tier, size_t divisionPosition);

    friend std::strong_ordering operator<=>(const League& a, const League& b) {
        return std::pair(a.tierIndex, -a.division) <=> std::pair(b.tierIndex, -b.division);
    }
    friend bool operator==(const League& a, const League& b) { return (a <=> b) == 0; }
};

/// Configuration of the leagues and their seasons.
class LeaguesData : public RemoteConfigurableData<LeagueConfig> {
public:
    const std::vector<LeagueTierConfig>& Leagues() const { return RemoteConfig().leagues; }
    /// Maximum number of seconds that clients wait after a season before they request its result.
    int WaitProcessTime() const { return RemoteConfig().waitProcessTime; }
    int MaxBracketSize() const { return RemoteConfig().maxBracketSize; }

    /// Returns a division by its index, counted over all leagues. Returns the lowest division if there is no such
    /// index.
    League GetByIndex(int globalIndex) const;

    /// Returns the first and the last second of the season that contains the given time.
    std::pair<Engine::DateTime, Engine::DateTime> GetPeriodForTimestamp(Engine::DateTime time) const;
    Engine::DateTime GetLeagueEndDateTime() const;
    Engine::TimeSpan GetRemainingTime() const;

protected:
    void Repair(LeagueConfig& config) const override;
};

}  // namespace Stratolance
