#include "standins/billing/LocalBilling.h"

#include <cstdlib>

#include "core/utilities/FormatUtils.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"
#include "platform/services/purchases/PurchasesData.h"
#include "store/fakes/IAPPopup.h"

namespace Stratolance {
namespace {

constexpr const char* ReceiptsKey = "localbilling.receipts";

int64_t NowInMilliseconds() {
    return Dravo::AppDateTime::UtcNow().ToUnixMilliseconds();
}

/// Returns the product's name in the player's language, with its amount or duration.
std::string NameOf(const LocalBillingData::Product& product) {
    using Dravo::LocalizationManager;
    const std::string kind = product.kind.empty() ? "" : LocalizationManager::GetLocalizedString(product.kind);
    const std::string name = LocalizationManager::GetLocalizedString(product.name, kind);
    if (const int days = std::max(product.days, product.passDays); days > 0) {
        return name + " (" + LocalizationManager::GetLocalizedString("divAduzStoreItemTitlePluralPass", days) + ")";
    }
    if (product.amount <= 0) return name;
    const std::string amount = FormatUtils::FormatInteger(product.amount);
    // Many languages change the name of a currency after a number.
    const std::string pack = product.name + "Pack";
    return LocalizationManager::ContainsKey(pack) ? LocalizationManager::GetLocalizedString(pack, amount)
                                                  : amount + " " + name;
}

constexpr int64_t Day = 24 * 3600 * 1000;

int64_t EndOfPeriod(const LocalBillingData::Product& subscription, int64_t start) {
    return start + subscription.days * Day;
}

}  // namespace

LocalBilling::LocalBilling(Harrowen::Store::Fakes::ReceiptVerifier given, Question question)
    : LocalBilling(std::move(given), std::move(question), false) {}

LocalBilling::LocalBilling(Harrowen::Store::Fakes::ReceiptVerifier given, Question question, bool waitsForServer)
    : server(std::move(given)), ask(question ? std::move(question) : Harrowen::Store::Fakes::IAPPopup::Ask) {
    const LocalBillingData& data = LocalBillingData::Data();
    if (server.url.empty()) server = {data.serverUrl, data.serverKey};
    if (server.url.empty() && !waitsForServer) return;
    const std::string kept = Engine::World::Current().GetPreferences().GetString(ReceiptsKey);
    if (!kept.empty()) Engine::ReadJson(kept, receipts);
    Engine::Device::Current().SetClass(
        Harrowen::Platform::PurchasesData::Data().billingClass,
        [self = Engine::Ref(this)](std::string_view method, const std::vector<Engine::Json>& arguments,
                                   const Engine::DeviceListener&) {
            return self ? self->OnCall(method, arguments) : Engine::Json();
        });
    Engine::Device::Current().SetClass(
        "SubscriptionSettings", [self = Engine::Ref(this)](std::string_view method, const std::vector<Engine::Json>&,
                                                           const Engine::DeviceListener&) {
            if (self && method == "open") self->ShowSubscription();
            return Engine::Json(self && self->FindRenewing());
        });
}

void LocalBilling::SellFor(Harrowen::Store::Fakes::ReceiptVerifier value) {
    if (!server.url.empty()) return;
    server = std::move(value);
    DeliverUnfinished();
}

Engine::Json LocalBilling::OnCall(std::string_view method, const std::vector<Engine::Json>& arguments) {
    auto text = [&](size_t index) { return arguments.at(index).get<std::string>(); };
    if (method == "initWithGoogle") {
        const bool isFirst = !std::exchange(gameListens, true);
        ReadPayload(arguments.at(3));
        Start(arguments.at(0));
        Renew();
        DeliverUnfinished();
        if (isFirst) KeepRenewing();
    } else if (method == "requestProducts") {
        Start(requested);
    } else if (method == "requestNewProducts") {
        Start(arguments.at(0));
    } else if (method == "setCustomPayload") {
        ReadPayload(arguments.at(0));
    } else if (method == "buyProduct" || method == "buySubscription") {
        Buy(text(0));
    } else if (method == "finishTransaction") {
        Finish(text(0));
    } else if (method == "restorePurchases") {
        Restore();
    } else if (method == "getProductsList") {
        return GetProductsList();
    }
    return {};
}

void LocalBilling::ReadPayload(const Engine::Json& entries) {
    payload.clear();
    for (auto& [key, value] : entries.items()) payload[key] = value.get<std::string>();
}

void LocalBilling::SendToGame(const char* method, const std::string& text) {
    Engine::Device::Current().SendMessage("DravoBillingManagerBinding", method, text);
}

// Products

void LocalBilling::Start(const Engine::Json& skus) {
    sold.clear();
    std::vector<std::string> unknown;
    for (auto& sku : skus) {
        const bool known = LocalBillingData::Data().products.contains(sku.get_ref<const std::string&>());
        (known ? sold : unknown).push_back(sku.get<std::string>());
    }
    requested = skus;
    SendToGame("onProductsUpdateFinished", Engine::Join(unknown, "|"));
}

std::string LocalBilling::GetProductsList() const {
    const LocalBillingData& data = LocalBillingData::Data();
    std::vector<std::string> records;
    for (auto& sku : sold) {
        const LocalBillingData::Product& product = data.products.at(sku);
        records.push_back(NameOf(product) + ";" + sku + ";" + LocalBillingData::Data().PriceText(product) + ";" +
                          data.currency + ";" + Engine::Format("{0:0.00}", product.price));
    }
    return Engine::Join(records, "|");
}

// Purchases

LocalBilling::Receipt* LocalBilling::Find(const std::string& id) {
    auto found = std::ranges::find(receipts, id, &Receipt::id);
    return found == receipts.end() ? nullptr : &*found;
}
bool LocalBilling::IsOwn(const Receipt& receipt) const {
    const std::string *buyer = receipt.payload.Find("playerId"), *player = payload.Find("playerId");
    return !buyer || !player || *buyer == *player;
}
bool LocalBilling::IsRunning(const Receipt& receipt) const {
    return receipt.expiration > NowInMilliseconds() && IsOwn(receipt);
}
bool LocalBilling::IsOwned(const std::string& sku) const {
    return std::ranges::any_of(receipts, [&](auto& receipt) { return receipt.sku == sku && IsRunning(receipt); });
}
void LocalBilling::Save() const {
    Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    preferences.SetString(ReceiptsKey, Engine::ToJsonText(receipts));
    preferences.Save();
}

Engine::Task<> LocalBilling::Buy(std::string sku) {
    if (server.url.empty()) {
        SendToGame("onPurchaseError", "FAILED;This server sells nothing");
        co_return;
    }
    const LocalBillingData::Product* product = LocalBillingData::Data().products.Find(sku);
    if (!product) {
        SendToGame("onPurchaseError", "PRODUCT_NOT_LOADED;" + sku + " is not sold here");
        co_return;
    }
    const bool isOnItsWay = std::ranges::any_of(receipts, [&](auto& receipt) {
        return receipt.sku == sku && !receipt.finished && !receipt.refused && IsOwn(receipt);
    });
    if (isOnItsWay) {
        // The player has paid, and the server will deliver it. They mustn't pay again.
        SendToGame("onPurchaseError", "PURCHASE_PENDING;The purchase will be delivered later");
        co_return;
    }
    if (IsOwned(sku)) {
        SendToGame("onPurchaseError", "PRODUCT_ALREADY_OWNED;PRODUCT_ALREADY_OWNED");
        co_return;
    }
    Receipt receipt{.id = Engine::NewUuid(), .sku = sku, .payload = payload};
    const bool paid = co_await Harrowen::Store::Fakes::IAPPopup::Confirm(
        NameOf(*product), LocalBillingData::Data().PriceText(*product), ask);
    if (!paid) {
        SendToGame("onPurchaseError", "USER_CANCELED;");
        co_return;
    }
    if (product->days > 0) receipt.expiration = EndOfPeriod(*product, NowInMilliseconds());
    receipts.push_back(receipt);
    Save();
    co_await Deliver(receipt.id, true);
}

/// Renews on the last day of each period, so that somebody who plays every day has no gap.
std::vector<std::string> LocalBilling::Renew() {
    const int64_t now = NowInMilliseconds();
    std::vector<std::string> renewed;
    std::erase_if(receipts, [&](auto& receipt) { return receipt.renewalEnded && receipt.expiration <= now; });
    for (Receipt& receipt : receipts) {
        const LocalBillingData::Product* product = LocalBillingData::Data().products.Find(receipt.sku);
        if (!product || product->days == 0 || !receipt.finished || receipt.renewalEnded) continue;
        if (receipt.expiration - Day > now) continue;
        if (IsReplaced(receipt)) {
            receipt.renewalEnded = true;
            continue;
        }
        receipt = {.id = Engine::NewUuid(),
                   .sku = receipt.sku,
                   .payload = receipt.payload,
                   .expiration = EndOfPeriod(*product, std::max(now, receipt.expiration))};
        renewed.push_back(receipt.id);
    }
    Save();
    return renewed;
}

Engine::Task<> LocalBilling::KeepRenewing() {
    constexpr int64_t Hour = 3600 * 1000;
    for (int64_t last = NowInMilliseconds();;) {
        // A single long delay would end too late, because it stands still while the computer sleeps.
        co_await Engine::Delay(Engine::TimeSpan::FromMinutes(1));
        if (std::abs(NowInMilliseconds() - last) < Hour) continue;
        last = NowInMilliseconds();
        const std::vector<std::string> renewed = Renew();
        if (server.url.empty()) continue;  // SellFor delivers them
        for (const std::string& id : renewed) Deliver(id, false);
    }
}

bool LocalBilling::IsReplaced(const Receipt& receipt) const {
    const auto buyer = [](const Receipt& one) {
        const std::string* id = one.payload.Find("playerId");
        return id ? *id : "";
    };
    return std::any_of(&receipt + 1, receipts.data() + receipts.size(), [&](const Receipt& later) {
        return later.sku == receipt.sku && !later.refused && buyer(later) == buyer(receipt);
    });
}

const LocalBilling::Receipt* LocalBilling::FindRenewing() const {
    const auto found = std::ranges::find_if(receipts, [this](auto& receipt) {
        return IsRunning(receipt) && !receipt.renewalEnded && LocalBillingData::Data().products.contains(receipt.sku);
    });
    return found == receipts.end() ? nullptr : &*found;
}

Engine::Task<> LocalBilling::ShowSubscription() {
    using Dravo::LocalizationManager;
    const Receipt* running = FindRenewing();
    if (!running) co_return;
    const std::string sku = running->sku;
    const LocalBillingData::Product& product = LocalBillingData::Data().products.at(sku);
    const std::string day = FormatUtils::FormatDate(Engine::DateTime::FromUnixMilliseconds(running->expiration));
    const bool ends =
        co_await ask(LocalizationManager::GetLocalizedString("subscriptionTitle"),
                     LocalizationManager::GetLocalizedString("subscriptionEndMessage", NameOf(product), day,
                                                             LocalBillingData::Data().PriceText(product)));
    if (!ends) co_return;
    // An earlier version may have left two receipts, and the one that was shown may have been renewed meanwhile.
    for (Receipt& receipt : receipts) {
        if (receipt.sku == sku && IsOwn(receipt)) receipt.renewalEnded = true;
    }
    Save();
}

void LocalBilling::DeliverUnfinished() {
    if (!gameListens || server.url.empty()) return;
    std::vector<std::string> rest;
    for (auto& receipt : receipts) {
        if (!receipt.finished) rest.push_back(receipt.id);
    }
    for (const std::string& id : rest) Deliver(id, false);
}

Engine::Task<> LocalBilling::Deliver(std::string id, bool buyerWaits) {
    for (int attempt = 1;; ++attempt) {
        Receipt* receipt = Find(id);
        if (!receipt) co_return;
        const auto response = co_await server.Verify(receipt->sku, id, receipt->expiration != 0, receipt->payload);
        receipt = Find(id);
        if (!receipt || response.Ok()) break;
        constexpr int TooManyRequests = 429;  // the server is busy; retry
        if (response.status >= 400 && response.status < 500 && response.status != TooManyRequests) {
            // The receipt may belong to a player on another server, who may return to it.
            if (!buyerWaits) {
                receipt->refused = true;
                co_return;
            }
            // Nothing was delivered, so the player didn't pay.
            std::erase_if(receipts, [&](auto& one) { return one.id == id; });
            Save();
            SendToGame("onPurchaseError", "RECEIPT_FAILED_TO_VALIDATE;" + response.body);
            co_return;
        }
        constexpr int Patience = 3;
        if (attempt == Patience && std::exchange(buyerWaits, false)) {
            SendToGame("onPurchaseError", "PURCHASE_PENDING;The purchase will be delivered later");
        }
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(std::min(attempt, 10)));
    }
    Receipt* receipt = Find(id);
    if (!receipt) co_return;
    receipt->isRegistered = true;
    Save();
    SendToGame("onPurchaseSuccess", receipt->sku + ";" + id + ";" + std::to_string(receipt->expiration));
}

/// The game has finished the purchase. After that, only receipts of subscriptions are needed.
void LocalBilling::Finish(const std::string& sku) {
    for (auto& receipt : receipts) {
        if (receipt.sku == sku && receipt.isRegistered) receipt.finished = true;
    }
    std::erase_if(receipts, [](auto& receipt) { return receipt.finished && receipt.expiration == 0; });
    Save();
}

void LocalBilling::Restore() const {
    Engine::Json owned = Engine::Json::array();
    for (auto& receipt : receipts) {
        if (!IsRunning(receipt)) continue;
        owned.push_back({{"Sku", receipt.sku}, {"OrderId", receipt.id}, {"ExpirationDate", receipt.expiration}});
    }
    SendToGame("onPurchasesRestoreFinished", Engine::JsonText({{"Success", true}, {"RestoredPurchases", owned}}));
}

}  // namespace Stratolance
