/*
 * Plays the reveal of a box's rewards from a queue of functions: SetupWithRewards adds an entry
 * for each reward to show and then the summary pages, and ShowNextPrize runs the front entry.
 * Events drive the part before that: once the box has entered, WaitRewards holds it closed until
 * the queue is filled, then the box opens, the reward ceremony starts, and the end of its base
 * animation leads to ShowFirstPrize. From then on taps take over, and the screen closes when a tap
 * finds the queue empty. Rewards may therefore arrive after the screen has been presented.
 */
#include "screens/lootbox/LootboxOpeningViewController.h"

#include "core/audio/AudioManager.h"
#include "data/GameCollections.h"
#include "data/items/Rarity.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<LootboxOpeningView> registered;
constexpr uint32_t SfxTap = AudioEvents::SfxGeneralButton, SfxRevealSkipped = AudioEvents::CeremonySkip,
                   SfxOpeningLeft = AudioEvents::CeremonyEnd;
// Seconds that the closed box stays in view, even if the rewards are already there.
constexpr float ShortestWait = 1;
}  // namespace

void LootboxOpeningView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("screenButton", screenButton)("openingCeremony", openingCeremony)("rewardCeremony", rewardCeremony);
    fields("skipToSummaryButton", skipToSummaryButton)("skipAllButton", skipAllButton);
    fields("currentLootboxIndexText", currentLootboxIndexText)("tapToSkip", tapToSkip);
    fields("tapToContinueText", tapToContinueText)("itemsRemainingPanel", itemsRemainingPanel);
    fields("itemsRemainingText", itemsRemainingText);
}

// Tied to the view and not to Close, so the sound doesn't depend on how the screen is left.
void LootboxOpeningView::OnDisable() {
    RegularView::OnDisable();
    AudioManager::SendAudioEvent(SfxOpeningLeft);
}

LootboxOpeningViewController::LootboxOpeningViewController(const ScreenServices& services,
                                                           const LootboxOpeningOptions& options)
    : ScreenServices(services), options(options) {
    UseAutomaticSounds = false;
}

// Queues consumables first, then hard and soft currency, then the summary. For example, two known
// consumables, 50 hard, no soft currency and one summary page make four entries. The entries keep
// a pointer to the item and a reference to the ceremony, so both must outlive the queue.
void LootboxOpeningViewController::SetupWithRewards(const Reward& reward) {
    rewards = reward;
    LootboxRewardCeremony& ceremony = *view->rewardCeremony;
    const bool fast = options.speedUpAnimation;
    for (const RewardConsumable& one : rewards.consumables) {
        // Items that this version of the game doesn't know appear only in the summary.
        const Consumable* item = collections.consumables.GetById(one.itemId);
        if (!item) continue;
        actionQueue.emplace_back(
            [&ceremony, item, amount = one.amount, fast] { ceremony.DisplayConsumableReward(*item, amount, fast); });
    }
    if (int64_t hard = rewards.currency.hard; hard > 0) {
        actionQueue.emplace_back([&ceremony, hard, fast] { ceremony.DisplayHardCurrencyReward(hard, fast); });
    }
    if (int64_t soft = rewards.currency.soft; soft > 0) {
        actionQueue.emplace_back([&ceremony, soft, fast] { ceremony.DisplaySoftCurrencyReward(soft, fast); });
    }
    // Must come before SummaryPages, because the rewards determine the number of pages.
    ceremony.AddRewardsToSummary(rewards, collections, configs);
    summaryPages = ceremony.SummaryPages();
    for (int page = 0; page < summaryPages; ++page) {
        actionQueue.emplace_back([this, &ceremony, fast] {
            // Nothing is left to skip once the summary is shown.
            view->skipToSummaryButton->Owner().SetActive(false);
            view->skipAllButton->Owner().SetActive(false);
            ceremony.DisplaySummaryPage(fast);
        });
    }
}

void LootboxOpeningViewController::Present() {
    subscriptions += view->screenButton->OnClick.Subscribe([this] { HandleScreenTap(); });
    subscriptions += view->skipToSummaryButton->OnClick.Subscribe([this] { HandleSkipToSummary(); });
    subscriptions += view->skipAllButton->OnClick.Subscribe([this] { HandleSkipAll(); });
    LootboxOpeningCeremony& box = *view->openingCeremony;
    subscriptions += box.AfterBoxEnter.Subscribe([this] { view->StartRoutine(WaitRewards()); });
    subscriptions += box.AfterBoxOpen.Subscribe([this] {
        // The reward ceremony must start only once, even if it is already running when the box
        // opens.
        if (!view->rewardCeremony->CeremonyStarted()) view->rewardCeremony->StartCeremony(options.speedUpAnimation);
    });
    subscriptions += view->rewardCeremony->AfterBaseAnimation.Subscribe([this] { ShowFirstPrize(); });
    subscriptions +=
        view->rewardCeremony->AfterRewardAnimation.Subscribe([this] { view->tapToContinueText->SetActive(true); });
    subscriptions += view->rewardCeremony->OnRewardTurned.Subscribe([&box](const RewardLook& look) {
        box.Celebrate(look.color, look.rarity == Rarity::Epic || look.rarity == Rarity::Legendary);
    });
    // Skipping makes sense only when rewards are being shown, so ShowFirstPrize decides about
    // these.
    for (auto& button : {view->skipToSummaryButton, view->skipAllButton}) button->Owner().SetActive(false);
    view->currentLootboxIndexText->Owner().SetActive(false);
    SetVisibleUpwards(false);
    // Last, so that the handlers above are in place before the ceremony raises its events.
    box.StartCeremony(options.lootbox, options.speedUpAnimation);
}

Engine::Routine LootboxOpeningViewController::WaitRewards() {
    // The entry is over, and a tap has no effect while the closed box waits.
    view->tapToSkip->SetActive(false);
    co_await Engine::Seconds(ShortestWait);
    co_await Engine::Until{[this] { return !actionQueue.empty(); }};
    view->openingCeremony->OpenBox();
}

void LootboxOpeningViewController::ShowFirstPrize() {
    view->skipToSummaryButton->Owner().SetActive(options.displaySkipToSummary);
    view->skipAllButton->Owner().SetActive(options.displaySkipAll);
    view->currentLootboxIndexText->Owner().SetActive(options.displaySkipAll);
    // The index starts at 0 but players count from 1: index 0 of 3 boxes is shown as 1 and 3.
    view->currentLootboxIndexText->SetText(Dravo::LocalizationManager::GetLocalizedString(
        "openingAnimationCurrentLootboxIndex", options.currentLootboxIndex + 1, options.totalLootboxAmount));
    // Changes what a tap does: until now it skipped the box animation, from now on it moves
    // through the rewards.
    displayedFirstPrize = true;
    ShowNextPrize();
}

void LootboxOpeningViewController::ShowNextPrize() {
    if (actionQueue.empty()) return Close();
    auto action = std::move(actionQueue.front());
    actionQueue.pop_front();
    // Hidden before the action starts its animation; AfterRewardAnimation shows it again at the
    // end.
    view->tapToContinueText->SetActive(false);
    // Rewards still to come after this one, without the summary pages. With three rewards and one
    // page, the first call leaves three entries, so the text is x2. The last reward gives 0 and a
    // summary page gives less, and both hide the panel.
    const int left = int(actionQueue.size()) - summaryPages;
    view->itemsRemainingPanel->SetActive(left > 0);
    view->itemsRemainingText->SetText("x" + std::to_string(left));
    action();
}

// Also handles the back key. A tap during a reveal only finishes that animation; the next one
// moves on.
void LootboxOpeningViewController::HandleScreenTap() {
    if (!displayedFirstPrize) return view->openingCeremony->SkipCeremony();
    AudioManager::SendAudioEvent(SfxTap);
    if (!view->rewardCeremony->IsAnimatingReward()) return ShowNextPrize();
    AudioManager::SendAudioEvent(SfxRevealSkipped);
    view->rewardCeremony->SkipCurrentAnimation();
}

// Drops rewards until only summary pages are queued. With five entries of which two are pages,
// three are dropped and the first page is shown.
void LootboxOpeningViewController::HandleSkipToSummary() {
    if (!displayedFirstPrize) return;
    AudioManager::SendAudioEvent(SfxTap);
    while (int(actionQueue.size()) > summaryPages) actionQueue.pop_front();
    ShowNextPrize();
}

void LootboxOpeningViewController::HandleSkipAll() {
    if (!displayedFirstPrize) return;
    AudioManager::SendAudioEvent(SfxTap);
    actionQueue.clear();
    // Raised before ShowNextPrize, which closes the screen because the queue is now empty, so
    // listeners hear of the skip before the dismissal.
    SkipAllPressed();
    ShowNextPrize();
}

}  // namespace Stratolance
