/*
 * Runs the shop screen: loads the catalogue, hands it to the view and turns taps into purchases or
 * claims. Present starts Load, which fetches the content, waits for prices, loads offer templates
 * and ends in SetupStore, where the view's events and the caches are connected. HandleClick then
 * sends each purchase tap down the road of its offering. The roads that wait for an answer raise
 * the input blocker first, and HandleSuccess, HandleFailure or a declined payment lowers it again.
 */
#include "screens/store/StoreViewController.h"

#include "analytics/AnalyticsManager.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/game/ConstantsData.h"
#include "data/game/DivAduzData.h"
#include "data/items/LootboxUtils.h"
#include "libs/assets/AddressableAssetHandle.h"
#include "libs/localization/CapitalText.h"
#include "libs/logging/Logger.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/player/MetagameDivAduzRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagameFreeItemRequestor.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreCache.h"
#include "screens/common/WebLinks.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "screens/offers/OfferUtils.h"
#include "screens/offers/PremiumCalendarPurchase.h"
#include "screens/store/BuyForMoney.h"
#include "screens/store/DivAduzPopupViewController.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

namespace {

constexpr const char* StorePlacement = "store";

namespace StoreSounds {
constexpr uint32_t CurrencyPurchase = AudioEvents::CurrencyTapped, FreeItem = AudioEvents::FreeItemTapped,
                   IapCompleted = AudioEvents::ConfirmButton, IapFailed = AudioEvents::PurchaseFailed;
}

}  // namespace

void StoreViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->SetInputBlockerVisible(true);
    subscriptions += view->tryAgainButton->OnClick.Subscribe([this] { Load(); });
    Load();
}

// Also runs again when the player taps the retry button. A failure ends it early with that button
// showing, so SetupStore and its subscriptions are reached only after a successful load.
Engine::Task<> StoreViewController::Load() {
    MetagameStoreRequestor& store = *requestors->store;
    view->SetLoading(true);
    const auto error = co_await store.GetStoreContent(true);
    if (error) {
        Logger::LogError("GetStoreContent Error :: [code: {0}] [message: {1}]", error->code, error->msg);
        co_return view->SetLoading(false);  // the player can still go back
    }
    while (!store.PricesLoaded()) co_await Engine::Delay(Engine::TimeSpan::FromSeconds(0.2));
    // Reached only when the prices are there; the loop above checks for them every 0.2 seconds.
    std::vector<StoreSectionContent> sections = GetStoreSections(*this);
    co_await LoadTemplates(sections);
    SetupStore(sections);
}

// Takes the sections by reference across suspensions. That works because Load keeps them in its
// own coroutine frame and awaits this call.
Engine::Task<> StoreViewController::LoadTemplates(std::vector<StoreSectionContent>& sections) {
    using Handle = AddressableAssetHandle<Engine::EntityTemplate>;
    // Holds pointers into the offerings vectors, so nothing may be added to or erased from those
    // until the last template has been awaited.
    std::vector<std::pair<StoreOffering*, Handle>> loading;
    for (auto& section : sections) {
        for (auto& offering : section.offerings) {
            if (offering.build) loading.emplace_back(&offering, Handle(offering.templateName));
        }
    }
    for (auto& [offering, handle] : loading) offering->cardTemplate = co_await handle.Task();
    // Leave out offers whose template couldn't be loaded.
    for (auto& section : sections) {
        // Offerings without a build function use the view's own prefabs, so they stay even though
        // they have no template.
        std::erase_if(section.offerings, [](auto& offering) { return offering.build && !offering.cardTemplate; });
    }
    // Also keeps the view's access to the first offering of a welcome section valid.
    std::erase_if(sections, [](auto& section) { return section.offerings.empty(); });
}

void StoreViewController::SetupStore(const std::vector<StoreSectionContent>& sections) {
    view->SetInputBlockerVisible(false);
    view->Setup(sections);
    subscriptions += view->OnPurchaseClick.Subscribe(
        [this](const StoreOffering& offering, const StoreCellContent& seen) { HandleClick(offering, seen); });
    subscriptions +=
        view->OnOfferInfoClicked.Subscribe([this](const StoreOffering& offering) { HandleOfferInfoClick(offering); });
    subscriptions += view->OnEULAClicked.Subscribe([this] { OpenLegalPage(configs.Constants().TermsOfService()); });
    subscriptions += view->OnPrivacyClicked.Subscribe([this] { OpenLegalPage(configs.Constants().PrivacyPolicy()); });
    // Shared by the four caches below. It ignores what changed and refreshes the whole view, which
    // sets up only those cells whose content differs.
    const auto refresh = [this](const auto&) { view->Refresh(); };
    subscriptions += caches.store->AddCacheObserverCallback(refresh);
    subscriptions += caches.consumables->AddCacheObserverCallback(refresh);
    subscriptions += caches.player->AddCacheObserverCallback(refresh);
    subscriptions += caches.purchasableItems->AddCacheObserverCallback(refresh);
    subscriptions += requestors->store->PendingPurchaseSucceeded.Subscribe(
        [this](const auto&) { ShowLateDeliveries(*this, *this, delivery); });
    caches.purchasableItems->UpdateSeenOffers();
    for (auto& [id, offer] : caches.purchasableItems->StoreItems()->offers) {
        if (offer->IsIap()) AnalyticsManager::ReportOfferFromStore(*offer);
    }
}

// The shop itself sells both currencies, so their buttons scroll to the section here instead of
// taking the base class's route.
void StoreViewController::HandleTopBar(const std::string& button) {
    if (button == "hardCurrency") return SnapTo(StoreCellType::HardCurrency);
    if (button == "softCurrency") return SnapTo(StoreCellType::SoftCurrency);
    TopBarViewControllerImplementation::HandleTopBar(button);
}

void StoreViewController::HandleClick(const StoreOffering& offering, const StoreCellContent& seen) {
    // The offering may have changed in the moment of the tap, for example its price. Show that to the player first.
    const StoreCellContent now = offering.content();
    // Compares only price and availability. If the cell showed 100 and the price is now 120, this
    // tap just updates the cell, and the next one can buy at 120.
    if (now.price != seen.price || !now.available) return view->Refresh();
    switch (offering.road) {
        case StoreRoad::Iap:
            HandleIap(offering.id);
            break;
        case StoreRoad::DirectPurchase:
            HandleDirectPurchase(offering.id);
            break;
        case StoreRoad::Lootbox:
            HandleLootboxClick(offering);
            break;
        case StoreRoad::FreeItem:
            HandleFreeItemClaim();
            break;
        case StoreRoad::DivAduz:
            HandleDivAduzOfferClick(offering.id);
            break;
        case StoreRoad::DivAduzFreeTrial:
            HandleDivAduzFreeTrialClick();
            break;
    }
}

// Purchases for real money

static Engine::Task<StorePurchase> Buy(MetagameStoreRequestor& store, const MetagameCacheCollection& caches,
                                       Engine::Ref<ViewController> screen, std::string productId) {
    // Looked up before the purchase starts; the check for an owned membership below needs its type
    // and items.
    const auto product = caches.purchasableItems->GetIapProduct(productId);
    MetagamePlayerCache& player = *caches.player;
    const StorePurchase purchase = co_await BuyForMoney(store, std::move(screen), productId, StorePlacement);
    // Other errors, and this one for anything but a known subscription with content, go back to
    // the caller unchanged.
    const bool isOwned = purchase.error && purchase.error->msg == "PRODUCT_ALREADY_OWNED" && product &&
                         product->type == "subscription" && !product->content.items.empty();
    if (!isOwned) co_return purchase;
    // The player already has the membership in the store, but the game doesn't know about it. Credit it now.
    const Engine::Json facts = Engine::Json::parse(product->content.items[0].metadata, nullptr, false);
    // Parsing is told not to throw, so metadata that isn't a JSON object counts as 0 seconds. A
    // durationInSeconds of 604800 credits seven days.
    const int64_t seconds = facts.is_object() ? facts.value("durationInSeconds", int64_t(0)) : 0;
    if (seconds > 0) player.AddDivAduzPassTime(seconds);
    StoreDeliveredItem pass{"divAduzPass", "divAduzPass", {}, StoreDeliveryType::DivAduzPass};
    pass.reward.divAduzPass = seconds;
    // Returned with a delivered item and no error, so that HandleIap presents it like an ordinary
    // purchase.
    co_return StorePurchase{{pass}, {}};
}

// Takes the id by value: the coroutine outlives the call, and a reference could dangle after the
// first suspension.
Engine::Task<> StoreViewController::HandleIap(std::string productId) {
    FeedbackManager::PlayGeneralButton();
    view->SetInputBlockerVisible(true);
    const StorePurchase purchase = co_await Buy(*requestors->store, caches, this, productId);
    // The player's own refusal is no failure, so there is no sound, popup or feedback on the cell.
    if (purchase.WasDeclined()) {
        view->SetInputBlockerVisible(false);
    } else if (purchase.error) {
        AudioManager::SendAudioEvent(StoreSounds::IapFailed);
        HandleFailure(productId, purchase.FailureKey());
    } else {
        AudioManager::SendAudioEvent(StoreSounds::IapCompleted);
        ShowDeliveries(*this, *this, delivery, purchase.deliveredItems);
        // Fetches the content again before HandleSuccess refreshes the cells, so that they can
        // show the state after the purchase. Input stays blocked until then.
        co_await requestors->store->GetStoreContent(true);
        HandleSuccess(productId);
    }
}

// Purchases for the game's own currencies

void StoreViewController::HandleDirectPurchase(const std::string& productId) {
    if (!cooldown.LetsThrough()) return;
    AudioManager::SendAudioEvent(StoreSounds::CurrencyPurchase);
    const Product* product = configs.Purchasables().GetProductById(productId);
    // The product is no longer in the configuration, so update the cells instead of sending a
    // request.
    if (!product) return view->Refresh();
    // Checked before the blocker goes up, because this way out never reaches HandleSuccess or
    // HandleFailure.
    if (!caches.player->CanPurchase(*product)) {
        return HandleNotEnoughCurrency(*this, *this, {product->price, caches.player->Tier()});
    }
    view->SetInputBlockerVisible(true);
    // The callbacks copy the id, since the reference parameter may be gone by the time the answer
    // arrives.
    requestors->purchase->DirectPurchase(
        productId, WhileAlive([this, productId](const auto&...) { HandleSuccess(productId); }),
        WhileAlive([this, productId](const MetagameError& error) {
            // The request can still fail for lack of currency after the check above, and that gets
            // its own message.
            HandleFailure(productId, error.code == MetagameClientErrors::NotEnoughCurrency ? "notEnoughCurrency"
                                                                                           : "purchaseFailed");
        }));
}

// Buys nothing itself. It opens a popup for the quality that is encoded in the product id, and
// leaves the purchase to that.
void StoreViewController::HandleLootboxClick(const StoreOffering& offering) {
    if (IsPresentingViewController()) return;
    FeedbackManager::PlayGeneralButton();
    auto popup = factory.CreateLootboxPopupViewController();
    popup->SetupPurchase(LootboxQuality::FromString(LootboxUtils::QualityFromProductId(offering.id)));
    PresentViewController(std::move(popup));
}

// Free items

void StoreViewController::HandleFreeItemClaim() {
    AudioManager::SendAudioEvent(StoreSounds::FreeItem);
    view->SetInputBlockerVisible(true);
    // The literal id must match the id of the offering in the catalogue, or the view finds no cell
    // and shows no feedback. The free trial below works the same way.
    requestors->freeItem->Claim(
        WhileAlive([this](const auto&...) { HandleSuccess("freeItem"); }),
        WhileAlive([this](const auto&...) { HandleFailure("freeItem", "freeItemClaimError"); }));
}

void StoreViewController::HandleDivAduzFreeTrialClick() {
    FeedbackManager::PlayGeneralButton();
    if (!caches.player->CanActivateDivAduzFreeTrial()) return;
    view->SetInputBlockerVisible(true);
    requestors->divAduz->ActivateFreeTrial(
        WhileAlive([this](const auto&...) { HandleSuccess("divAduzFreeTrial"); }),
        WhileAlive([this](const auto&...) { HandleFailure("divAduzFreeTrial", "purchaseFailed"); }));
}

// Sells the membership only if the player can extend it now. Otherwise a popup appears, and the
// configuration decides which one.
void StoreViewController::HandleDivAduzOfferClick(const std::string& productId) {
    if (caches.player->CanExtendDivAduz()) {
        HandleIap(productId);
    } else if (configs.DivAduz().UseNewPopup()) {
        PresentViewController(factory.CreateDivAduzPopupViewController());
    } else {
        PresentViewController(factory.CreateDivAduzInvalidRenewalPopup());
    }
}

void StoreViewController::HandleDivAduzInfoClick() {
    if (IsPresentingViewController()) return;
    auto popup = factory.CreateDivAduzPopupViewController();
    if (configs.DivAduz().UseNewPopup()) {
        // The popup shows the price of the weekly membership, so that is the one to sell, whichever card opened the
        // popup.
        popup->OnJoinClicked = [this] {
            // Looked up at the tap, not when the popup opens. Without a weekly membership the tap
            // does nothing. The sale still passes the check for extension in
            // HandleDivAduzOfferClick.
            if (const auto weekly = caches.purchasableItems->WeeklyMembership()) HandleDivAduzOfferClick(weekly->id);
        };
    }
    PresentViewController(std::move(popup));
}

// Popups

void StoreViewController::HandleOfferInfoClick(const StoreOffering& offering) {
    if (offering.road == StoreRoad::DivAduz) return HandleDivAduzInfoClick();
    using Dravo::LocalizationManager;
    if (!offering.offer || IsPresentingViewController()) return;
    bool hasAircraft = false;
    std::string text = LocalizationManager::GetLocalizedString(
        "offer_info_popup_description",
        OfferUtils::BuildFullRewardsString(*offering.offer, collections.consumables, configs, hasAircraft));
    // BuildFullRewardsString receives the flag as an argument, so it may be read only after that
    // call.
    if (hasAircraft) text += "\n" + LocalizationManager::GetLocalizedString("offer_description_owns_aircraft");
    PresentViewController(factory.CreateNoticePopup({CapitalText("rewards"), text}));
}

// Gives feedback last, so that it appears on a cell that already shows its new content. An id
// without a cell is ignored.
void StoreViewController::HandleSuccess(const std::string& id) {
    view->SetInputBlockerVisible(false);
    view->Refresh();
    view->ShowPurchaseFeedback(id, true);
}

// Does the same steps as HandleSuccess with negative feedback, then tells the player the reason.
// The refresh matters here too, as an outdated cell may have led to the failure.
void StoreViewController::HandleFailure(const std::string& id, const char* messageKey) {
    view->SetInputBlockerVisible(false);
    view->Refresh();
    view->ShowPurchaseFeedback(id, false);
    TellPurchaseResult(*this, factory, messageKey);
}

}  // namespace Stratolance
