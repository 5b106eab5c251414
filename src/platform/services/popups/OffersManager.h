#pragma once

#include <set>

#include "platform/services/popups/IOffersManager.h"
#include "platform/services/popups/Offer.h"
#include "platform/services/popups/OffersDataSynchronizer.h"
#include "platform/services/purchases/Purchases.h"

namespace Harrowen::Platform::Popups {

class PopupTool;

/// Sells what popups offer through the platform's purchases, and tells the game of it as of any purchase that nobody
/// waits for. What is being bought is noted on the device, so that a payment that comes later still finds its offer.
class OffersManager final : public IOffersManager, public Engine::Object {
public:
    /// The tool outlives it.
    OffersManager(PopupTool& tool, std::shared_ptr<Platform::Purchases> purchases, PlatformLogger logger);

    bool IsOffersAvailable() const override;
    bool IsSupplyAvailable(const IPopupData& popup) override;
    std::vector<bool> ValidateOffers(const IPopupData& popup) override;
    std::string GetLocalizedPriceFromSku(const std::string& sku) const override;
    Engine::Task<bool> BuyOffer(const IPopupData& popup, const ProductData& product) override;

    /// The offers are there now, for purchases that came before them.
    void HandleEarlyPurchases();

private:
    /// Empty when something may be sold now.
    std::string ReasonNotToSell(const IPopupData& popup);
    /// Made up from the popup when the service doesn't list it.
    Offer OfferOf(const IPopupData& popup) const;
    void HandlePendingPurchase(const Purchase& purchase);
    /// The purchase is paid and belongs to the offer.
    void Finish(const Purchase& purchase, const Offer& offer, ProductData product);
    void DecreaseSupply(ProductData product) const;

    PopupTool& tool;
    const std::shared_ptr<Platform::Purchases> purchases;
    const PlatformLogger logger;
    const OffersDataSynchronizer stocks;
    /// By order id: the game knows them.
    std::set<std::string> alreadyCalledPurchases;
    std::vector<Purchase> earlyPurchases;
    Engine::Subscription pendingPurchases;
};

}  // namespace Harrowen::Platform::Popups
