#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// A war that takes place every week.
struct ClanWar {
    /// Day of the week. 0 is Sunday.
    int weekDay = 0;
    // Start in minutes after midnight UTC, and duration in minutes.
    int startTime = 0, duration = 0;

    void Describe(Engine::Fields& fields);

    /// Returns the start of the war in the current week, which begins on Sunday.
    Engine::DateTime StartDate() const;
    /// Returns the end of the war that started last. If it is in the future, the war is still going on.
    Engine::DateTime LastEndDate() const;
    Engine::DateTime NextStartDate() const;
};

struct ClanWarLeagueConfig {
    std::string name;
    /// Number of the league; higher leagues have higher numbers. Also the index in ClanWarsConfig::rewards of the best
    /// reward that the league's clans can get.
    int level = 0;
    float bonus = 0;
    void Describe(Engine::Fields& fields);
};

struct ClanWarRewardConfig {
    /// Quality of the lootbox.
    std::string type;
    int64_t minScore = 0;
    void Describe(Engine::Fields& fields);
};

/// A clan can take part if minActiveMembers of its members have logged in within the last membersLastLoginDays days.
struct ClanWarEligibility {
    int minActiveMembers = 0, membersLastLoginDays = 0;
    void Describe(Engine::Fields& fields);
};

/// Coefficients for the change of a clan's honor after a war: a* times the difference to the opponent's honor, plus b*
/// for a win or minus b* for a loss. The fields ending in 3x0 apply if the winner has more than twice the loser's
/// score, and those ending in 2x1 otherwise.
struct HonorCalibration {
    double aWin3x0 = 0, aWin2x1 = 0, aLose3x0 = 0, aLose2x1 = 0;
    int bWin3x0 = 0, bWin2x1 = 0, bLose3x0 = 0, bLose2x1 = 0;

    void Describe(Engine::Fields& fields);
    /// Returns the change. It is at least 1 for a win and at most -1 for a loss, unless the clan has no honor left to
    /// lose.
    int Delta(bool victory, int64_t score, int64_t opponentScore, int honor, int opponentHonor) const;
};

/// Returns the number of lootboxes that a clan gets: 3 for more than two thirds of all points, 2 for at least half, 1
/// for at least a third.
int ClanWarBoxes(int64_t score, int64_t opponentScore);

struct ClanWarsConfig {
    std::vector<ClanWar> events;
    /// Leagues by name.
    Engine::OrderedMap<std::string, ClanWarLeagueConfig> leagues;
    int minutesBeforeToShowCountdown = 0;
    /// Seconds after which the state of the war is fetched again.
    int cacheTimeInSeconds = 0;
    ClanWarEligibility eligibility;
    int penalty = 0;
    int notificationHoursBeforeEnd = 0;
    /// Rewards by increasing score.
    std::vector<ClanWarRewardConfig> rewards;
    Stratolance::HonorCalibration honorCalibration;

    void Describe(Engine::Fields& fields);
};

/// Configuration of the schedule and the rewards of clan wars.
class ClanWarsData : public RemoteConfigurableData<ClanWarsConfig> {
public:
    const std::vector<ClanWar>& Events() const { return RemoteConfig().events; }
    const HonorCalibration& GetHonorCalibration() const { return RemoteConfig().honorCalibration; }

    // Return 0 if the league is unknown. An empty name is the bronze league.
    float GetClanLeagueBonus(std::string_view leagueName) const;
    int GetClanLeagueLevel(std::string_view leagueName) const;
    /// Returns the name of the first league with this level. Empty if there is none.
    std::string GetClanLeague(int level) const;

private:
    const ClanWarLeagueConfig* Find(std::string_view leagueName) const;
};

}  // namespace Stratolance
