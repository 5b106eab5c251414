/*
 * Shows one war of the player's clan, the current or else the next one. Setup subscribes to the
 * war and clan caches, whose changes lead to Redraw, which decides on visibility and fills in
 * badges, tags and score. OnFixedStep refreshes only the bottom text between redraws, so that the
 * countdown keeps running.
 */
#include "screens/hangar/ClanWarsWidget.h"

#include "core/utilities/ClanUtils.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/social/ClanWarsData.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "screens/clans/ClanWarTexts.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<ClanWarsWidget> registered;

std::string WarCountdown(Engine::TimeSpan left) {
    return TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(left);
}

}  // namespace

void ClanWarsWidget::Setup(const MetagameCacheCollection& newCaches, const RemoteConfigCollection& newConfigs,
                           const ClanBadgeCollection& newBadges) {
    badges = &newBadges;
    caches = &newCaches;
    configs = &newConfigs;
    // Drops the connections of an earlier Setup; otherwise a second call would redraw and raise
    // OnClick twice.
    subscriptions.End();
    subscriptions += caches->clanWars->AddCacheObserverCallback([this](const auto&) { Redraw(); });
    subscriptions += caches->clan->AddCacheObserverCallback([this](const auto&) { Redraw(); }, true);
    subscriptions += button->OnClick.Subscribe([this] {
        // The war is looked up at the click, not at Setup. The copied id lives until OnClick
        // returns, even if a handler causes the cache to replace the war.
        if (const MetagameClanWar* war = War()) OnClick(std::string(war->warId));
    });
}

const MetagameClanWar* ClanWarsWidget::War() const {
    const MetagameClanWar* current = caches->clanWars->CurrentWar();
    return current ? current : caches->clanWars->NextWar();
}

// A war that has any status is shown. One without a status appears only when its next event is
// near: with a limit of 60 minutes it is hidden at 61 and shown at 60. Without a known time it
// stays hidden.
bool ClanWarsWidget::IsShown(const MetagameClanWar& war) const {
    if (war.status != ClanWarStatus::None) return true;
    // A clan with too few active members can't take part.
    if (caches->clan->PlayerClan().eligibleUntil < war.startDate) return false;
    const auto left = caches->clanWars->NextEventTimeLeft();
    return left && left->TotalMinutes() <= configs->ClanWars().RemoteConfig().minutesBeforeToShowCountdown;
}

std::string ClanWarsWidget::StateOf(const MetagameClanWar& war) const {
    switch (war.status) {
        case ClanWarStatus::Ongoing:
            return WarCountdown(war.TimeLeft());
        case ClanWarStatus::Processing:
            return CapitalText("processing");
        case ClanWarStatus::Victory:
        case ClanWarStatus::Defeat:
            return CapitalText("seeResults");
        default:
            // Covers wars that have no status yet. If the time is unknown, the countdown shows
            // zero instead of reading an empty optional.
            return WarCountdown(caches->clanWars->NextEventTimeLeft().value_or(Engine::TimeSpan()));
    }
}

void ClanWarsWidget::Redraw() {
    // Without a clan the cached wars aren't even looked at, and the null pointer hides the widget.
    const MetagameClanWar* war = caches->clan->HasClan() ? War() : nullptr;
    const bool shown = war && IsShown(*war);
    Owner().SetActive(shown);
    if (!shown) return;
    const MetagameClan& own = caches->clan->PlayerClan();
    clanBadge1->Setup(own.id, own.badge, *badges);
    // Until the war has a status, the opponent is presented as unknown, here with the badge and
    // below with "?" as the tag.
    if (war->status == ClanWarStatus::None) {
        clanBadge2->SetUnknown();
    } else {
        clanBadge2->Setup(war->opponent.id, war->opponent.badge, *badges);
    }
    clanTag1->SetText(caches->clan->Tag());
    clanTag2->SetText(war->status == ClanWarStatus::None ? "?" : ClanUtils::FormatTag(war->opponent.tag));
    scoreProgressBar->Owner().SetActive(war->HasBegun());
    scoreProgressBar->SetProgressRatio(ClanWarTexts::OwnShare(war->score, war->opponentScore));
    bottomText->SetText(StateOf(*war));
}

void ClanWarsWidget::OnFixedStep() {
    // caches is null until Setup has run, and War() would dereference it.
    if (const MetagameClanWar* war = caches ? War() : nullptr) bottomText->SetText(StateOf(*war));
}

void ClanWarsWidget::Describe(Engine::Fields& fields) {
    fields("button", button)("clanTag1", clanTag1)("clanTag2", clanTag2)("bottomText", bottomText);
    fields("scoreProgressBar", scoreProgressBar)("clanBadge1", clanBadge1)("clanBadge2", clanBadge2);
}

}  // namespace Stratolance
