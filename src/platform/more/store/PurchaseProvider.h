#pragma once

#include "platform/more/store/ClaimProductOrderProvider.h"
#include "platform/more/store/PurchaseIapProvider.h"
#include "platform/more/store/StoreProvider.h"

namespace Harrowen::Platform::Store {

/// Executes purchases that the player can pay for. Purchases with the game's currencies are charged and delivered
/// immediately, and stay so even if the store service refuses them. Real-money purchases are delivered after the
/// payment.
class PurchaseProvider : public Engine::Object {
public:
    PurchaseProvider(StoreParts& store, StoreProvider& catalogue, ClaimProductOrderProvider& claims)
        : store(store), catalogue(catalogue), claims(claims) {}

    /// Buys a product in the catalogue. Fails if it is unknown or sold out.
    StoreAnswer<Content> Buy(PurchaseParams params);
    StoreAnswer<Content> Buy(Product product, PurchaseParams params);

private:
    StoreAnswer<Content> BuyWithMoney(Product product, PurchaseParams params);
    StoreAnswer<Content> BuyWithCurrency(Product product, PurchaseParams params);
    void DecreaseProductSupply(const Product& product);

    StoreParts& store;
    StoreProvider& catalogue;
    ClaimProductOrderProvider& claims;
    PurchaseIapProvider iap{store};
};

/// Returns why the product can't be bought. Null if it can.
std::optional<Utilities::Error> ValidateProduct(const StoreContent& catalogue, const std::string& productId);

}  // namespace Harrowen::Platform::Store
