/*
 * Turns the clan war configuration into dates, honor changes, lootbox counts and league values.
 * The weekly schedule rests on ClanWar::StartDate, from which the last end and the next start are
 * derived by shifting whole weeks. The league getters by name share Find, which handles the empty
 * name, while GetClanLeague searches the other way, from level to name. Scores are judged by the
 * same rule in HonorCalibration::Delta and ClanWarBoxes: a clear win needs more than twice the
 * other score.
 */
#include "data/social/ClanWarsData.h"

#include <algorithm>
#include <cmath>

#include "data/Services.h"

using Engine::DateTime;

namespace Stratolance {
namespace {

/// The day of a week, from 0 for Sunday to 6. Only the game's own files are checked, because servers of earlier
/// versions may send other numbers.
struct WeekDay {
    static void Read(const Engine::Json& json, int& day, Engine::JsonReader& reader) {
        reader.Read(json, day);
        // Without the strict option, other numbers stay as read, and StartDate counts them as days
        // from Sunday: 7 is the Sunday of the next week.
        if (reader.Options().strict && (day < 0 || day > 6)) {
            reader.Fail("a day of the week is a number from 0 (Sunday) to 6 (Saturday)");
        }
    }
    static Engine::Json Write(int day, const Engine::JsonWriter& writer) { return writer.Write(day); }
};

/// Minutes after midnight.
struct TimeOfDay {
    static void Read(const Engine::Json& json, int& minutes, Engine::JsonReader& reader) {
        constexpr int MinutesPerDay = 24 * 60;
        reader.Read(json, minutes);
        if (reader.Options().strict && minutes >= MinutesPerDay) {
            reader.Fail("a time is a number of minutes from 0 to 1439");
        }
    }
    static Engine::Json Write(int minutes, const Engine::JsonWriter& writer) { return writer.Write(minutes); }
};

}  // namespace

DateTime ClanWar::StartDate() const {
    DateTime today = Services::UtcNow().Date();
    // The difference can be negative. On a Wednesday (3), a war on Friday (5) is 2 days ahead, and
    // one on Monday (1) was 2 days ago.
    return today.AddDays(weekDay - today.DayOfWeek()).AddMinutes(startTime);
}

DateTime ClanWar::LastEndDate() const {
    DateTime start = StartDate();
    // This week's war hasn't begun yet, so the last one was a week earlier. A war that starts
    // right now counts as started here, and NextStartDate then returns the one in 7 days.
    if (start > Services::UtcNow()) start = start.AddDays(-7);
    return start.AddMinutes(duration);
}

DateTime ClanWar::NextStartDate() const {
    DateTime start = StartDate();
    return start > Services::UtcNow() ? start : start.AddDays(7);
}

void HonorCalibration::Describe(Engine::Fields& fields) {
    fields("AWin3x0", aWin3x0)("AWin2x1", aWin2x1)("BWin3x0", bWin3x0)("BWin2x1", bWin2x1);
    fields("ALose3x0", aLose3x0)("ALose2x1", aLose2x1)("BLose3x0", bLose3x0)("BLose2x1", bLose2x1);
}

int HonorCalibration::Delta(bool victory, int64_t score, int64_t opponentScore, int honor, int opponentHonor) const {
    const double difference = double(opponentHonor) - honor;
    if (victory) {
        // A score of exactly twice the opponent's isn't clear: 40 to 20 uses the 2x1 fields, 41 to
        // 20 the 3x0 fields.
        const bool clear = score > 2 * opponentScore;
        // With a factor of 0.05, a constant of 10 and honor of 1000 against 1200, the gain is 0.05
        // * 200 + 10 = 20.
        const double gain = clear ? aWin3x0 * difference + bWin3x0 : aWin2x1 * difference + bWin2x1;
        return int(std::max(std::floor(gain), 1.0));
    }
    const bool clear = opponentScore > 2 * score;
    const double loss = clear ? aLose3x0 * difference - bLose3x0 : aLose2x1 * difference - bLose2x1;
    // Rounding down makes a loss larger: -7.2 becomes -8. The limit by honor must come last, so
    // that a clan with 5 honor loses at most 5 and one with 0 loses nothing.
    return int(std::max(std::min(std::floor(loss), -1.0), -double(honor)));
}

void ClanWarsConfig::Describe(Engine::Fields& fields) {
    fields("Events", events)("Leagues", leagues)("MinutesBeforeToShowCountdown", minutesBeforeToShowCountdown);
    fields("CacheTimeInSeconds", cacheTimeInSeconds)("Eligibility", eligibility)("Penalty", penalty);
    fields("NotificationHoursBeforeEnd", notificationHoursBeforeEnd)("Rewards", rewards);
    fields("HonorCalibration", honorCalibration);
}

const ClanWarLeagueConfig* ClanWarsData::Find(std::string_view leagueName) const {
    return RemoteConfig().leagues.Find(leagueName.empty() ? "bronze" : leagueName);
}

int ClanWarBoxes(int64_t score, int64_t opponentScore) {
    // Without this line, a war that ends 0 to 0 would give 2 lootboxes, as for a draw.
    if (score <= 0) return 0;
    if (score > 2 * opponentScore) return 3;
    // Against 10 points, 10 to 20 points give 2 lootboxes, 5 to 9 give 1, and 4 give none.
    return score >= opponentScore ? 2 : 2 * score >= opponentScore ? 1 : 0;
}

float ClanWarsData::GetClanLeagueBonus(std::string_view leagueName) const {
    const ClanWarLeagueConfig* league = Find(leagueName);
    return league ? league->bonus : 0;
}
int ClanWarsData::GetClanLeagueLevel(std::string_view leagueName) const {
    const ClanWarLeagueConfig* league = Find(leagueName);
    return league ? league->level : 0;
}

std::string ClanWarsData::GetClanLeague(int level) const {
    for (auto& [name, league] : RemoteConfig().leagues) {
        if (league.level == level) return name;
    }
    return {};
}

void ClanWar::Describe(Engine::Fields& fields) {
    fields.As<WeekDay>("WeekDay", weekDay).As<TimeOfDay>("StartTime", startTime)("Duration", duration);
}
void ClanWarLeagueConfig::Describe(Engine::Fields& fields) {
    fields("Name", name)("Level", level)("Bonus", bonus);
}
void ClanWarRewardConfig::Describe(Engine::Fields& fields) {
    fields("Type", type)("MinScore", minScore);
}
void ClanWarEligibility::Describe(Engine::Fields& fields) {
    fields("MinActiveMembers", minActiveMembers)("MembersLastLoginDays", membersLastLoginDays);
}

}  // namespace Stratolance
