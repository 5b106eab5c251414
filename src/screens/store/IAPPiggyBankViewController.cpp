/*
 * Runs the popup in which the piggy bank is opened, and works out the rates for the one that
 * explains it. The opening popup redraws itself when the cached bank changes. BuyHandler sends a
 * bank without a sku to ClaimFreeBank and one with a known product to HandleIap. Both lock the
 * view through SetBuying until the outcome is known, then show the reward or a message, or just
 * unlock it after a declined purchase. ReportPurchase has to run while the cache still holds the
 * opened bank, whose level and points it reads.
 */
#include "screens/store/IAPPiggyBankViewController.h"

#include "analytics/AnalyticsEvent.h"
#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/IAPPiggyBankData.h"
#include "engine/ui/Pointer.h"
#include "libs/logging/Logger.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "screens/store/BuyForMoney.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {

/// Begins an event with the parameters that all events about the piggy bank have.
AnalyticsEvent PiggyBankEvent(const char* id, const MetagameCacheCollection& caches) {
    // The values are read from the caches when the event is created, so the moment of the call
    // matters. Without a bank, level and points are reported as 0, and a missing rank as an empty
    // name.
    const MetagamePlayerCache& player = *caches.player;
    const auto& bank = caches.iapPiggyBank->Bank();
    AnalyticsEvent event(id);
    event("IAPPiggyBankLevel", bank ? bank->level : 0)("DogTagsInWallet", bank ? bank->points : 0);
    event("PlayerRank", player.Rank() ? player.Rank()->FullName() : "")("PlayerXP", player.XP());
    event("PlayerTotalDiamonds", player.HardCurrency())("HasConverted", player.HasConverted());
    return event;
}

/// Reports that the player has received the bank's content. Call it before the server sends the next bank.
void ReportPurchase(const MetagameCacheCollection& caches, const Reward& received) {
    PiggyBankEvent("PurchasedIAPPiggyBank", caches)("DiamondsReceived", received.currency.hard).Send();
}

}  // namespace

// IAPPiggyBankViewController

IAPPiggyBankViewController::IAPPiggyBankViewController(const ScreenServices& services) : ScreenServices(services) {
    SoundsAtClick = true;
    FadeOutSeconds = UsualFadeOut;
}

void IAPPiggyBankViewController::Present() {
    subscriptions += caches.iapPiggyBank->AddCacheObserverCallback([this](const auto&) { RefreshView(); });
    // The reject button closes the popup just as the other two do. It is the one that remains for
    // an expired bank, when the view disables the cross and the backdrop.
    CloseOnClick({view->closeButton, view->backdrop, view->fullPiggyLastChanceRejectButton});
    subscriptions += view->OnInfoButton.Subscribe(
        [this] { PresentViewController(factory.CreateIAPPiggyBankFeatureInfoViewController()); });
    subscriptions += view->OnPurchase.Subscribe([this] { BuyHandler(); });
    PiggyBankEvent("DiamondCasePopupOpened", caches).Send();
}

void IAPPiggyBankViewController::Back() {
    // While the popup is still settling, a key press may have been meant for the page before it.
    // Taking it as a refusal would empty an expired bank.
    if (Engine::InterfaceInput::Current().IsSettling(view->Owner())) return;
    // Set before the base class closes the popup, so that Dismiss sees it even if it runs within
    // that call.
    closedByPlayer = true;
    ViewControllerImplementation::Back();
}

void IAPPiggyBankViewController::Dismiss() {
    // After a purchase, the server has replaced the bank already, so it must not be reset. Players who close the game
    // or follow a friend's invitation haven't decided yet.
    const int patience = configs.IAPPiggyBanks().TimeToExpireWhenFullInSeconds();
    // Both flags matter: closedByPlayer is set by Back alone, and triedToBuyPiggyBank stays set
    // after any attempt, even a declined one, so such a bank is kept.
    const bool isRefused = closedByPlayer && !triedToBuyPiggyBank;
    if (isRefused && caches.iapPiggyBank->IsBankExpired(patience)) requestors->iapPiggyBank->ResetBankDueToExpiration();
}

void IAPPiggyBankViewController::RefreshView() {
    const IAPPiggyBankData& banks = configs.IAPPiggyBanks();
    const auto& bank = caches.iapPiggyBank->Bank();
    const IAPPiggyBankConfig* level = bank ? banks.GetBankConfigByLevel(bank->level) : nullptr;
    // Without a bank or settings for its level there is nothing to draw, and the view keeps its
    // last content.
    if (!level) return;
    std::string price = Dravo::LocalizationManager::GetLocalizedString("free");
    if (!level->sku.empty()) {
        const auto product = requestors->store->ProductWithSku(level->sku);
        // The price comes from the store's product if there is one, otherwise from a lookup by
        // sku. If that finds nothing either, the caption is empty.
        price = product ? requestors->store->PriceOf(*product)
                        : requestors->store->Iap().GetItemPrice(level->sku).value_or("");
    }
    view->SetupView(*bank, *level, banks.TimeToExpireWhenFullInSeconds(), price);
}

void IAPPiggyBankViewController::BuyHandler() {
    FeedbackManager::PlayGeneralButton();
    const auto& bank = caches.iapPiggyBank->Bank();
    const IAPPiggyBankConfig* level = bank ? configs.IAPPiggyBanks().GetBankConfigByLevel(bank->level) : nullptr;
    // isBuying keeps a second press from starting another purchase while the first is still
    // running.
    if (!level || isBuying) return;
    triedToBuyPiggyBank = true;
    if (level->sku.empty()) return ClaimFreeBank();
    if (const auto product = requestors->store->ProductWithSku(level->sku)) {
        HandleIap(product->id);
    } else {
        Logger::LogError("Failed to fetch product by SKU " + level->sku);
    }
}

void IAPPiggyBankViewController::ClaimFreeBank() {
    SetBuying(true);
    const std::function<void(const Reward&)> show =
        WhileAlive([this](const Reward& reward) { HandleCompleted(reward); });
    // The reward is reported even if the popup is gone by the time the server answers, so this
    // callback captures caches rather than the controller. Only show and the error handler need
    // the popup, hence WhileAlive.
    requestors->iapPiggyBank->ClaimFreeBank(
        [&caches = caches, show](const Reward& reward) {
            ReportPurchase(caches, reward);
            show(reward);
        },
        WhileAlive([this](const MetagameError&) { TellResult("purchaseFailed"); }));
}

/// Buys the bank's content, reports it and then fetches the bank, even if the screen is gone by then. If the purchase
/// has failed, the player may have emptied the bank on another device.
static Engine::Task<StorePurchase> Buy(MetagameRequestorCollection& server, const MetagameCacheCollection& caches,
                                       Engine::Ref<ViewController> screen, std::string productId) {
    // The screen and the product id are taken by value, so they live on in the coroutine while it
    // waits. The server and the caches are references and must outlive it.
    const StorePurchase purchase = co_await BuyForMoney(*server.store, std::move(screen), productId,
                                                        IAPPiggyBankViewController::IAPPiggyBankPlacement);
    // No error but no items either means that the purchase arrives later, so there is nothing to
    // report yet.
    if (!purchase.error && !purchase.deliveredItems.empty()) {
        ReportPurchase(caches, MetagameStoreRequestor::SumStoreDeliveredItemsRewards(purchase.deliveredItems));
    }
    // Must follow the report, since the fetched bank replaces the one whose level and points are
    // reported. A declined purchase has changed nothing, so it needs no fetch.
    if (!purchase.WasDeclined()) server.iapPiggyBank->Get();
    co_return purchase;
}

Engine::Task<> IAPPiggyBankViewController::HandleIap(std::string productId) {
    SetBuying(true);
    const StorePurchase purchase = co_await Buy(*requestors, caches, this, productId);
    if (purchase.WasDeclined()) {
        // The player knows about having declined, so no message is shown.
        SetBuying(false);
    } else if (purchase.error) {
        TellResult(purchase.FailureKey());
    } else if (purchase.deliveredItems.empty()) {
        TellResult("purchaseArrivesLater");
    } else {
        HandleCompleted(MetagameStoreRequestor::SumStoreDeliveredItemsRewards(purchase.deliveredItems));
    }
}

void IAPPiggyBankViewController::SetBuying(bool value) {
    isBuying = value;
    view->SetInputBlockerVisible(value);
}

void IAPPiggyBankViewController::TellResult(const char* messageKey) {
    // Unlocks the view before the message appears, so the player can try again afterwards.
    SetBuying(false);
    TellPurchaseResult(*this, factory, messageKey);
}

void IAPPiggyBankViewController::HandleCompleted(const Reward& received) {
    SetBuying(false);
    auto summary = factory.CreateRewardsSummaryViewController(true);
    summary->SetRewards(received);
    // The summary waits until the screen is free to present it, as something else may be open when
    // the purchase completes.
    PresentWhenFree(std::move(summary));
}

// IAPPiggyBankFeatureInfoViewController

void IAPPiggyBankFeatureInfoViewController::Present() {
    const IAPPiggyBankData& banks = configs.IAPPiggyBanks();
    const auto& bank = caches.iapPiggyBank->Bank();
    const IAPPiggyBankConfig* level = banks.GetBankConfigByLevel(bank ? bank->level : 0);
    const int points = level ? level->pointsMaxAmount : 0;
    // The rate is in whole diamonds: a prize of 500 for 100 points gives 5. Points are 0 if the
    // level has no settings, so this check prevents both a division by zero and the use of a null
    // level.
    view->Setup(int(banks.XpToPointsRate()), points > 0 ? level->hardCurrencyPrizeMax / points : 0);
    CloseOnClick({view->closeButton, view->backdrop});
}

}  // namespace Stratolance
