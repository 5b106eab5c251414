/*
 * Maps a global index to a league and division, and a time to the league period around it. The
 * global index counts the divisions of the leagues one after another in configuration order.
 * Repair makes sure that the schedule has a usable length, on which the calculation of periods
 * relies.
 */
#include "data/progress/LeaguesData.h"

#include "data/Services.h"
#include "libs/logging/Logger.h"

using Engine::DateTime;

namespace Stratolance {

void LeagueDivisionConfig::Describe(Engine::Fields& fields) {
    fields("Progress", progress)("PromotionReward", promotionReward);
    fields("WinMatchBonusReward", winMatchBonusReward)("LoseMatchBonusReward", loseMatchBonusReward);
}

void LeagueConfig::Describe(Engine::Fields& fields) {
    fields("Leagues", leagues)("Schedule", schedule);
    fields("WaitProcessTime", waitProcessTime)("MaxBracketSize", maxBracketSize);
}

// Divisions are listed from the highest number to 1: in a tier with three, position 0 is division
// 3 and position 2 is division 1. Both indices must be valid, because they aren't checked here.
League::League(const std::vector<LeagueTierConfig>& tiers, size_t tier, size_t divisionPosition)
    : tierId(tiers[tier].id), tierIndex(int(tier)), division(int(tiers[tier].divisions.size() - divisionPosition)) {
    const LeagueDivisionConfig& config = tiers[tier].divisions[divisionPosition];
    promotionReward = config.promotionReward;
    winMatchBonusReward = config.winMatchBonusReward;
    loseMatchBonusReward = config.loseMatchBonusReward;
    demotedCount = config.progress.demoted;
    promotedCount = config.progress.promoted;
}

// With tiers of 3 and 2 divisions, index 4 skips the first tier, leaves position 1 and gives
// division 1 of the second. Negative indices count as 0. Tiers without divisions are passed over,
// since no position is below 0.
League LeaguesData::GetByIndex(int globalIndex) const {
    size_t position = size_t(std::max(globalIndex, 0));
    for (size_t tier = 0; tier < Leagues().size(); ++tier) {
        size_t divisions = Leagues()[tier].divisions.size();
        if (position < divisions) return League(Leagues(), tier, position);
        position -= divisions;
    }
    // The index lies beyond the last division, so fall back to the first division that exists.
    for (size_t tier = 0; tier < Leagues().size(); ++tier) {
        if (!Leagues()[tier].divisions.empty()) return League(Leagues(), tier, 0);
    }
    return {};
}

// For times from baseStart on, the integer division drops the started period. With baseStart 1000
// and duration 600, time 2300 gives 1300 / 600 = 2 whole periods, so the period runs from 2200 to
// 2799. The end is the last second that belongs to the period, so neighbouring periods don't share
// one.
std::pair<DateTime, DateTime> LeaguesData::GetPeriodForTimestamp(DateTime time) const {
    auto [baseStart, duration] = RemoteConfig().schedule;
    int64_t start = baseStart + (time.ToUnixSeconds() - baseStart) / duration * duration;
    return {DateTime::FromUnixSeconds(start), DateTime::FromUnixSeconds(start + duration - 1)};
}

DateTime LeaguesData::GetLeagueEndDateTime() const {
    return GetPeriodForTimestamp(Services::UtcNow()).second;
}
// Counts to the last second of the period, which is one second before the next period starts.
Engine::TimeSpan LeaguesData::GetRemainingTime() const {
    return GetLeagueEndDateTime() - Services::UtcNow();
}

// A duration of 0 would make GetPeriodForTimestamp divide by zero, so lengths below 1 s are
// replaced by the default of LeagueSchedule. The other problems are only logged.
void LeaguesData::Repair(LeagueConfig& config) const {
    if (config.schedule.duration < 1) {
        config.schedule.duration = LeagueSchedule().duration;
        // Logged after the replacement, so the message shows the length that is now used.
        Logger::LogError("League periods need a length: they last {0} s", config.schedule.duration);
    }
    // Keep leagues without divisions, because names and pictures are found by the league's position.
    for (const LeagueTierConfig& tier : config.leagues) {
        if (tier.divisions.empty()) Logger::LogError("Nobody can be in the league {0}: it has no divisions", tier.id);
    }
    // GetByIndex then returns a default League.
    if (config.leagues.empty()) Logger::LogError("There are no leagues");
}

void LeagueProgressConfig::Describe(Engine::Fields& fields) {
    fields("Demoted", demoted)("Promoted", promoted);
}
void LeagueTierConfig::Describe(Engine::Fields& fields) {
    fields("Id", id)("Divisions", divisions);
}
void LeagueSchedule::Describe(Engine::Fields& fields) {
    fields("BaseStart", baseStart)("Duration", duration);
}

}  // namespace Stratolance
