/*
 * Shows a league's icons, victory reward and remaining time above its board, from the values that
 * Setup() receives.
 */
#include "screens/leaderboard/LeagueInfoPanel.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"

namespace Stratolance {

const Engine::RegisterComponents<LeagueInfoPanel> registered;

void LeagueInfoPanel::Describe(Engine::Fields& fields) {
    fields("leagueInfoButton", leagueInfoButton)("leagueResultsButton", leagueResultsButton);
    fields("timeLeftSection", timeLeftSection)("rewardsText", rewardsText);
    fields("leagueIcon", leagueIcon)("divisionIcon", divisionIcon);
}

void LeagueInfoPanel::Setup(const League& currentLeague, const Engine::Sprite& league, const Engine::Sprite& division,
                            Engine::DateTime periodEnd, int64_t matchBonus) {
    leagueIcon->SetPicture(league);
    divisionIcon->SetPicture(division);
    // Both amounts follow a single icon and are not added up: 50 and 20 read as "50 + 20".
    rewardsText->SetText(TextUtils::GetCurrencyIcon("soft") + " " + FormatUtils::FormatInteger(matchBonus) + " + " +
                         FormatUtils::FormatInteger(currentLeague.winMatchBonusReward.currency.soft));
    // OnFrame() hides the results button for as long as this section is running.
    timeLeftSection->Setup(periodEnd);
}

}  // namespace Stratolance
