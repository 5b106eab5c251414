/*
 * Works out where the player stands among the ranks and shows it as a row of icons above a
 * scrolling list of cards. Present builds a RankProgress from the config and the player's
 * experience, sets its economy flags and hands it to the view. The view keeps a copy, from which
 * the icons, the bar and the recycled cards are filled. The index of the player's major rank ties
 * them together: lower indexes are completed, the same index is current and higher ones are
 * locked.
 */
#include "screens/ranks/RanksViewController.h"

#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/EnergyData.h"
#include "data/match/MatchmakingData.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<RankCard, RankCardList, RankItem, RanksView> registered;

// The pointers lead into ranks, so ranks must outlive this object and its copies. If there are no
// ranks, rank stays null and majorRanks stays empty.
RankProgress::RankProgress(const RankData& ranks, int64_t xp) : ranks(ranks), xp(xp) {
    // Players with too little experience for any rank are shown at the first one.
    rank = ranks.GetByXp(xp);
    if (!rank) rank = ranks.GetFirst();
    if (!rank) return;
    majorRank = ranks.GetPrevMajor(*rank);
    next = ranks.GetNext(*rank);
    for (const Rank& one : ranks.Ranks()) {
        if (!one.major) continue;
        // The rank is added after this check, so the size of the list is the index it is about to
        // get. At the second major rank the list holds one entry, which gives index 1.
        if (majorRank && one.id == majorRank->id) index = int(majorRanks.size());
        majorRanks.push_back(&one);
    }
}

// RankCard

void RankCard::Describe(Engine::Fields& fields) {
    fields("lockIcon", lockIcon)("idleBg", idleBg)("activeBg", activeBg)("completed", completed);
    fields("rankIcon", rankIcon)("rankName", rankName)("rewardsArea", rewardsArea)("fuelReward", fuelReward);
    fields("simpleFuelObject", simpleFuelObject)("rewardedFuelObject", rewardedFuelObject);
    fields("unlockedTierReward", unlockedTierReward)("unlockedTierText", unlockedTierText);
    fields("hardReward", hardReward);
    fields("progressArea", progressArea)("currentXp", currentXp)("nextXp", nextXp);
    fields("nextPromotionInXp", nextPromotionInXp)("progressBar", progressBar);
}

// Cards are reused for other ranks while scrolling, so each area is switched on or off here and
// not left as it was.
void RankCard::Setup(const RankProgress& progress, int index) {
    const Rank& rank = *progress.majorRanks[size_t(index)];
    const bool locked = progress.Locked(index), current = index == progress.index;
    rankIcon->SetPicture(Engine::Sprite(rank.Sprite()));
    rankIcon->SetAlpha(locked ? 0.5f : 1);
    // The player's own card names the exact rank, which may lie between two major ones.
    rankName->SetText(current ? progress.rank->FullName() : rank.DisplayName());
    lockIcon->SetActive(locked);
    idleBg->SetActive(!current);
    activeBg->SetActive(current);
    completed->SetActive(!locked && !current);
    progressArea->SetActive(current);
    if (current) ShowProgress(progress, rank);

    rewardsArea->SetActive(locked);
    hardReward->SetText(LocalizationManager::GetLocalizedString("amountOfDiamonds",
                                                                FormatUtils::FormatInteger(rank.hardCurrencyReward)));
    unlockedTierReward->SetActive(rank.tierUnlock != 0 && progress.ranksUnlockTiers);
    unlockedTierText->SetText(LocalizationManager::GetLocalizedString("tierXUnlocked", rank.tierUnlock));
    fuelReward->SetActive(progress.energyEnabled);
    simpleFuelObject->SetActive(!progress.mayStartWithoutEnergy);
    rewardedFuelObject->SetActive(progress.mayStartWithoutEnergy);
}

// Counts from the start of the major rank's group. If it begins at 1000, the next one at 3000 and
// the player has 1500, then 500 of 2000 is shown and the bar is at 0.25. The promotion text counts
// to the very next rank instead: if that needs 1800, 300 are missing.
void RankCard::ShowProgress(const RankProgress& progress, const Rank& rank) {
    // The difference is negative for a player with too little experience for the first rank.
    const int64_t reached = std::max<int64_t>(0, progress.xp - rank.xpNeeded);
    currentXp->SetText(FormatUtils::FormatInteger(reached));
    const Rank* nextMajor = progress.ranks.GetNextMajor(rank);
    const int64_t needed = nextMajor ? nextMajor->xpNeeded - rank.xpNeeded : 0;
    nextXp->Owner().SetActive(nextMajor != nullptr);
    nextXp->SetText(FormatUtils::FormatInteger(needed));
    // Without a next major rank, needed is 0 and the bar is full.
    progressBar->SetValue(needed > 0 ? float(double(reached) / double(needed)) : 1);
    nextPromotionInXp->SetText(progress.next ? LocalizationManager::GetLocalizedString(
                                                   "rankXpToNextPromotion",
                                                   FormatUtils::FormatInteger(progress.XpToNextPromotion()),
                                                   progress.next->FullName())
                                             : "");
}

void RankItem::Setup(const Rank& rank, bool locked, bool current) {
    icon->SetPicture(Engine::Sprite(rank.Sprite()));
    icon->SetAlpha(locked ? 0.2f : 1);
    glow->SetActive(current);
    if (current) Owner().GetOrAdd<FirstFocus>();
}

// The screen

void RanksView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("totalXpText", totalXpText)("scroller", scroller)("cardTemplate", cardTemplate)("ranksList", ranksList);
    fields("itemTemplate", itemTemplate)("progressBar", progressBar);
}

void RanksView::Setup(const RankProgress& value) {
    // RankProgress has a reference member and so can't be assigned. emplace replaces the old copy
    // instead.
    progress.emplace(value);
    totalXpText->SetText(FormatUtils::FormatInteger(progress->xp));
    clicks.Clear();
    for (size_t i = 0; i < progress->majorRanks.size(); ++i) {
        auto& item = AddRow(*itemTemplate, *ranksList);
        item.Setup(*progress->majorRanks[i], progress->Locked(int(i)), int(i) == progress->index);
        clicks += item.button->OnClick.Subscribe([this, i] { ScrollToIndex(int(i)); });
    }
    // The bar ends below the icon of the player's rank.
    progressBar->SetValue((float(progress->index) + 0.5f) / float(std::max<size_t>(1, progress->majorRanks.size())));
    scroller->SetSource(this);
    scroller->Reload();
    StartRoutine(ShowPlayersRank());
}

Engine::RecyclingListCell* RanksView::GetCellView(Engine::RecyclingList& list, int dataIndex, int) {
    RankCard& card = list.TakeCell(*cardTemplate);
    card.Setup(*progress, dataIndex);
    return &card;
}

Engine::Routine RanksView::ShowPlayersRank() {
    co_await Engine::NextFrame();
    ScrollToIndex(progress->index);
}

void RanksView::ScrollToIndex(int index) {
    scroller->JumpTo(index, 0, 0, true, Engine::Ease::InOutSine, 0.5f);
}

void RanksViewController::Present() {
    TopBarViewControllerImplementation::Present();
    RankProgress progress(configs.Ranks(), caches.player->XP());
    progress.energyEnabled = configs.Energy().Enabled();
    progress.mayStartWithoutEnergy = configs.Matchmaking().PermitStartMatchWithoutEnergy();
    progress.ranksUnlockTiers = !configs.IsNewEconomyOn();
    // The flags have to be set by now, because the view copies progress. Without ranks, the view
    // stays unfilled.
    if (progress.rank) view->Setup(progress);
}

void RanksViewController::HandleTopBar(const std::string& button) {
    // The player is already on this screen, so its own button does nothing.
    if (button != "ranks") TopBarViewControllerImplementation::HandleTopBar(button);
}

}  // namespace Stratolance
