/*
 * Drives the clan wars tab, its history rows and the banner on the clan page from the cached wars.
 * In the tab, the cache observer runs Show, which lays out opponent, scores and history, while
 * OnFixedStep renews only the timer and the ineligibility text. The banner has no observer and
 * rebuilds its texts on fixed steps instead. In both, a step does nothing until Setup has supplied
 * the services.
 */
#include "screens/clans/ClanWarsTab.h"

#include <algorithm>

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/social/ClanWarsData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/clans/ClanWarTexts.h"
#include "screens/clans/ClanWarsViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<ClanWarBanner, WarHistoryItem, ClanWarsTab> registered;

void ClanWarBanner::Describe(Engine::Fields& fields) {
    fields("bannerInfoButton", bannerInfoButton)("bannerWarTimeText", bannerWarTimeText);
    fields("bannerDescriptionText", bannerDescriptionText)("bannerCharacter", bannerCharacter);
}

void ClanWarBanner::OnFixedStep() {
    if (!services) return;
    const MetagameClanWarsCache& wars = *services->caches.clanWars;
    // An ongoing war takes precedence over the next date. CurrentWar is dereferenced unchecked, so
    // IsClanWarOngoing may be true only while there is a current war. With neither an ongoing war
    // nor a date, the banner keeps its last texts.
    if (wars.IsClanWarOngoing()) return ShowOngoing(*wars.CurrentWar());
    if (const auto next = wars.NextEventDate()) ShowNext(*next);
}

void ClanWarBanner::ShowOngoing(const MetagameClanWar& war) {
    const std::string playerId = services->caches.player->PlayerId();
    const auto own = std::ranges::find(war.contributions, playerId, [](auto& one) { return std::string(one.id()); });
    // A negative score serves as a marker, not as points: the player came too late for this war. A
    // player who isn't among the contributions doesn't count as late and gets the message to keep
    // fighting.
    const bool cameLate = own != war.contributions.end() && own->score() < 0;
    Show("clanWarsEndsIn", war.TimeLeft(),
         LocalizationManager::GetLocalizedString(cameLate ? "clanWarsAlreadyInProgress" : "clanWarsKeepFighting"),
         cameLate ? nullptr : "pilot-admiral");
}

void ClanWarBanner::ShowNext(Engine::DateTime start) {
    const std::string obstacle = ClanWarTexts::WhyIneligible(*services, start);
    const Engine::TimeSpan left = std::max(Engine::TimeSpan(), start - AppDateTime::UtcNow());
    if (!obstacle.empty()) return Show("clanWarsStartsIn", left, obstacle, nullptr);
    Show("clanWarsStartsIn", left, LocalizationManager::GetLocalizedString("clanWarsFightForPrizes"), "pilot-visor");
}

void ClanWarBanner::Show(const char* label, Engine::TimeSpan left, const std::string& message, const char* character) {
    bannerWarTimeText->SetText(ClanWarTexts::Countdown(label, left));
    bannerDescriptionText->SetText(message);
    bannerCharacter->Owner().SetActive(character != nullptr);
    if (character) bannerCharacter->SetPicture(Engine::Sprite(character));
}

void WarHistoryItem::Describe(Engine::Fields& fields) {
    fields("opponentClanBadgeView", opponentClanBadgeView)("intervalDateText", intervalDateText);
    fields("victoryText", victoryText)("defeatText", defeatText)("opponentClanName", opponentClanName);
    fields("opponentClanMembersAndHonor", opponentClanMembersAndHonor)("playerClanScore", playerClanScore);
    fields("opponentClanScore", opponentClanScore)("scoreProgressBar", scoreProgressBar);
    fields("viewDetailsButton", viewDetailsButton);
}

void WarHistoryItem::Setup(const MetagameClanWarsHistoryEntry& war, const ClanBadgeCollection& badges) {
    // Kept for the click handler that ClanWarsTab attaches to the row, which reads it when the
    // player opens the war.
    warId = war.warId;
    // Any result other than Victory is shown as a defeat.
    const bool won = war.result == ClanWarStatus::Victory;
    opponentClanBadgeView->Setup(war.opponent.id, war.opponent.badge, badges);
    intervalDateText->SetText(ClanWarTexts::Dates(war.startDate, war.endDate));
    victoryText->Owner().SetActive(won);
    defeatText->Owner().SetActive(!won);
    opponentClanName->SetText(ClanWarTexts::NameAndTag(war.opponent));
    opponentClanMembersAndHonor->SetText(
        FormatUtils::FormatInteger(war.opponent.members) + " " + TextUtils::GetIconMesh(TextUtils::IconMembers) +
        "    " + FormatUtils::FormatInteger(war.opponent.honor) + " " + TextUtils::GetIconMesh(TextUtils::IconHonor));
    playerClanScore->SetText(FormatUtils::FormatInteger(war.score));
    opponentClanScore->SetText(FormatUtils::FormatInteger(war.opponentScore));
    scoreProgressBar->SetProgressRatio(ClanWarTexts::OwnShare(war.score, war.opponentScore));
}

void ClanWarsTab::Describe(Engine::Fields& fields) {
    fields("currentEventArea", currentEventArea)("clanBadge1", clanBadge1)("clanBadge2", clanBadge2);
    fields("clanName1", clanName1)("clanName2", clanName2)("clanScore1", clanScore1)("clanScore2", clanScore2);
    fields("ineligibleText", ineligibleText)("eligibleTimerText", eligibleTimerText);
    fields("progressActive", progressActive)("detailsButton", detailsButton)("noWarsText", noWarsText);
    fields("warHistoryItemPrefab", warHistoryItemPrefab)("historyContainer", historyContainer);
}

// Has to run only once, as a second call would add the handlers again. It fills services and rows,
// which Show uses unchecked, and registers the observer last, when both are ready. OnDestroy ends
// the subscriptions, whose handlers hold this.
void ClanWarsTab::Setup(ViewController& newScreen, const ScreenServices& newServices) {
    screen = &newScreen;
    services.emplace(newServices);
    rows.emplace(warHistoryItemPrefab->Owner(), historyContainer->Owner(), [this](WarHistoryItem& row) {
        // Captures the row, not its warId, because rows can be filled again with other wars: the
        // id is read at the click and so belongs to the war that the row shows then.
        subscriptions += row.viewDetailsButton->OnClick.Subscribe([this, &row] { OpenWar(row.warId); });
    });
    subscriptions += detailsButton->OnClick.Subscribe([this] { OpenWar(""); });
    subscriptions += services->caches.clanWars->AddCacheObserverCallback([this](const auto&) { Show(); });
}

void ClanWarsTab::OpenWar(const std::string& warId) {
    // Ignores clicks while the screen is already presenting another controller, so that a double
    // click doesn't open two.
    if (!screen->IsPresentingViewController()) {
        screen->PresentViewController(services->factory.CreateClanWarsViewController(warId));
    }
}

const MetagameClanWar* ClanWarsTab::War() const {
    const MetagameClanWarsCache& wars = *services->caches.clanWars;
    // Prefers the current war to the next one. Either may be missing, so callers have to expect
    // null.
    return wars.CurrentWar() ? wars.CurrentWar() : wars.NextWar();
}

void ClanWarsTab::Show() {
    const MetagameClan& clan = services->caches.clan->PlayerClan();
    const MetagameClanWar* war = War();
    const bool isOver = war && (war->status == ClanWarStatus::Victory || war->status == ClanWarStatus::Defeat);
    // A war that has no opponent yet is shown only shortly before it begins.
    const MetagameClanWarsCache& wars = *services->caches.clanWars;
    const auto left = wars.NextEventTimeLeft();
    const bool hasOpponent = war && war->status != ClanWarStatus::None;
    // With a limit of 60 minutes and no opponent yet, the area is hidden at 90 minutes left and
    // shown at 45. If there is no war at all, a known next event is enough, whatever the time
    // left.
    const bool isNear = left && (!war || left->TotalMinutes() <=
                                             services->configs.ClanWars().RemoteConfig().minutesBeforeToShowCountdown);
    currentEventArea->SetActive(!isOver && (hasOpponent || isNear));
    clanBadge1->Setup(clan.id, clan.badge, services->collections.clanBadges);
    clanName1->SetText(clan.NameAndTag());
    ShowOpponent(hasOpponent ? war : nullptr);

    const auto& past = wars.HistoryEntries();
    // A null history means that it hasn't arrived yet, which is told apart from an empty one: both
    // give zero rows, but the text says loading or none.
    const int count = past ? int(past->size()) : 0;
    noWarsText->Owner().SetActive(count == 0);
    noWarsText->SetText(LocalizationManager::GetLocalizedString(past ? "clanWarsNone" : "leaderboardLoading"));
    rows->SetNumberOfActiveComponents(count);
    for (int i = 0; i < count; ++i) {
        rows->GetComponents()[size_t(i)]->Setup((*past)[size_t(i)], services->collections.clanBadges);
    }
}

void ClanWarsTab::ShowOpponent(const MetagameClanWar* war) {
    for (Engine::Component* part :
         std::initializer_list<Engine::Component*>{progressActive.Get(), clanScore1.Get(), clanScore2.Get()}) {
        // Scores and bar appear only once the war has begun, while the opponent may be known
        // earlier. A null war hides them too, so this has to run before the early return.
        part->Owner().SetActive(war && war->HasBegun());
    }
    if (!war) {
        clanBadge2->SetUnknown();
        clanName2->SetText(LocalizationManager::GetLocalizedString("waiting"));
        return;
    }
    clanBadge2->Setup(war->opponent.id, war->opponent.badge, services->collections.clanBadges);
    clanName2->SetText(ClanWarTexts::NameAndTag(war->opponent));
    clanScore1->SetText(FormatUtils::FormatInteger(war->score));
    clanScore2->SetText(FormatUtils::FormatInteger(war->opponentScore));
    progressActive->SetProgressRatio(ClanWarTexts::OwnShare(war->score, war->opponentScore));
}

void ClanWarsTab::OnFixedStep() {
    if (!services) return;
    const MetagameClanWar* war = War();
    const MetagameClanWarsCache& wars = *services->caches.clanWars;
    const ClanWarStatus status = war ? war->status : ClanWarStatus::None;
    // A war in processing has neither a countdown nor an obstacle to show, so this returns before
    // both.
    if (status == ClanWarStatus::Processing) {
        ineligibleText->Owner().SetActive(false);
        return eligibleTimerText->SetText(LocalizationManager::GetLocalizedString("processing"));
    }
    const bool isOngoing = status == ClanWarStatus::Ongoing;
    const auto next = wars.NextEventDate();
    // Eligibility matters only for a war that is still to come, and the check needs its date.
    // Otherwise the text is empty, which hides the label.
    const std::string obstacle = isOngoing || !next ? "" : ClanWarTexts::WhyIneligible(*services, *next);
    ineligibleText->Owner().SetActive(!obstacle.empty());
    ineligibleText->SetText(obstacle);
    if (isOngoing) {
        // war can't be null here, since a missing war has the status None.
        eligibleTimerText->SetText(ClanWarTexts::Countdown("clanWarsEndsIn", war->TimeLeft()));
    } else if (next) {
        eligibleTimerText->SetText(ClanWarTexts::Countdown("clanWarsStartsIn", *wars.NextEventTimeLeft()));
    }
}

}  // namespace Stratolance
