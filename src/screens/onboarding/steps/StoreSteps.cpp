/*
 * Guides the player to the free item: first to the store button in the hangar, then to the item's
 * card in the store. Both steps complete when the store cache reports the claim, whichever screen
 * is open. In the store, a routine waits for the content, scrolls to the card and then locks
 * scrolling while the bubble and the highlight are on. Completed undoes that lock through
 * SetPointing(false).
 */
#include "screens/onboarding/steps/StoreSteps.h"

#include "libs/localization/LocalizationManager.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreCache.h"

namespace Stratolance {

const RegisterSteps<HighlightStoreStep, ClickFreeItemStep> registered;

// HighlightStoreStep

void HighlightStoreStep::Listen() {
    listening += OnboardingController().OnboardingStepCompleted.Subscribe([this](const std::string&) {
        // The completion of another step can be what ExecuteStep waits for, so it is tried again
        // after each one, provided the hangar is there.
        if (screen) ExecuteStep();
    });
    listening += OnboardingController().Caches().store->OnFreeItemClaimed.Subscribe([this] { Completed(); });
}

void HighlightStoreStep::ExecuteStep() {
    if (!HasCompleted("HighlightClaimUpgradeStep")) return;
    const MetagamePurchasableItemsCache& shop = *OnboardingController().Caches().purchasableItems;
    // The step completes without being shown if the player has battled or if the shop has no items
    // or outdated ones.
    HasBattled() || !shop.StoreItems() || shop.IsInvalidated() ? Completed() : ShowSoon();
}

void HighlightStoreStep::Show() {
    Focus();
    HighlightOf(Target()).SetActive(true);
}

void HighlightStoreStep::Completed() {
    Skip();
    HangarStep::Completed();
}

// ClickFreeItemStep

void ClickFreeItemStep::Listen() {
    listening += OnboardingController().Caches().store->OnFreeItemClaimed.Subscribe([this] {
        LightWayBack();
        Completed();
    });
}

void ClickFreeItemStep::ExecuteStep() {
    const auto& item = OnboardingController().Caches().store->FreeItem();
    if (HasCompleted("HighlightStoreStep") || HasBattled() || (item && item->claimed)) return Completed();
    // An item that is not known yet is no reason to complete the step; it just isn't shown this
    // time.
    if (!item) return;
    screen->View()->ShowOffers = false;
    ShowSoon();
}

void ClickFreeItemStep::Show() {
    OnboardingController().StartRoutine(PointAtFreeItem());
}

/// Returns true if the player sees the whole card without scrolling.
static bool IsInSight(const StoreCell& cell) {
    constexpr size_t LowerLeft = 0, UpperRight = 2;
    const Engine::ScrollArea* scroll = nullptr;
    for (Engine::Entity* at = &cell.Owner(); at && !scroll; at = at->Parent()) scroll = at->Get<Engine::ScrollArea>();
    if (!scroll) return true;
    const auto card = Engine::RectTransform::Of(cell.Owner()).WorldCorners();
    const auto window = scroll->Viewport().WorldCorners();
    return card[LowerLeft].x >= window[LowerLeft].x && card[UpperRight].x <= window[UpperRight].x;
}

Engine::Routine ClickFreeItemStep::PointAtFreeItem() {
    // A closed screen ends the wait as well, or the routine would wait for content that can't come
    // any more. The next check tells the two cases apart.
    auto filled = [this] { return !screen || !screen->View() || screen->View()->IsSet(); };
    co_await Engine::Until{filled};
    if (!screen || !screen->View() || !screen->View()->FindCell("freeItem")) co_return;
    constexpr float WayToIt = 0.6f;
    const auto isInSight = [this] {
        const StoreCell* cell = screen->View()->FindCell("freeItem");
        // A card that has disappeared ends the loop, which would otherwise go on snapping.
        // SetPointing copes with the missing card.
        return !cell || IsInSight(*cell);
    };
    // The player may scroll away in the meantime.
    do {
        screen->SnapTo(StoreCellType::FreeItems);
        co_await Engine::Seconds{WayToIt};
        // The screen may have closed during the wait, and isInSight uses it without checking.
        if (!screen || !screen->View()) co_return;
    } while (!isInSight());
    SetPointing(true);
}

void ClickFreeItemStep::SetPointing(bool pointing) {
    StoreView& view = *screen->View();
    view.SetScrollable(!pointing);
    OnboardingBubble& bubble = *view.freeItemOnboardingBubble;
    bubble.Setup("tutorialClickFreeItemStepTitle",
                 Dravo::LocalizationManager::GetLocalizedString("tutorialClickFreeItemStepMessage"));
    bubble.SetActive(pointing);
    if (StoreCell* cell = view.FindCell("freeItem")) HighlightOf(cell->BuyButton()).SetActive(pointing);
}

void ClickFreeItemStep::Completed() {
    if (screen && screen->View()) SetPointing(false);
    ScreenStep::Completed();
}

}  // namespace Stratolance
