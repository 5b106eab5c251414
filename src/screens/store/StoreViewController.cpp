#include "screens/store/StoreViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/game/DivAduzData.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/player/MetagameDivAduzRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagameFreeItemRequestor.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "protocol/economy/rewards.pb.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

namespace {

constexpr const char* StorePlacement = "store";

namespace StoreSounds {
constexpr uint32_t CurrencyPurchase = 1746453537, FreeItem = 2935885327, IapCompleted = 2733442664,
                   IapFailed = 1318830698;
}

}  // namespace

void StoreViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->SetInputBlockerVisible(true);
    if (requestors) Load();
}

Engine::Task<> StoreViewController::Load() {
    const Engine::Ref<ViewController> self(this);
    MetagameStoreRequestor& store = *requestors->store;
    if (co_await store.GetStoreContent(true)) co_return;  // the log tells why; the way back stays open
    while (self && !Dismissed() && !store.PricesLoaded()) co_await Engine::Delay(Engine::TimeSpan::FromSeconds(0.2));
    if (self && !Dismissed()) SetupStore();
}

void StoreViewController::SetupStore() {
    view->SetInputBlockerVisible(false);
    view->Setup(GetStoreSections(*this));
    subscriptions += view->OnPurchaseClick.Subscribe(
        [this](const StoreOffering& offering, const StoreCellContent& seen) { HandleClick(offering, seen); });
    subscriptions +=
        view->OnOfferInfoClicked.Subscribe([this](const StoreOffering& offering) { HandleOfferInfoClick(offering); });
    const auto refresh = [this](const auto&) { view->Refresh(); };
    subscriptions += caches.store->AddCacheObserverCallback(refresh);
    subscriptions += caches.consumables->AddCacheObserverCallback(refresh);
    subscriptions += caches.player->AddCacheObserverCallback(refresh);
    subscriptions += caches.purchasableItems->AddCacheObserverCallback(refresh);
    caches.purchasableItems->UpdateSeenOffers();
}

void StoreViewController::HandleTopBar(const std::string& button) {
    if (button == "hardCurrency") return SnapTo(StoreCellType::HardCurrency);
    if (button == "softCurrency") return SnapTo(StoreCellType::SoftCurrency);
    TopBarViewControllerImplementation::HandleTopBar(button);
}

void StoreViewController::HandleClick(const StoreOffering& offering, const StoreCellContent& seen) {
    // Something has changed in the very moment of the tap, perhaps the price: he shall see it first.
    const StoreCellContent now = offering.content();
    if (now.price != seen.price || !now.available) return view->Refresh();
    switch (offering.road) {
        case StoreRoad::Iap: HandleIap(offering.id); break;
        case StoreRoad::DirectPurchase: HandleDirectPurchase(offering.id); break;
        case StoreRoad::Lootbox: HandleLootboxClick(offering); break;
        case StoreRoad::FreeItem: HandleFreeItemClaim(); break;
        case StoreRoad::DivAduz: HandleDivAduzOfferClick(offering.id); break;
        case StoreRoad::DivAduzFreeTrial: HandleDivAduzFreeTrialClick(); break;
        case StoreRoad::FirstPurchase: SnapTo(StoreCellType::HardCurrency); break;
    }
}

// For money

Engine::Task<> StoreViewController::HandleIap(std::string productId) {
    const Engine::Ref<ViewController> self(this);
    FeedbackManager::PlayGeneralButton();
    view->SetInputBlockerVisible(true);
    MetagamePlayerCache& player = *caches.player;
    const auto product = caches.purchasableItems->GetIapProduct(productId);
    StorePurchase purchase = co_await requestors->store->BuyProduct(productId, StorePlacement);
    if (purchase.error && purchase.error->msg == "PRODUCT_ALREADY_OWNED" && product &&
        product->type == "subscription" && !product->content.items.empty()) {
        // The store has it from before, and the game has missed it.
        const Engine::Json facts = Engine::Json::parse(product->content.items[0].metadata, nullptr, false);
        const int64_t seconds = facts.is_object() ? facts.value("durationInSeconds", int64_t(0)) : 0;
        if (seconds > 0) player.AddDivAduzPassTime(seconds);
        StoreDeliveredItem pass{"divAduzPass", "divAduzPass", {}, StoreDeliveryType::DivAduzPass};
        pass.reward.divAduzPass = seconds;
        purchase = {{pass}, {}};
    }
    if (!self || Dismissed()) co_return;  // the rewards are his all the same
    if (purchase.error) {
        AudioManager::SendAudioEvent(StoreSounds::IapFailed);
        HandleFailure(productId, "purchaseFailed");
    } else {
        HandleIapCompleted(productId, purchase);
        co_await requestors->store->GetStoreContent(true);
        if (!self || Dismissed()) co_return;
        HandleSuccess(productId);
    }
}

void StoreViewController::HandleIapCompleted(const std::string& productId, const StorePurchase& purchase) {
    AudioManager::SendAudioEvent(StoreSounds::IapCompleted);
    HandleFirstCurrencyPackPurchase(productId);
    view->StartRoutine(delivery.ShowItemsDelivered(purchase.deliveredItems));
}

void StoreViewController::HandleFirstCurrencyPackPurchase(const std::string& productId) {
    const auto& bonus = configs.Purchasables().MultiplyFirstCurrencyPackPurchase();
    if (!bonus.enabled || !caches.purchasableItems->IsProductACurrencyPack(productId)) return;
    const bool both = !bonus.checkFirstPurchasePerTypeOfCurrency;
    if (both || caches.purchasableItems->IsProductASoftPack(productId)) caches.player->UpdateFirstSoftPack(false);
    if (both || caches.purchasableItems->IsProductAHardPack(productId)) caches.player->UpdateFirstHardPack(false);
}

// For the game's own currencies

void StoreViewController::HandleDirectPurchase(const std::string& productId) {
    AudioManager::SendAudioEvent(StoreSounds::CurrencyPurchase);
    const Product* product = configs.Purchasables().GetProductById(productId);
    if (!product) return view->Refresh();
    if (!caches.player->CanPurchase(*product)) {
        return HandleNotEnoughCurrency(*this, *this, PurchaseInfo(product->price, caches.player->Tier()));
    }
    view->SetInputBlockerVisible(true);
    requestors->purchase->DirectPurchase(
        productId, WhileAlive([this, productId](const auto&...) { HandleSuccess(productId); }),
        WhileAlive([this, productId](const MetagameError& error) {
            HandleFailure(productId, error.code == "QV-CURR-000" ? "notEnoughCurrency" : "purchaseFailed");
        }));
}

void StoreViewController::HandleLootboxClick(const StoreOffering& offering) {
    const Product* product = configs.Purchasables().GetProductById(offering.id);
    if (!product) return view->Refresh();
    const PurchaseInfo price(product->price, caches.player->Tier());
    if (!caches.player->CanPurchase(*product)) return HandleNotEnoughCurrency(*this, *this, price);
    const StoreCellContent seen = offering.content();
    FeedbackManager::PlayGeneralButton();
    PresentViewController(factory.CreateConfirmPurchasePopup(seen.title, price.Type(), price.Value(1),
                                                             [this, &offering, seen] { BuyLootbox(offering, seen); },
                                                             [] {}));
}

void StoreViewController::BuyLootbox(const StoreOffering& offering, const StoreCellContent& seen) {
    // The player may have reached another tier behind the question.
    if (offering.content().price != seen.price) return view->Refresh();
    AudioManager::SendAudioEvent(StoreSounds::CurrencyPurchase);
    view->SetInputBlockerVisible(true);
    const std::string id = offering.id;
    const Lootbox* box = collections.lootboxes.GetById(LootboxQualityOf(id), true);
    requestors->purchase->PurchaseLootbox(
        box->QualityId(), WhileAlive([this, id](const protos::Rewards& rewards) {
            HandleSuccess(id);
            ShowRewards(GetRewardContents(*this, Reward::BuildReward(rewards)));
        }),
        WhileAlive([this, id](const MetagameError& error) {
            HandleFailure(id, error.code == "QV-CURR-000" ? "notEnoughCurrency" : "purchaseFailed");
        }));
}

// For nothing

void StoreViewController::HandleFreeItemClaim() {
    AudioManager::SendAudioEvent(StoreSounds::FreeItem);
    view->SetInputBlockerVisible(true);
    requestors->freeItem->Claim(WhileAlive([this](const auto&...) { HandleSuccess("freeItem"); }),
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

void StoreViewController::HandleDivAduzOfferClick(const std::string& productId) {
    if (caches.player->CanExtendDivAduz()) {
        HandleIap(productId);
        return;
    }
    PresentViewController(factory.CreatePurchaseResultPopup(
        Dravo::LocalizationManager::GetLocalizedString("divAduzAlreadyMember")));
}

// Popups

void StoreViewController::HandleOfferInfoClick(const StoreOffering& offering) {
    const StoreCellContent offer = offering.content();
    ShowRewards(offer.detail);
}

void StoreViewController::HandleSuccess(const std::string& id) {
    view->SetInputBlockerVisible(false);
    view->Refresh();
    view->ShowPurchaseFeedback(id, true);
}

void StoreViewController::HandleFailure(const std::string& id, const char* messageKey) {
    view->SetInputBlockerVisible(false);
    view->Refresh();
    view->ShowPurchaseFeedback(id, false);
    PresentViewController(
        factory.CreatePurchaseResultPopup(Dravo::LocalizationManager::GetLocalizedString(messageKey)));
}

void StoreViewController::ShowRewards(const std::string& contents) {
    if (contents.empty() || IsPresentingViewController()) return;
    const auto upper = [](const char* key) {
        return Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(
            key, Dravo::LocalizationPreprocess::AllUpperCase);
    };
    auto popup = factory.CreateGenericPopupViewController();
    popup->SetupSingleButton({upper("rewards"), contents}, {GenericPopupButtonColor::Yellow, upper("ok"), {}}, [] {});
    PresentViewController(std::move(popup));
}

}  // namespace Stratolance
