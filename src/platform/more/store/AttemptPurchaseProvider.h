#pragma once

#include "platform/more/store/PurchaseProvider.h"

namespace Harrowen::Platform::Store {

/// Starts every purchase. If the player can't pay the price, first offers to convert other currencies or to buy the
/// missing amount with real money.
class AttemptPurchaseProvider : public Engine::Object {
public:
    AttemptPurchaseProvider(StoreParts& store, PurchaseProvider& purchases) : store(store), purchases(purchases) {}

    StoreAnswer<Content> BuyProduct(PurchaseParams params);
    StoreAnswer<Content> BuyProduct(Product product, PurchaseParams params);

private:
    /// How the player got the missing currencies.
    struct Remedy {
        std::string SupplementaryIapProductId;
        bool ConvertedCurrencies = false;
        std::optional<Utilities::Error> Error;
    };
    /// Null if the player can buy the product. For InsufficientCurrencies, FindRemedy may help.
    std::optional<Utilities::Error> AttemptBuyProduct(const Product& product) const;
    Engine::Task<Remedy> FindRemedy(CurrencyAmounts price, PurchaseParams params);
    Engine::Task<std::optional<Utilities::Error>> AttemptCurrencyConversion(CurrencyAmounts price);
    Engine::Task<Remedy> AttemptIAP(CurrencyAmounts price, PurchaseParams params);
    void SendPurchaseInfo(const Product& product, const std::string& purchaseId) const;

    StoreParts& store;
    PurchaseProvider& purchases;
};

}  // namespace Harrowen::Platform::Store
