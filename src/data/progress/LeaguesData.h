#pragma once

#include <compare>
#include <string>
#include <utility>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/economy/Reward.h"

namespace Stratolance {

/// How many players of a full bracket change their division when a period ends.
struct LeagueProgressConfig {
    int demoted = 0, promoted = 0;
    void Describe(Engine::Fields& fields);
};

struct LeagueDivisionConfig {
    LeagueProgressConfig progress;
    Reward promotionReward;
    // On top of what a match pays
    Reward winMatchBonusReward, loseMatchBonusReward;

    void Describe(Engine::Fields& fields);
};

struct LeagueTierConfig {
    std::string id;
    /// The lowest first.
    std::vector<LeagueDivisionConfig> divisions;
    void Describe(Engine::Fields& fields);
};

/// Periods of equal length that follow each other without a gap, in seconds.
struct LeagueSchedule {
    /// When one of them starts, since 1970.
    int64_t baseStart = 0;
    int64_t duration = 7 * 24 * 3600;
    void Describe(Engine::Fields& fields);
};

struct LeagueConfig {
    /// The lowest first.
    std::vector<LeagueTierConfig> leagues;
    LeagueSchedule schedule;
    int waitProcessTime = 0, maxBracketSize = 0;

    void Describe(Engine::Fields& fields);
};

/// A division of the ladder. Higher ones are greater.
struct League {
    std::string tierId;
    int tierIndex = 0;
    /// As players read it: 1 is the highest of its tier.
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

/// The ladder of leagues and when players move on it.
class LeaguesData : public RemoteConfigurableData<LeagueConfig> {
public:
    const std::vector<LeagueTierConfig>& Leagues() const { return RemoteConfig().leagues; }
    /// Within how many seconds after a period clients ask for its result.
    int WaitProcessTime() const { return RemoteConfig().waitProcessTime; }
    int MaxBracketSize() const { return RemoteConfig().maxBracketSize; }

    /// Counted over the divisions of all tiers. The lowest league for an index that there is not.
    League GetByIndex(int globalIndex) const;

    /// The first and the last second of the period.
    std::pair<Engine::DateTime, Engine::DateTime> GetPeriodForTimestamp(Engine::DateTime time) const;
    Engine::DateTime GetLeagueEndDateTime() const;
    Engine::TimeSpan GetRemainingTime() const;

protected:
    void Repair(LeagueConfig& config) const override;
};

}  // namespace Stratolance
