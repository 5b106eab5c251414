#pragma once

#include "store/purchases/PurchaseHandler.h"

namespace Harrowen::Store {

/// Asks the player what to do if they don't have enough currency. Each function must call exactly one of its callbacks,
/// once.
class IAttemptPurchaseHooks {
public:
    virtual ~IAttemptPurchaseHooks() = default;

    /// Asks whether to convert currencies. Call success if the player accepts.
    virtual void ConversionConfirmationHook(const std::vector<ConversionPair>& conversions,
                                            std::function<void()> success, std::function<void()> failure) = 0;
    /// Offers real-money products that contain the missing currencies. Call success with the id of the product that the
    /// player chooses.
    virtual void CallIapToAcquireCurrencyHook(const IWallet::Currencies& missing,
                                              std::function<void(const std::string& productId)> success,
                                              std::function<void(const std::string& reason)> failure) = 0;
};

/// Buys products. If the player doesn't have enough currency, offers to convert or buy some first.
class AttemptPurchaseHandler final : public Engine::Object {
public:
    AttemptPurchaseHandler(StoreProvider& storeProvider, IMetagameRequestHandler& requestHandler, IIap& iap,
                           IWallet& wallet, IItemDeliver& deliverer, IAttemptPurchaseHooks& hooks)
        : storeProvider(storeProvider),
          wallet(wallet),
          hooks(hooks),
          purchaseHandler(storeProvider, requestHandler, iap, wallet, deliverer) {}

    /// Buys a product. The placement says where in the game the player started the purchase, for analytics.
    Engine::Task<PurchaseReply> BuyProduct(std::string productId, std::string placement);
    /// Raised for purchases that completed when no caller was waiting for them any more, for example in a later run of
    /// the game.
    Engine::Event<const PendingPurchaseResult&>& PendingPurchaseSucceeded() {
        return purchaseHandler.PendingPurchaseSucceeded;
    }

private:
    /// How the player obtained the missing currency.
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
