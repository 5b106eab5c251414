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

League::League(const std::vector<LeagueTierConfig>& tiers, size_t tier, size_t divisionPosition)
    : tierId(tiers[tier].id), tierIndex(int(tier)), division(int(tiers[tier].divisions.size() - divisionPosition)) {
    const LeagueDivisionConfig& config = tiers[tier].divisions[divisionPosition];
    promotionReward = config.promotionReward;
    winMatchBonusReward = config.winMatchBonusReward;
    loseMatchBonusReward = config.loseMatchBonusReward;
    demotedCount = config.progress.demoted;
    promotedCount = config.progress.promoted;
}

League LeaguesData::GetByIndex(int globalIndex) const {
    if (Leagues().empty()) return {};
    if (globalIndex < 0) globalIndex = 0;
    size_t position = size_t(globalIndex);
    for (size_t tier = 0; tier < Leagues().size(); ++tier) {
        size_t divisions = Leagues()[tier].divisions.size();
        if (position < divisions) return League(Leagues(), tier, position);
        position -= divisions;
    }
    return League(Leagues(), 0, 0);
}

std::pair<DateTime, DateTime> LeaguesData::GetPeriodForTimestamp(DateTime time) const {
    auto [baseStart, duration] = RemoteConfig().schedule;
    int64_t start = baseStart + (time.ToUnixSeconds() - baseStart) / duration * duration;
    return {DateTime::FromUnixSeconds(start), DateTime::FromUnixSeconds(start + duration - 1)};
}

DateTime LeaguesData::GetLeagueEndDateTime() const {
    return GetPeriodForTimestamp(Services::UtcNow()).second;
}
Engine::TimeSpan LeaguesData::GetRemainingTime() const {
    return GetLeagueEndDateTime() - Services::UtcNow();
}

void LeaguesData::Repair(LeagueConfig& config) const {
    if (config.schedule.duration < 1) {
        config.schedule.duration = LeagueSchedule().duration;
        Logger::LogError("League periods need a length: they last {0} s", config.schedule.duration);
    }
    if (std::erase_if(config.leagues, [](auto& tier) { return tier.divisions.empty(); }))
        Logger::LogError("Leagues without divisions are left out");
    if (config.leagues.empty()) Logger::LogError("There are no leagues");
}

}  // namespace Stratolance
