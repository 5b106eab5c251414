#include "metagame/store/StoreAdapters.h"

#include "data/economy/StoreItemMetadata.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {

// StoreWallet

void StoreWallet::Add(const Harrowen::Store::Currency& currency, int64_t sign) {
    if (currency.type == CurrencyType::Hard) player.AddHardCurrency(sign * currency.amount, "genericHardChange");
    if (currency.type == CurrencyType::Soft) player.AddSoftCurrency(sign * currency.amount, "genericSoftChange");
}

bool StoreWallet::Spend(const Currencies& currencies) {
    if (!HasEnoughCurrency(currencies)) return false;
    for (auto& currency : currencies) Add(currency, -1);
    return true;
}
void StoreWallet::Earn(const Currencies& currencies) {
    for (auto& currency : currencies) Add(currency, 1);
}

bool StoreWallet::HasEnoughCurrency(const Currencies& price) const {
    return std::ranges::none_of(price, [&](auto& currency) {
        return (currency.type == CurrencyType::Hard && currency.amount > player.HardCurrency()) ||
               (currency.type == CurrencyType::Soft && currency.amount > player.SoftCurrency());
    });
}

StoreWallet::Currencies StoreWallet::MissingCurrencies(const Currencies& price) const {
    Currencies missing;
    for (auto& currency : price) {
        const int64_t balance = currency.type == CurrencyType::Hard ? player.HardCurrency() : player.SoftCurrency();
        if (currency.amount > balance) missing.push_back({currency.type, currency.amount - balance});
    }
    return missing;
}

// StoreAttemptPurchaseHooks

void StoreAttemptPurchaseHooks::CallIapToAcquireCurrencyHook(const Missing& missing, Answer success, Answer failure) {
    if (CallIapToAcquireCurrency) {
        CallIapToAcquireCurrency(missing, std::move(success), std::move(failure));
    } else {
        failure("");
    }
}

// StoreAdapter

namespace {

void AddDirectPurchaseProduct(StoreItems& items, const Harrowen::Store::Models::Product& sold) {
    if (sold.content.items.empty()) return;
    const Harrowen::Store::Models::Item& item = sold.content.items[0];
    const auto facts = StoreItemMetadata::Read(item.metadata);
    if (!facts) return;
    Product product;
    product.id = sold.id;
    for (auto& currency : sold.price.currencies) {
        int64_t* price = currency.type == CurrencyType::Hard   ? &product.price.hard
                         : currency.type == CurrencyType::Soft ? &product.price.soft
                                                               : nullptr;
        if (price && *price == 0) *price = currency.amount;
    }
    product.reward.consumables.push_back({item.id, facts->amount});
    items.directPurchases[facts->productKey] = std::move(product);
}

}  // namespace

bool StoreAdapter::IsOfferType(std::string_view productType) {
    return productType == "bundle" || productType == "daily" || productType == "personal";
}

std::unique_ptr<StoreItems> StoreAdapter::StoreContentToPurchasableItems(
    const Harrowen::Store::Models::StoreContent& content) {
    auto items = std::make_unique<StoreItems>();
    items->storeSections = content.sections;
    for (auto& product : content.products) {
        if (!product->IsIap()) {
            AddDirectPurchaseProduct(*items, *product);
        } else {
            (IsOfferType(product->type) ? items->offers : items->iaps)[product->id] = product;
        }
    }
    return items;
}

}  // namespace Stratolance
