/*
 * Loads the store's catalogue, runs purchases and gives the player what was bought.
 * `GetStoreContent` fills the purchasable items cache, with running fetches shared between
 * callers. `BuyProduct` hands the payment to `purchaseHandler`, and its successes end in
 * `HandleSuccessPurchase`, as do pending purchases that complete later. That function turns the
 * server's answer into delivered items, applies their rewards to the caches and reports the sale
 * to analytics. Prices in dollars are derived from the SKU, only for these reports.
 */
#include "metagame/store/MetagameStoreRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/MMPAttributionManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/StoreItemMetadata.h"
#include "data/game/InfoUtils.h"
#include "engine/base/EnumNames.h"
#include "engine/device/Device.h"
#include "libs/logging/Logger.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "protocol/economy/store_delivery_response.pb.h"

namespace Stratolance {

using Harrowen::Store::TransactionError;

namespace {

std::shared_ptr<Harrowen::Store::IapPayload> PayloadOfThisClient() {
    return std::make_shared<Harrowen::Store::IapPayload>(
        Harrowen::Store::IapPayload{{"clientVersion", InfoUtils::GetClientVersion()},
                                    {"stack", InfoUtils::GetStackName()},
                                    {"platform", InfoUtils::GetPlatform()}});
}

/// Reports the purchase to the social network's library, if the device has it.
void TellSocialNetwork(const std::string& sku, float usdPrice) {
    constexpr const char* FacebookClass = "FacebookSdk";
    Engine::Device& device = Engine::Device::Current();
    if (!device.Get<bool>(FacebookClass, "isInitialized")) return;
    device.Call(FacebookClass, "logPurchase",
                {usdPrice, "USD", Engine::Json::object({{"stratolance_purchase_sku", sku}})});
}

/// Adds the premium calendars that were sold, unless the server lists one: not every server does.
void AddSoldCalendars(const Harrowen::Store::Models::Content& sold, std::vector<StoreDeliveredItem>& delivered) {
    // One listed calendar is enough to trust the server's list. Adding the sold ones as well would
    // deliver a calendar twice.
    const auto isCalendar = [](auto& item) { return item.IsOfType(StoreDeliveryType::PremiumCalendar); };
    if (std::ranges::any_of(delivered, isCalendar)) return;
    for (auto& item : sold.items) {
        const auto facts = StoreItemMetadata::Read(item.metadata);
        if (!facts || facts->rewardKey != "premiumCalendar") continue;
        // The reward stays empty, so the entry shows up among the delivered items without changing
        // a balance.
        delivered.push_back({"premiumCalendar", item.id, {}, StoreDeliveryType::PremiumCalendar});
    }
}

void LogStoreError(const MetagameError& error) {
    Logger::LogError("Code: " + error.code + " :: Message: " + error.msg);
}

}  // namespace

bool StorePurchase::WasDeclined() const {
    // Error codes are the names of the enum's values as text, so they are compared by name. A
    // purchase without an error wasn't declined.
    return error && error->code == Engine::EnumName(TransactionError::Cancel);
}

const char* StorePurchase::FailureKey() const {
    // Without an answer it is unknown whether the payment went through, so the player gets a
    // different message than for a plain failure.
    const bool mayBePaid = error && error->code == Engine::EnumName(TransactionError::NoAnswer);
    return mayBePaid ? "purchaseUnanswered" : "purchaseFailed";
}

// `purchaseHandler` receives the provider, the wallet, the deliverer and the hooks, so the class
// must declare it after them. The order of declaration decides, not the order of this list.
MetagameStoreRequestor::MetagameStoreRequestor(const MetagameServices& services, Harrowen::Store::IIap& iap)
    : MetagameServices(services),
      iap(iap),
      wallet(*caches.player),
      storeProvider(requestHandler, iap, PayloadOfThisClient()),
      purchaseHandler(storeProvider, requestHandler, iap, wallet, deliverer, hooks) {
    subscriptions += storeProvider.PricesAvailable.Subscribe([this] { pricesLoaded = true; });
    subscriptions += purchaseHandler.PendingPurchaseSucceeded().Subscribe(
        [this](const Harrowen::Store::PendingPurchaseResult& result) {
            // The store also reports subscriptions that the login has already delivered. The tolerance allows for
            // different clocks.
            constexpr int Tolerance = 1;
            // If the cached pass lasts until day 10, an expiration up to day 11 counts as already
            // delivered. An expiration on day 17 is a renewal and is handled.
            const Engine::DateTime known = caches.player->DivAduzPassUntil();
            if (result.isSubscription && result.expiration <= known.AddDays(Tolerance)) return;
            // The caches are updated before the event is raised, so its listeners already see the
            // new balances.
            PendingPurchaseSucceeded(HandleSuccessPurchase(result, result.sku, result.isSubscription));
        });
}

std::string MetagameStoreRequestor::PriceOf(const Harrowen::Store::Models::Product& product) const {
    return iap.GetItemPrice(product.price.sku).value_or("");
}

Engine::Task<std::optional<MetagameError>> MetagameStoreRequestor::GetStoreContent(bool forceUpdate) {
    MetagamePurchasableItemsCache& cache = *caches.purchasableItems;
    // Without this, a catalogue that is still valid would end the function at the next check.
    if (forceUpdate) cache.Invalidate();
    if (!cache.IsInvalidated()) co_return std::nullopt;
    // An ordinary call joins a fetch that is still running. A forced call starts a new one,
    // because the running one may have begun before the change that the caller wants to see.
    if (forceUpdate || !fetching || fetching.Done()) fetching = FetchStoreContent();
    co_return co_await fetching;
}

Engine::Task<std::optional<MetagameError>> MetagameStoreRequestor::FetchStoreContent() {
    const auto content = co_await storeProvider.GetStoreContent();
    if (content.error) {
        LogStoreError(*content.error);
        // The cache isn't touched, so the old items stay available and it remains invalidated. The
        // next call tries again.
        co_return content.error;
    }
    auto items = StoreAdapter::StoreContentToPurchasableItems(**content);
    // Direct purchases and limits come from the remote configuration and not from the store's
    // answer. They must be set before `UpdateCache`, which keeps the catalogue as const and
    // notifies its observers.
    items->directPurchases = configs.Purchasables().DirectPurchases();
    items->limits = configs.Purchasables().Limits();
    caches.purchasableItems->UpdateCache(std::move(items));
    for (auto& product : (*content)->products) {
        if (product->IsIap() && product->type == "bundle") AnalyticsManager::ReportOffer(*product);
    }
    co_return std::nullopt;
}

// Has three outcomes: delivered items, an error, or neither. The last one means that the purchase
// is paid and its items come later, so callers mustn't treat an empty list as a failure. The
// parameters are taken by value because the coroutine still needs them after it has been
// suspended.
Engine::Task<StorePurchase> MetagameStoreRequestor::BuyProduct(std::string productId, std::string placement) {
    const auto product = storeProvider.GetProduct(productId);
    if (product) AnalyticsManager::BuyProductAttempt(*product, placement);
    Harrowen::Store::PurchaseReply reply = co_await purchaseHandler.BuyProduct(productId, {});
    if (reply.error) {
        LogStoreError(*reply.error);
        if (product) AnalyticsManager::BuyProductFailed(*product, placement, reply.error->code, reply.error->msg);
        // The purchase is paid, but not claimed or not yet known to the server. Don't show an error, or the player may
        // pay twice. The items arrive later, at the latest with the next login.
        const bool isPaid = reply.value || reply.error->code == Engine::EnumName(TransactionError::Pending);
        if (isPaid) co_return StorePurchase{};
        // The catalogue may have changed since the player saw it, or the server may know a payment that the phone's
        // store hasn't reported.
        StorePurchase failure{{}, reply.error};
        // If the player cancelled, there is no reason to doubt the catalogue, and it isn't fetched
        // again.
        if (!failure.WasDeclined()) GetStoreContent(true);
        co_return failure;
    }
    const std::string& sku = product->price.sku;
    AnalyticsManager::BuyProductSucceeded(*product, placement, GetUsdPriceBySKU(sku));
    const bool subscription = product->type == "subscription";
    // `HandleSuccessPurchase` reads the length of a subscription from the content and not from the
    // claim payload, so the catalogue's content is put into the reply.
    if (subscription) reply.value->content = product->content;
    co_return StorePurchase{HandleSuccessPurchase(*reply, sku, subscription), {}};
}

// Fetches the catalogue at most once. A SKU that is still unknown afterwards can't be bought.
// Subscriptions are accepted without asking the server, and for other products the server's
// refusal decides.
Engine::Task<bool> MetagameStoreRequestor::CanBuy(std::string sku) {
    // The product may have come on sale after the latest catalogue.
    if (!ProductWithSku(sku)) co_await GetStoreContent(true);
    const auto product = ProductWithSku(sku);
    if (!product) co_return false;
    if (product->isSubscription) co_return true;
    const auto refusal = co_await storeProvider.AnnouncePurchase(product);
    co_return !refusal;
}

// Order matters here: the list of items must be complete before the scores, the lootbox report and
// the reward are derived from it. The same list is returned for display.
std::vector<StoreDeliveredItem> MetagameStoreRequestor::HandleSuccessPurchase(const Harrowen::Store::Purchase& purchase,
                                                                              const std::string& sku,
                                                                              bool subscription) {
    std::vector<StoreDeliveredItem> items;
    if (subscription) {
        const auto& sold = purchase.content.items;
        // The check for an empty list must come before `sold[0]`. If there is no content or its
        // metadata can't be read, no pass is added and the error below is logged.
        if (const auto facts = sold.empty() ? std::nullopt : StoreItemMetadata::Read(sold[0].metadata)) {
            StoreDeliveredItem pass{"divAduzPass", "divAduzPass", {}, StoreDeliveryType::DivAduzPass};
            // A pass of seven days has 604800 seconds here, which the reward applier adds to the
            // player's pass time.
            pass.reward.divAduzPass = facts->durationInSeconds;
            items.push_back(std::move(pass));
        }
    } else if (const auto delivery = Protocol::Decode<protos::StoreDeliveryResponse>(purchase.claimPayload)) {
        // If the payload can't be decoded, this loop is never reached and the list stays empty.
        for (auto& result : delivery->deliver_results()) {
            items.push_back(StoreDeliveredItem::BuildStoreDeliveredItem(result));
        }
    }
    AddSoldCalendars(purchase.content, items);
    // The server has still delivered the items, and the next login fetches them.
    if (items.empty()) Logger::LogError("The contents of a paid purchase can't be read: " + sku);
    for (const StoreDeliveredItem& item : items) {
        caches.armsRace->AddInnerScoreInCache("buy_diamonds", item.reward.currency.hard);
    }
    AnalyticsManager::OpenLootboxFromOffer(GetLootboxes(items));
    // The rewards are merged first, so that the whole purchase is applied and reported to
    // analytics in one step instead of one step per item.
    rewardApplier.ApplyReward(SumStoreDeliveredItemsRewards(items), "iap");
    caches.player->SetAsPayingUser();
    HandleFirstCurrencyPackPurchase(sku);
    caches.inbox->ForceDirty();
    const float price = GetUsdPriceBySKU(sku);
    MMPAttributionManager::OnPurchaseSuccessful(price);
    TellSocialNetwork(sku, price);
    return items;
}

void MetagameStoreRequestor::HandleFirstCurrencyPackPurchase(const std::string& sku) {
    using Items = MetagamePurchasableItemsCache;
    const auto& bonus = configs.Purchasables().MultiplyFirstCurrencyPackPurchase();
    if (!bonus.enabled || !Items::IsProductACurrencyPack(sku)) return;
    // With the check per currency, a soft pack only uses up the soft bonus. Without it, the first
    // pack of either kind uses up both.
    const bool both = !bonus.checkFirstPurchasePerTypeOfCurrency;
    if (both || Items::IsProductASoftPack(sku)) caches.player->UpdateFirstSoftPack(false);
    if (both || Items::IsProductAHardPack(sku)) caches.player->UpdateFirstHardPack(false);
}

std::vector<std::pair<std::string, Reward>> MetagameStoreRequestor::GetLootboxes(
    const std::vector<StoreDeliveredItem>& items) {
    std::vector<std::pair<std::string, Reward>> lootboxes;
    for (auto& item : items) {
        if (item.type == StoreDeliveryType::Lootbox) lootboxes.emplace_back(item.itemId, item.reward);
    }
    return lootboxes;
}

Reward MetagameStoreRequestor::SumStoreDeliveredItemsRewards(const std::vector<StoreDeliveredItem>& items) {
    Reward sum;
    for (auto& item : items) sum.MergeReward(item.reward);
    return sum;
}

// Returns 0 if the SKU reveals no price. The value is an estimate for analytics and attribution,
// while the price shown to the player comes from `PriceOf`.
float MetagameStoreRequestor::GetUsdPriceBySKU(std::string_view sku) {
    if (MetagamePurchasableItemsCache::IsProductACurrencyPack(sku)) {
        static constexpr float prices[] = {2, 5, 10, 20, 50, 100};
        // The last character is the number of the pack, counted from 1: a SKU that ends in "3"
        // gives index 2 and a price of 10. Other endings fall outside the table and give 0. The
        // SKU can't be empty here, because it contains the name of a pack.
        const int pack = sku.back() - '1';
        return pack >= 0 && pack < 6 ? prices[pack] : 0;
    }
    if (sku.find("offer") == sku.npos) return 0;
    float price = 0;
    // Reads the digits at the end as whole dollars: "offer20" gives 2, then 2 * 10 + 0 = 20. An
    // offer without digits at the end leaves nothing to read, and the price stays 0.
    for (char digit : sku.substr(sku.find_last_not_of("0123456789") + 1)) price = price * 10 + float(digit - '0');
    return price;
}

}  // namespace Stratolance
