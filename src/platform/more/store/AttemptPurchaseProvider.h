#pragma once

#include "platform/more/store/PurchaseProvider.h"

namespace Harrowen::Platform::Store {

/// Where every purchase begins. A player who lacks some of the price may convert other currencies, or buy what is
/// missing for real money first.
class AttemptPurchaseProvider : public Engine::Object {
public:
    AttemptPurchaseProvider(StoreParts& store, PurchaseProvider& purchases) : store(store), purchases(purchases) {}

    StoreAnswer<Content> BuyProduct(PurchaseParams params);
    StoreAnswer<Content> BuyProduct(Product product, PurchaseParams params);

private:
    /// What it took to have enough.
    struct Remedy {
        std::string SupplementaryIapProductId;
        bool ConvertedCurrencies = false;
        std::optional<Utilities::Error> Error;
    };
    /// InsufficientCurrencies can be helped.
    std::optional<Utilities::Error> AttemptBuyProduct(const Product& product) const;
    Engine::Task<Remedy> FindRemedy(CurrencyAmounts price, PurchaseParams params);
    Engine::Task<std::optional<Utilities::Error>> AttemptCurrencyConversion(CurrencyAmounts price);
    Engine::Task<Remedy> AttemptIAP(CurrencyAmounts price, PurchaseParams params);
    void SendPurchaseInfo(const Product& product, const std::string& purchaseId) const;

    StoreParts& store;
    PurchaseProvider& purchases;
};

}  // namespace Harrowen::Platform::Store
