/*
 * Builds the popup that lists the leagues with their victory bonuses and counts down to the end of
 * the period. The controller's constructor does the filling: it pairs each configured tier with
 * the look at the same index, adds a panel for the pair, and then sets the end date and the reward
 * sums. After that, TimeLeftSection keeps itself up to date by comparing the clock with its end
 * date on each frame.
 */
#include "screens/ranks/LeagueProgressionViewController.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/ScoreData.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"

namespace Stratolance {

const Engine::RegisterComponents<TimeLeftSection, LeaguePanel, LeagueProgressionView> registered;

static std::string SoftAmount(int64_t amount) {
    return TextUtils::GetCurrencyIcon("soft") + " " + FormatUtils::FormatInteger(amount);
}

bool TimeLeftSection::Running() const {
    return AppDateTime::UtcNow() < endDate;
}

void TimeLeftSection::OnFrame() {
    const bool running = Running();
    timeLeftText->Owner().SetActive(running);
    waitingForResultObject->SetActive(!running);
    if (!running) return;
    const Engine::TimeSpan left = endDate - AppDateTime::UtcNow();
    const auto seconds = int64_t(left.TotalSeconds());
    // The text is rebuilt when the whole second changes: 59.9 and 59.2 seconds left both give 59,
    // so the later frame stops here. The initial -1 can't match a remaining time, so the first
    // running frame does set the text.
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    timeLeftText->SetText(TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(left));
}

void LeaguePanel::Describe(Engine::Fields& fields) {
    fields("leagueName", leagueName)("leagueBaseCurrency", leagueBaseCurrency)("leagueIcon", leagueIcon);
    fields("leagueDivisionIcon", leagueDivisionIcon)("selected", selected);
}

void LeaguePanel::Setup(const LeagueData& looks, int64_t winBonus, const std::string& divisionSprite, bool isPlayers) {
    leagueName->SetText(CapitalText(looks.LocalizationKey()));
    leagueIcon->SetPicture(Engine::Sprite(looks.Sprite()));
    leagueDivisionIcon->SetPicture(Engine::Sprite(divisionSprite));
    // The sprite belongs to the player's own division, so it is hidden on the other panels.
    leagueDivisionIcon->Owner().SetActive(isPlayers);
    leagueBaseCurrency->SetText(SoftAmount(winBonus));
    selected->SetActive(isPlayers);
}

void LeagueProgressionView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("panelTemplate", panelTemplate)("panels", panels);
    fields("timeLeftSection", timeLeftSection)("detailedRewardsText", detailedRewardsText);
    fields("totalMatchRewardText", totalMatchRewardText);
}

LeagueProgressionViewController::LeagueProgressionViewController(const ScreenServices& services)
    : ScreenServices(services) {
    FadeOutSeconds = UsualFadeOut;
    const League league = caches.player->League();
    const auto& tiers = configs.Leagues().Leagues();
    const auto& looks = collections.leagues.Leagues();
    const int64_t ownBonus = league.winMatchBonusReward.currency.soft;
    // A tier without a look, or a look without a tier, gets no panel.
    for (size_t i = 0; i < std::min(tiers.size(), looks.size()); ++i) {
        const bool isPlayers = int(i) == league.tierIndex;
        const auto& divisions = tiers[i].divisions;
        // Other leagues show the bonus of their first listed division, or 0 if they have none.
        const int64_t firstBonus = divisions.empty() ? 0 : divisions.front().winMatchBonusReward.currency.soft;
        auto& panel = AddRow(*view->panelTemplate, *view->panels);
        panel.Setup(looks[i], isPlayers ? ownBonus : firstBonus, collections.leagues.GetDivisionSprite(league.division),
                    isPlayers);
    }
    view->timeLeftSection->Setup(configs.Leagues().GetLeagueEndDateTime());
    const int64_t matchReward = configs.Scores().MinMatchFinishedSoftCurrencyReward(caches.player->Tier(), true);
    // With a match reward of 100 and a bonus of 50, this text ends in 100 + 50 and the total in
    // 150.
    view->detailedRewardsText->SetText(SoftAmount(matchReward) + " + " + FormatUtils::FormatInteger(ownBonus));
    view->totalMatchRewardText->SetText(SoftAmount(matchReward + ownBonus));
}

void LeagueProgressionViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
}

}  // namespace Stratolance
