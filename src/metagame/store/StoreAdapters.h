#pragma once

#include "data/economy/StoreItems.h"
#include "store/purchases/AttemptPurchaseHandler.h"

namespace Stratolance {

class MetagamePlayerCache;

/// The player's money as the store asks for it.
class StoreWallet final : public Harrowen::Store::IWallet {
public:
    using ConversionPair = Harrowen::Store::ConversionPair;

    explicit StoreWallet(MetagamePlayerCache& player) : player(player) {}

    bool Spend(const Currencies& currencies) override;
    void Earn(const Currencies& currencies) override;
    bool HasEnoughCurrency(const Currencies& price) const override;
    Currencies MissingCurrencies(const Currencies& price) const override;

    // This game has no conversions

    bool ExistsConversionsTo(const std::vector<std::string>&) const override { return false; }
    std::vector<ConversionPair> GetConversionPairs(const Currencies&) const override { return {}; }
    Currencies GetConversionCosts(const Currencies&) const override { return {}; }
    Engine::Task<> ConvertCurrencies(const std::vector<ConversionPair>&) override { co_return; }

private:
    void Add(const Harrowen::Store::Currency& currency, int64_t sign);

    MetagamePlayerCache& player;
};

/// Nothing is given before the server has said what the purchase brings.
class StoreItemDeliver final : public Harrowen::Store::IItemDeliver {
public:
    void DeliverProductContent(const Harrowen::Store::Models::Content&) override {}
};

/// Who can't pay, can't buy, unless somebody offers him money for money.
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

/// Whether products of that type are shown as offers.
bool IsOfferType(std::string_view productType);
/// Without limits.
std::unique_ptr<StoreItems> StoreContentToPurchasableItems(const Harrowen::Store::Models::StoreContent& content);

}  // namespace StoreAdapter

}  // namespace Stratolance
