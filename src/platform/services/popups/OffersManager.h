#pragma once

#include <set>

#include "platform/services/popups/IOffersManager.h"
#include "platform/services/popups/Offer.h"
#include "platform/services/popups/OffersDataSynchronizer.h"
#include "platform/services/purchases/Purchases.h"

namespace Harrowen::Platform::Popups {

class PopupTool;

/// Sells the products of popups through the platform's purchases. Reports each sale to the game by raising
/// Purchases::PendingPurchaseSucceeded. Stores unfinished purchases on the device, so that a late payment can still be
/// matched to its offer.
class OffersManager final : public IOffersManager, public Engine::Object {
public:
    /// `tool` must outlive this object.
    OffersManager(PopupTool& tool, std::shared_ptr<Platform::Purchases> purchases, PlatformLogger logger);

    bool IsOffersAvailable() const override;
    bool IsSupplyAvailable(const IPopupData& popup) override;
    std::vector<bool> ValidateOffers(const IPopupData& popup) override;
    std::string GetLocalizedPriceFromSku(const std::string& sku) const override;
    Engine::Task<> BuyOffer(const IPopupData& popup, const ProductData& product,
                            std::function<void(bool isPaid)> answer) override;

    /// Call this when the offers have been loaded. Handles the purchases that were reported earlier.
    void HandleEarlyPurchases();

private:
    /// Returns why the popup's products can't be sold now. Empty if they can.
    std::string ReasonNotToSell(const IPopupData& popup);
    /// Returns the popup's offer. If the service doesn't list the offer, creates it from the popup's data.
    Offer OfferOf(const IPopupData& popup) const;
    void HandlePendingPurchase(const Purchase& purchase);
    /// Reports the sale to the game. The purchase must be paid for.
    void CallPurchaseCallback(const Purchase& purchase, const Offer& offer, const std::string& productId);
    void DecreaseSupply(ProductData product) const;

    PopupTool& tool;
    const std::shared_ptr<Platform::Purchases> purchases;
    const PlatformLogger logger;
    const OffersDataSynchronizer stocks;
    /// Order ids of the purchases that were already reported to the game.
    std::set<std::string> alreadyCalledPurchases;
    std::vector<Purchase> earlyPurchases;
    Engine::Subscription pendingPurchases;
};

}  // namespace Harrowen::Platform::Popups
