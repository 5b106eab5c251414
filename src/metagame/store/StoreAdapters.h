#pragma once

#include "data/economy/StoreItems.h"
#include "store/purchases/AttemptPurchaseHandler.h"

namespace Stratolance {

class MetagamePlayerCache;

/// Lets the store read and change the player's currencies.
class StoreWallet final : public Harrowen::Store::IWallet {
public:
    using ConversionPair = Harrowen::Store::ConversionPair;

    explicit StoreWallet(MetagamePlayerCache& player) : player(player) {}

    bool Spend(const Currencies& currencies) override;
    void Earn(const Currencies& currencies) override;
    bool HasEnoughCurrency(const Currencies& price) const override;
    Currencies MissingCurrencies(const Currencies& price) const override;

    // This game doesn't convert currencies.

    bool ExistsConversionsTo(const std::vector<std::string>&) const override { return false; }
    std::vector<ConversionPair> GetConversionPairs(const Currencies&) const override { return {}; }
    Currencies GetConversionCosts(const Currencies&) const override { return {}; }
    Engine::Task<> ConvertCurrencies(const std::vector<ConversionPair>&) override { co_return; }

private:
    void Add(const Harrowen::Store::Currency& currency, int64_t sign);

    MetagamePlayerCache& player;
};

/// Does nothing. The items of a purchase are added when the server's answer lists them.
class StoreItemDeliver final : public Harrowen::Store::IItemDeliver {
public:
    void DeliverProductContent(const Harrowen::Store::Models::Content&) override {}
};

/// Decides what happens if the player can't pay. CallIapToAcquireCurrency can offer to sell them the missing currency;
/// if it isn't set, the purchase fails.
class StoreAttemptPurchaseHooks final : public Harrowen::Store::IAttemptPurchaseHooks {
public:
    using Missing = Harrowen::Store::IWallet::Currencies;
    using Answer = std::function<void(const std::string&)>;
    std::function<void(const Missing& missing, Answer success, Answer failure)> CallIapToAcquireCurrency;

    void ConversionConfirmationHook(const std::vector<Harrowen::Store::ConversionPair>&, std::function<void()>,
                                    std::function<void()> failure) override {
        failure();
    }
    void CallIapToAcquireCurrencyHook(const Missing& missing, Answer success, Answer failure) override;
};

namespace StoreAdapter {

/// Returns whether products of this type are shown as offers.
bool IsOfferType(std::string_view productType);
/// Converts the store's catalogue. Leaves `limits` empty.
std::unique_ptr<StoreItems> StoreContentToPurchasableItems(const Harrowen::Store::Models::StoreContent& content);

}  // namespace StoreAdapter

}  // namespace Stratolance
