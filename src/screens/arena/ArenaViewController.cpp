/*
 * Shows the arena's main screen and keeps it in step with the arena cache. Each cache change
 * arrives in OnArenaCacheChanged, which refreshes the squad, its power and the attempts, and
 * rebuilds the ranking through ShowRanking if the season or the power differs from what is shown.
 * The view puts the first three players in fixed places and the rest in a scrolling list, where a
 * notifier tracks the player's own row and switches the pinned copies. The challenge button passes
 * through several checks before it opens the opponents.
 */
#include "screens/arena/ArenaViewController.h"

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "metagame/arena/ArenaReports.h"
#include "screens/arena/ArenaChallengeLineupViewController.h"
#include "screens/arena/ArenaLocalizer.h"
#include "screens/arena/ArenaRewardsPopupViewController.h"
#include "screens/arena/ArenaSquadViewController.h"
#include "screens/arena/BattleHistoryViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<ArenaView> registered;

void ArenaView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("editSquadButton", editSquadButton)("challengeButton", challengeButton)("rewardsButton", rewardsButton);
    fields("battleHistoryButton", battleHistoryButton)("squadSlots", squadSlots)("squadPowerText", squadPowerText);
    fields("attemptsText", attemptsText)("attemptsCountdown", attemptsCountdown);
    fields("trophiesPanel", trophiesPanel)("trophiesText", trophiesText);
    fields("first", first)("second", second)("third", third)("rankingScroll", rankingScroll);
    fields("rowTemplate", rowTemplate)("topPinnedRow", topPinnedRow)("bottomPinnedRow", bottomPinnedRow);
}

void ArenaView::CreateLeaderboardEntries(const std::vector<ArenaPlayerEntry>& ranking,
                                         const ArenaPlayerEntry* localPlayer) {
    // The notifier was created for one of the rows, so it must go before they are destroyed.
    ownRowNotifier.reset();
    for (auto& row : rows) row->Owner().DestroyNow();
    rows.clear();
    trophiesPanel->SetActive(localPlayer && localPlayer->hasTrophies);
    if (localPlayer) {
        trophiesText->SetText(std::to_string(localPlayer->trophies));
        topPinnedRow->Setup(*localPlayer, 0, false);
        bottomPinnedRow->Setup(*localPlayer, 0, false);
        topPinnedRow->MarkAsOwn();
        bottomPinnedRow->MarkAsOwn();
    }
    // Hides both pinned rows until a notifier reports a position. If the player is in the top
    // three or not ranked, no notifier is created and they stay hidden.
    ShowPinnedRow(ScrollElementPositionNotifier::ViewPortRelativePosition::NOT_TRACKING);
    ArenaOstrelEntryView* best[] = {first.Get(), second.Get(), third.Get()};
    // With 2 ranked players the third place is hidden and the loop below adds nothing. With 5, the
    // places show indices 0 to 2 and the loop adds rows for indices 3 and 4, passing 4 and 5 as
    // their numbers.
    for (size_t i = 0; i < std::size(best); ++i) {
        best[i]->Owner().SetActive(i < ranking.size());
        if (i < ranking.size()) best[i]->Setup(ranking[i]);
    }
    for (size_t i = std::size(best); i < ranking.size(); ++i) {
        ArenaLineupEntry& row = AddRow(*rowTemplate, rankingScroll->Content()->Owner());
        rows.emplace_back(&row);
        const bool isOwn = localPlayer && ranking[i].id == localPlayer->id;
        // The last argument is true for players ahead of the local one. If the local position is
        // 6, a row at position 4 gets true, while the player's own row and one at 7 get false.
        row.Setup(ranking[i], int(i) + 1, localPlayer && ranking[i].position < localPlayer->position);
        if (!isOwn) continue;
        row.MarkAsOwn();
        ownRowNotifier = std::make_unique<ScrollElementPositionNotifier>(
            *rankingScroll, Engine::RectTransform::Of(row.Owner()), [this](auto place) { ShowPinnedRow(place); });
    }
}

// A row scrolled off above the view shows the top copy, one below shows the bottom copy, and other
// values hide both.
void ArenaView::ShowPinnedRow(ScrollElementPositionNotifier::ViewPortRelativePosition place) {
    using enum ScrollElementPositionNotifier::ViewPortRelativePosition;
    // The notifier may still call while the closed view is being destroyed.
    if (!topPinnedRow || !bottomPinnedRow) return;
    topPinnedRow->Owner().SetActive(place == ABOVE);
    bottomPinnedRow->Owner().SetActive(place == BELOW);
}

void ArenaViewController::Present() {
    subscriptions += caches.arena->AddCacheObserverCallback(
        [this](const MetagameArenaCache& arena) { OnArenaCacheChanged(arena); }, true);
    subscriptions += view->editSquadButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateArenaSquadViewController()); });
    subscriptions += view->rewardsButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateArenaRewardsPopupViewController()); });
    subscriptions += view->battleHistoryButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateBattleHistoryViewController()); });
    subscriptions += view->challengeButton->OnClick.Subscribe([this] { OnArenaChallengeLineUpClicked(); });
    // Fills the view straight away from what the cache already holds. If there is no arena info
    // yet, the call does nothing and the observer fills the view later.
    OnArenaCacheChanged(*caches.arena);
    ArenaReports::ArenaEntered(*caches.arena);
    TopBarViewControllerImplementation::Present();
}

void ArenaViewController::ShowRanking(const ArenaInfo& arena, int64_t ownPower) {
    shownSeason = arena.seasonEndDate;
    shownPower = ownPower;
    // Works on a copy, because ranks, flags and the player's power are written into the entries.
    // The order is kept as it comes, so the first three entries become the top places.
    std::vector<ArenaPlayerEntry> ranking = arena.ranking;
    for (ArenaPlayerEntry& entry : ranking) entry.SetupRankAndFlag(collections.flags, configs.Ranks());
    const auto own = std::ranges::find(ranking, caches.player->PlayerId(), &ArenaPlayerEntry::id);
    // The squad may have changed since the ranking was fetched.
    if (own != ranking.end() && own->HasPower()) own->squadPower = ownPower;
    // The pointer refers to an element of the local copy, so it is valid just for the duration of
    // this call.
    view->CreateLeaderboardEntries(ranking, own == ranking.end() ? nullptr : &*own);
}

void ArenaViewController::OnArenaCacheChanged(const MetagameArenaCache& arena) {
    if (!arena.ArenaInfo()) return;
    const ArenaInfo& info = *arena.ArenaInfo();
    const int64_t power = info.squad.CalculateSquadPower(configs, caches);
    // Rebuilding destroys and recreates the rows, so a change in attempts alone doesn't trigger
    // it. If the power goes from 900 to 950 within one season, the list is rebuilt with the new
    // value.
    if (shownSeason != info.seasonEndDate || shownPower != power) ShowRanking(info, power);
    view->squadSlots->UpdateSquad(*this, info.squad);
    view->squadPowerText->SetText(ArenaLocalizer::PowerWithIcon(power));
    ShowAttempts();
}

// Needs arena info in the cache, because the pointer isn't checked here; OnArenaCacheChanged
// returns early without it.
void ArenaViewController::ShowAttempts() {
    const DailyMatchCountData count = caches.arena->ArenaInfo()->GetDailyMatchCountData();
    view->attemptsText->SetText(Dravo::LocalizationManager::GetLocalizedString("arenaAttempts", count.AttemptsCount()));
    view->attemptsCountdown->Disable();
    // The timer gets this method as its callback, so the count is read again and the countdown is
    // either left off or set up for a new time.
    if (!count.CanPlay()) view->attemptsCountdown->SetupWithTimer(count.expirationTime, [this] { ShowAttempts(); });
}

// The order of the checks decides which popup appears. Attempts come last, so the player isn't
// offered a purchase when the season is over or there is nobody to challenge.
void ArenaViewController::OnArenaChallengeLineUpClicked() {
    const ArenaInfo* arena = caches.arena->ArenaInfo();
    if (!arena || arena->IsCurrentSeasonOver()) {
        return PresentViewController(factory.CreateArenaSeasonEndErrorPopup());
    }
    if (caches.arena->AvailableChallengersCount() < 1) {
        return PresentViewController(factory.CreateArenaNoChallengersAvailablePopup());
    }
    const DailyMatchCountData count = arena->GetDailyMatchCountData();
    if (!count.CanPlay()) {
        return PresentViewController(factory.CreateArenaPurchaseAttemptPopup(count.paidAttemptCost));
    }
    PresentViewController(factory.CreateArenaChallengeLineupViewController());
}

}  // namespace Stratolance
