/*
 * Shows a league with a running countdown. Setup stores the end time, and OnFixedStep rewrites the
 * remaining time from the clock, so callers needn't update it.
 */
#include "screens/common/PlayerLeagueView.h"

#include "core/utilities/FormatUtils.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<PlayerLeagueView> registered;
}

void PlayerLeagueView::Setup(const std::string& leagueName, const Engine::Sprite& league,
                             const Engine::Sprite& division, Engine::DateTime refreshTime) {
    leagueNameText->SetText(leagueName);
    leagueIcon->SetPicture(league);
    divisionIcon->SetPicture(division);
    // Removes the previous league's time until the next step writes the new one.
    timeLeftText->SetText("");
    refreshesAt = refreshTime;
}

void PlayerLeagueView::OnFixedStep() {
    // There is no end time to count towards before Setup.
    if (refreshesAt == Engine::DateTime()) return;
    const Engine::TimeSpan left = refreshesAt - AppDateTime::UtcNow();
    // Once the end is reached the text is empty, not zero or negative.
    timeLeftText->SetText(left > Engine::TimeSpan() ? FormatUtils::TimeSpanShort(left) : "");
}

void PlayerLeagueView::Describe(Engine::Fields& fields) {
    fields("leagueIcon", leagueIcon)("divisionIcon", divisionIcon);
    fields("leagueNameText", leagueNameText)("timeLeftText", timeLeftText);
}

}  // namespace Stratolance
