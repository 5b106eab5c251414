/*
 * Shows one lootbox with the actions that its state allows: buy it, start unlocking it, open it
 * when it's ready, or pay to open it at once. The state isn't stored: CurrentState works it out
 * from the box's id and the pending deliveries, and ShowState sets the widgets to match. Payments
 * go through Pay, which checks the balance, asks the player and blocks the view before the request
 * is sent. Success ends in HandleRewards, which presents the opening screen, and failure refreshes
 * the popup. While the view is blocked, the timer and the cache callbacks must leave it alone,
 * because ShowState unblocks it.
 */
#include "screens/lootbox/LootboxPopupViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/SkipDeliveryCostData.h"
#include "data/events/EventsData.h"
#include "data/items/LootboxData.h"
#include "data/items/LootboxUtils.h"
#include "data/items/MetaItemsData.h"
#include "data/store/AdsData.h"
#include "libs/localization/CapitalText.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/inventory/MetaItemShortcutPopupViewController.h"
#include "screens/lootbox/LootboxDropRatePopupViewController.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<LootboxPopupView> registered;
constexpr uint32_t SfxUnlock = AudioEvents::LootboxUnlock;

}  // namespace

void LootboxPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("title", title)("contents", contents);
    fields("timeText", timeText)("boxImage", boxImage)("actionButton", actionButton)("openNowButton", openNowButton);
    fields("speedUpButton", speedUpButton)("dropRateInfoButton", dropRateInfoButton);
}

// Unblocking enables all five buttons, whatever they were before, so a caller that wants one
// disabled must do that afterwards. The button for the drop rates stays usable during a request.
void LootboxPopupView::SetBlocked(bool value) {
    blocked = value;
    for (auto& button : {actionButton, openNowButton, speedUpButton, closeButton, backdrop}) {
        button->SetInteractable(!blocked);
    }
}

// Keeps the id and the quality instead of a reference to the box, so later steps look the box up
// again and notice if it is gone.
void LootboxPopupViewController::Setup(const OwnedLootbox& lootbox) {
    lootboxId = lootbox.id;
    currentQuality = lootbox.quality;
}

// An empty id means that the player doesn't own the box yet. An owned box without a delivery
// hasn't begun to unlock, and a delivery counts as unlocked only when it is marked claimable, not
// when the displayed time runs out.
LootboxPopupViewController::State LootboxPopupViewController::CurrentState() const {
    if (lootboxId.empty()) return State::Purchase;
    const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(lootboxId);
    if (!delivery) return State::Locked;
    return delivery->isClaimable ? State::Unlocked : State::PendingDelivery;
}

// Returns the button that takes the box further without a payment, or null while it is being
// unlocked or is for sale. The first box needs a case of its own because ShowState hides
// actionButton for it.
Engine::Button* LootboxPopupViewController::FreeButton() const {
    const State state = CurrentState();
    // The first box is opened at once, without unlocking it.
    if (state == State::Locked && currentQuality == LootboxQuality::Tutorial) return view->openNowButton.Get();
    return state == State::Locked || state == State::Unlocked ? view->actionButton.Get() : nullptr;
}

void LootboxPopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->actionButton->OnClick.Subscribe([this] { Act(); });
    subscriptions += view->openNowButton->OnClick.Subscribe([this] { OpenNow(); });
    subscriptions += view->speedUpButton->OnClick.Subscribe([this] { HandleSpeedUpOpening(); });
    subscriptions += view->dropRateInfoButton->OnClick.Subscribe([this] { ShowDropRatePopup(); });
    // Time skips shorten the wait, and using up the last one hides the button for them.
    subscriptions += caches.pendingDeliveries->AddCacheObserverCallback(
        [this](const auto&) {
            // A request can change the cache before its answer is handled. ShowState would then
            // enable the buttons again, and the player could send a second request.
            if (!view->Blocked()) ShowState();
        },
        true);
    subscriptions += caches.pendingDeliveries->OnDeliveryReady.Subscribe([this](const std::string&) {
        if (!view->Blocked()) ShowState();
    });
    ShowContents();
    ShowState();
    view->StartRoutine(KeepTime());
}

void LootboxPopupViewController::Back() {
    if (view->Blocked()) return;
    // Keeps further taps and refreshes away while the popup closes.
    view->SetBlocked(true);
    ViewController::Back();
}

void LootboxPopupViewController::ShowContents() {
    const Lootbox* look = collections.lootboxes.GetById(currentQuality.Id());
    if (look) {
        view->title->SetText(look->GetBoxLocalizedNameWithPreprocessing(Dravo::LocalizationPreprocess::AllUpperCase));
        view->boxImage->SetPicture(look->Icon());
    }
    const auto rewards = GetLootboxRewards(*this, currentQuality);
    const std::optional<LootboxBonuses> bonuses = Bonuses();
    // Remembers what the player is being shown. KeepTime and Pay compare it with the current
    // bonuses to notice that the supply rush has begun or ended.
    hasBonuses = bonuses.has_value();
    // bonuses is a local variable, so the pointer is valid only during this call. It is null if no
    // bonus applies.
    if (rewards) view->contents->Setup(*rewards, collections.consumables, bonuses ? &*bonuses : nullptr);
}

// Bonuses of the supply rush for this quality. Empty if there is no such event, if it isn't
// available now, or if it has no bonus for this box.
std::optional<LootboxBonuses> LootboxPopupViewController::Bonuses() const {
    const auto rush = configs.Events().SupplyRushConfig();
    if (!rush || !rush->IsAvailable() || !rush->metadata.HasBonus(currentQuality.Id())) return std::nullopt;
    return rush->metadata.GetByQualityId(currentQuality.Id());
}

void LootboxPopupViewController::ShowState() {
    if (!configs.Lootbox().TryGetQualityConfig(currentQuality)) {
        // Without the server's configuration nobody knows what the box contains, so it can't be opened.
        const auto hide = [](auto&... widgets) { (widgets->Owner().SetActive(false), ...); };
        return hide(view->timeText, view->openNowButton, view->actionButton, view->speedUpButton);
    }
    const State state = CurrentState();
    // The states in which time still has to pass, either after unlocking or already now. Only
    // these need the time and the price for skipping it.
    const bool waits = state == State::Locked || state == State::PendingDelivery;
    view->timeText->Owner().SetActive(waits);
    // The first box is a gift, which is opened at once instead of being unlocked.
    const bool first = currentQuality == LootboxQuality::Tutorial;
    // Together, the next two lines give these cases: an ordinary locked box shows both buttons, a
    // locked first box only openNowButton, a box that is being unlocked only openNowButton unless
    // it is the first one, and a ready or unowned box only actionButton.
    view->openNowButton->Owner().SetActive(state == State::Locked || (state == State::PendingDelivery && !first));
    view->actionButton->Owner().SetActive(state != State::PendingDelivery && !(state == State::Locked && first));
    const bool videos =
        configs.AdsData().Config().enabled && configs.AdsData().GetAdsLimitByPlacement("LootboxAdPlacement").enabled;
    // Speeding up needs a means to do it: either videos are enabled for this placement or the
    // player owns an item that skips time.
    view->speedUpButton->Owner().SetActive(
        state == State::PendingDelivery &&
        (videos || caches.consumables->HasMetaItemsOfType(configs.MetaItems(), MetaItemConfig::SkipLootboxTimeType)));
    view->speedUpButton->SetCaption(CapitalText("speedUpTitle"));
    // Has to come before the SetInteractable calls below, because it enables every button and
    // would undo them.
    view->SetBlocked(false);
    TakesPayment::Set(*view->actionButton, state == State::Purchase);
    if (state == State::Unlocked) view->actionButton->SetCaption(CapitalText("lootboxOpen"));
    if (state == State::Locked) {
        // Only one box can be unlocked at a time. While another one is in progress, the button
        // stays visible to explain this but can't be pressed.
        const bool isOtherInProgress = caches.pendingDeliveries->GetLootboxPendingDelivery() != nullptr;
        view->actionButton->SetCaption(CapitalText(isOtherInProgress ? "lootboxOneAtATime" : "lootboxUnlock"));
        view->actionButton->SetInteractable(!isOtherInProgress);
    }
    if (state == State::Purchase) {
        const Product* product =
            configs.Purchasables().GetProductById(LootboxUtils::ProductIdFromQualityId(currentQuality.Id()));
        // Without a product there is no price, so the box can't be bought.
        view->actionButton->SetInteractable(product != nullptr);
        if (product) view->actionButton->SetCaption(PriceTag({product->price, caches.player->Tier()}));
    }
    if (!waits) return;
    const OwnedLootbox* lootbox = caches.lootboxes->GetById(lootboxId);
    if (!lootbox) return;
    Engine::TimeSpan left = requestors->purchase->GetRemainingTimeForLootbox(*lootbox);
    // Calculated before the discount below changes left.
    const int64_t cost = configs.SkipDeliveryCosts().CalculateCost(left);
    const float discount = caches.player->Perks().lootboxOpeningDurationDiscount;
    const bool isShortened = state == State::Locked && discount > 0;
    // The club shortens the wait, but not the time that the player pays for.
    if (isShortened) {
        left =
            Engine::TimeSpan::FromSeconds(double(LootboxUtils::SecondsToOpen(int64_t(left.TotalSeconds()), discount)));
    }
    // A box without any time left needs no clock.
    view->timeText->Owner().SetActive(left > Engine::TimeSpan());
    view->timeText->SetText(TextUtils::GetIconMesh(TextUtils::IconClock, true) + " " +
                            FormatUtils::TimeSpanShort(left) +
                            (isShortened ? " " + TextUtils::GetIconMesh(TextUtils::IconDivAduzBronze) : ""));
    // Only a locked box is called free. At a cost of 0, a locked box reads as free, while one that
    // is already being unlocked shows the currency icon with 0.
    view->openNowButton->SetCaption(CapitalText("lootboxOpen") + "  " +
                                    (cost < 1 && state == State::Locked ? CapitalText("free")
                                                                        : TextUtils::GetCurrencyIcon("hard") + " " +
                                                                              FormatUtils::FormatInteger(cost)));
}

// Runs once a second for as long as the view keeps the routine going; the loop has no exit of its
// own.
Engine::Routine LootboxPopupViewController::KeepTime() {
    for (;;) {
        co_await Engine::RealSeconds(1);
        // Don't change anything while a popup is open or a request is running.
        const bool free = !IsPresentingViewController() && !view->Blocked();
        // Only this state has a time that runs down. The others change through the player's
        // actions or the callbacks in Present.
        if (free && CurrentState() == State::PendingDelivery) ShowState();
        if (free && hasBonuses != Bonuses().has_value()) ShowContents();
    }
}

void LootboxPopupViewController::Act() {
    // The answers arrive later, when the popup may already be gone, so handlers that use this are
    // wrapped in WhileAlive.
    auto opened = WhileAlive([this](const protos::Rewards& rewards) { HandleRewards(rewards); });
    auto failed = WhileAlive([this](const MetagameError& error) { HandleFailure(error); });
    switch (CurrentState()) {
        case State::Purchase: {
            const std::string quality = currentQuality.Id();
            const Product* product =
                configs.Purchasables().GetProductById(LootboxUtils::ProductIdFromQualityId(quality));
            if (!product) return;
            const PurchaseInfo price(product->price, caches.player->Tier());
            // The price of a product is fixed when the button is pressed, so the function returns
            // the same copy every time, unlike the one in OpenNow.
            return Pay([price] { return price; },
                       [=, this](const auto&) { requestors->purchase->PurchaseLootbox(quality, opened, failed); });
        }
        case State::Locked:
            // Sent without callbacks. The popup is redrawn at once, and again by the cache
            // observer when the deliveries change.
            requestors->lootbox->UnlockLootbox(lootboxId);
            AudioManager::SendAudioEvent(SfxUnlock);
            return ShowState();
        case State::PendingDelivery:
            return;
        case State::Unlocked:
            // Blocks before the request, so that a second tap can't claim the box again. If the
            // claim fails, ShowState unblocks the view without a message, and the player can try
            // again.
            view->SetBlocked(true);
            FeedbackManager::PlayConfirmButton();
            requestors->lootbox->ClaimLootboxReward(lootboxId, opened,
                                                    WhileAlive([this](const MetagameError&) { ShowState(); }));
    }
}

void LootboxPopupViewController::OpenNow() {
    if (!caches.lootboxes->GetById(lootboxId)) return;
    // A function and not a number, because the cost depends on the remaining time, which goes on
    // falling while the player is asked. If the box has disappeared meanwhile, the price is left
    // at its default.
    const auto currentPrice = [this] {
        const OwnedLootbox* lootbox = caches.lootboxes->GetById(lootboxId);
        PurchaseInfo price;
        if (lootbox) {
            price.hard =
                configs.SkipDeliveryCosts().CalculateCost(requestors->purchase->GetRemainingTimeForLootbox(*lootbox));
        }
        return price;
    };
    Pay(currentPrice, [this](const PurchaseInfo& price) {
        // The box may have become ready while the player was asked.
        if (CurrentState() == State::Unlocked) return Act();
        requestors->purchase->PurchaseLootboxInstantOpen(
            lootboxId, price.hard, WhileAlive([this](const protos::Rewards& rewards) { HandleRewards(rewards); }),
            WhileAlive([this](const MetagameError& error) { HandleFailure(error); }));
    });
}

void LootboxPopupViewController::HandleSpeedUpOpening() {
    auto popup = factory.CreateMetaItemShortcutPopupViewController();
    popup->SetupWithChest(currentQuality);
    PresentViewController(std::move(popup));
}

void LootboxPopupViewController::ShowDropRatePopup() {
    auto popup = factory.CreateLootboxDropRatePopupViewController();
    popup->Setup(currentQuality);
    PresentViewController(std::move(popup));
}

// Asks for the price anew whenever it is needed, since it may change between the check and the
// confirmation. buy receives the price that the player agreed to and runs only after the view has
// been blocked.
void LootboxPopupViewController::Pay(CurrentPrice price, std::function<void(const PurchaseInfo&)> buy) {
    FeedbackManager::PlaySpendGem();
    if (!caches.player->CanPurchase(price())) {
        HandleNotEnoughCurrencyBelow(*this, *this, price());
        // Prevents another tap on this popup while it closes.
        view->SetBlocked(true);
        return Close();
    }
    // Runs when the player agrees. Returning early here spends nothing: the popup shows the new
    // contents, and the player has to press the button again. Bonuses that have only just begun
    // don't stop the purchase.
    const auto agreed = [this, buy = std::move(buy)](const PurchaseInfo& now) {
        // The supply rush may have ended while the player was asked. Show them the contents without its bonuses first.
        if (hasBonuses && !Bonuses()) return ShowContents();
        view->SetBlocked(true);
        buy(now);
    };
    // With an id, the player owns the box and pays to finish the wait. Without one, they buy the
    // box itself, so the question names it.
    if (!lootboxId.empty()) {
        return HandleConfirmFinish(*this, *this, {"lootboxOpen", "lootboxOpenMessage"}, std::move(price), agreed);
    }
    HandleConfirmPurchase(*this, *this, view->title->GetText(), std::move(price), agreed);
}

void LootboxPopupViewController::HandleRewards(const protos::Rewards& rewards) {
    // displaySkipAll and the position in a series keep their defaults because this is a single
    // box. If the lootbox isn't in the collection, the lookup gives null and only the rewards are
    // shown.
    auto opening =
        factory.CreateLootboxOpeningViewController({.lootbox = collections.lootboxes.GetById(currentQuality.Id()),
                                                    .displaySkipToSummary = currentQuality != LootboxQuality::Tutorial,
                                                    .speedUpAnimation = true});
    // Done before presenting, so the closed box waits just for its shortest time and not for the
    // rewards.
    opening->SetupWithRewards(Reward::BuildReward(rewards));
    // The popup owns the opening screen, so it still exists when that screen closes.
    subscriptions += opening->AfterDismiss.Subscribe([this] { SelfDismiss(); });
    // The view stays blocked from the request until the popup dismisses itself, since the box has
    // been used up.
    PresentWhenFree(std::move(opening));
}

void LootboxPopupViewController::HandleFailure(const MetagameError& error) {
    // Comes first to unblock the view, which Pay blocked before the request, so the popup can be
    // used again after the message.
    ShowState();
    const char* reason = error.code == MetagameClientErrors::NotEnoughCurrency ? "notEnoughCurrency" : "purchaseFailed";
    PresentWhenFree(factory.CreatePurchaseResultPopup(Dravo::LocalizationManager::GetLocalizedString(reason)));
}

}  // namespace Stratolance
