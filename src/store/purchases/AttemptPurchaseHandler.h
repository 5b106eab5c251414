#pragma once

#include "store/purchases/PurchaseHandler.h"

namespace Harrowen::Store {

/// Asks the player when his money isn't enough. Each call ends with exactly one call of its callbacks.
class IAttemptPurchaseHooks {
public:
    virtual ~IAttemptPurchaseHooks() = default;

    /// Success accepts the conversions.
    virtual void ConversionConfirmationHook(const std::vector<ConversionPair>& conversions,
                                            std::function<void()> success, std::function<void()> failure) = 0;
    /// Success names a product for real money that brings what is missing.
    virtual void CallIapToAcquireCurrencyHook(const IWallet::Currencies& missing,
                                              std::function<void(const std::string& productId)> success,
                                              std::function<void(const std::string& reason)> failure) = 0;
};

/// Buys products. When the player can't pay one, it offers him to convert money or to buy some.
class AttemptPurchaseHandler final : public Engine::Object {
public:
    AttemptPurchaseHandler(StoreProvider& storeProvider, IMetagameRequestHandler& requestHandler, IIap& iap,
                           IWallet& wallet, IItemDeliver& deliverer, IAttemptPurchaseHooks& hooks)
        : storeProvider(storeProvider),
          wallet(wallet),
          hooks(hooks),
          purchaseHandler(storeProvider, requestHandler, iap, wallet, deliverer) {}

    /// The placement is where in the game it began.
    Engine::Task<PurchaseReply> BuyProduct(std::string productId, std::string placement);
    /// Purchases that ended when nobody waited for them any more.
    Engine::Event<const PendingPurchaseResult&>& PendingPurchaseSucceeded() {
        return purchaseHandler.PendingPurchaseSucceeded;
    }

private:
    /// How the player got the money that he lacked.
    struct TopUp {
        bool convertedCurrencies = false;
        std::string suplimentaryIapProductId;
        std::optional<MetagameError> error;
    };
    Engine::Task<TopUp> AcquireCurrencies(IWallet::Currencies price);
    Engine::Task<TopUp> Convert(IWallet::Currencies missing);
    Engine::Task<TopUp> BuyMoney(IWallet::Currencies price);
    bool CanConvertTo(const IWallet::Currencies& missing) const;

    StoreProvider& storeProvider;
    IWallet& wallet;
    IAttemptPurchaseHooks& hooks;
    PurchaseHandler purchaseHandler;
};

}  // namespace Harrowen::Store
