#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// A war that is fought every week.
struct ClanWar {
    /// 0 is Sunday.
    int weekDay = 0;
    // Minutes, the start counted from midnight in UTC
    int startTime = 0, duration = 0;

    void Describe(Engine::Fields& fields);

    /// In this week, which began on Sunday.
    Engine::DateTime StartDate() const;
    /// Of the war that began last: one that lies ahead means that it goes on.
    Engine::DateTime LastEndDate() const;
    Engine::DateTime NextStartDate() const;
};

struct ClanWarLeagueConfig {
    std::string name;
    /// Also the highest of the rewards, counted from 0, that a clan of the league can reach.
    int level = 0;
    float bonus = 0;
    void Describe(Engine::Fields& fields);
};

struct ClanWarRewardConfig {
    /// The quality of a lootbox.
    std::string type;
    int64_t minScore = 0;
    void Describe(Engine::Fields& fields);
};

/// A clan takes part when so many members were there in the last days.
struct ClanWarEligibility {
    int minActiveMembers = 0, membersLastLoginDays = 0;
    void Describe(Engine::Fields& fields);
};

/// How a war changes a clan's honour: A times the difference to the opponent's, and B on top. 3x0 is for more than
/// twice the loser's score, 2x1 for any other.
struct HonorCalibration {
    double aWin3x0 = 0, aWin2x1 = 0, aLose3x0 = 0, aLose2x1 = 0;
    int bWin3x0 = 0, bWin2x1 = 0, bLose3x0 = 0, bLose2x1 = 0;

    void Describe(Engine::Fields& fields);
    /// A victory always brings some honour, a defeat always costs some, but never more than there is.
    int Delta(bool victory, int64_t score, int64_t opponentScore, int honor, int opponentHonor) const;
};

/// What a clan earns with its part of all points, up to three boxes: a third of the points brings one, half of them
/// two.
int ClanWarBoxes(int64_t score, int64_t opponentScore);

struct ClanWarsConfig {
    std::vector<ClanWar> events;
    /// By name.
    Engine::OrderedMap<std::string, ClanWarLeagueConfig> leagues;
    int minutesBeforeToShowCountdown = 0;
    /// How long a fetched state of the war is good.
    int cacheTimeInSeconds = 0;
    ClanWarEligibility eligibility;
    int penalty = 0;
    int notificationHoursBeforeEnd = 0;
    /// By rising score.
    std::vector<ClanWarRewardConfig> rewards;
    Stratolance::HonorCalibration honorCalibration;

    void Describe(Engine::Fields& fields);
};

/// When clans fight each other and for what.
class ClanWarsData : public RemoteConfigurableData<ClanWarsConfig> {
public:
    const std::vector<ClanWar>& Events() const { return RemoteConfig().events; }
    const HonorCalibration& GetHonorCalibration() const { return RemoteConfig().honorCalibration; }

    // 0 for an unknown league. Clans without one are in the bronze league
    float GetClanLeagueBonus(std::string_view leagueName) const;
    int GetClanLeagueLevel(std::string_view leagueName) const;
    /// The name of the first league of that level; empty when there is none.
    std::string GetClanLeague(int level) const;

private:
    const ClanWarLeagueConfig* Find(std::string_view leagueName) const;
};

}  // namespace Stratolance
