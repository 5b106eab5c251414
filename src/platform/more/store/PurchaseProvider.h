#pragma once

#include "platform/more/store/ClaimProductOrderProvider.h"
#include "platform/more/store/PurchaseIapProvider.h"
#include "platform/more/store/StoreProvider.h"
#include "platform/more/store/UnansweredPurchases.h"

namespace Harrowen::Platform::Store {

/// Buys what the player can pay. For the game's currencies he has it at once, before the store service has agreed; what
/// it refuses is taken back. For real money he gets it as soon as he has paid.
class PurchaseProvider : public Engine::Object {
public:
    PurchaseProvider(StoreParts& store, StoreProvider& catalogue, ClaimProductOrderProvider& claims)
        : store(store), catalogue(catalogue), claims(claims) {}

    /// Of the catalogue, if there is any left.
    StoreAnswer<Content> Buy(PurchaseParams params);
    StoreAnswer<Content> Buy(Product product, PurchaseParams params);
    /// Hears what became of purchases whose answer got lost, also in an earlier run.
    void AskAgain();

private:
    StoreAnswer<Content> BuyWithMoney(Product product, PurchaseParams params);
    StoreAnswer<Content> BuyWithCurrency(Product product, PurchaseParams params);
    StoreAnswer<Content> AskForApproval(UnansweredPurchase purchase);
    Engine::Task<> Settle(UnansweredPurchase purchase);
    void DecreaseProductSupply(const Product& product);

    StoreParts& store;
    StoreProvider& catalogue;
    ClaimProductOrderProvider& claims;
    PurchaseIapProvider iap{store};
    /// Keys of the unanswered purchases whose answer is on its way.
    std::set<std::string> asking;
};

/// Why the catalogue doesn't sell it; none when it does.
std::optional<Utilities::Error> ValidateProduct(const StoreContent& catalogue, const std::string& productId);

}  // namespace Harrowen::Platform::Store
