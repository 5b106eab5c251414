#pragma once

#include <functional>

#include "engine/world/Task.h"
#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// Sells the products of popups. Main thread only.
class IOffersManager {
public:
    virtual ~IOffersManager() = default;

    virtual bool IsOffersAvailable() const = 0;
    /// Returns whether all products of the popup are in stock.
    virtual bool IsSupplyAvailable(const IPopupData& popup) = 0;
    /// Returns for each product of the popup whether it may be offered now.
    virtual std::vector<bool> ValidateOffers(const IPopupData& popup) = 0;
    /// Returns the price to show to the player. Empty if the store doesn't sell the product.
    virtual std::string GetLocalizedPriceFromSku(const std::string& sku) const = 0;
    /// Buys a product. Calls `answer` with true when it is paid for, and with false if that failed or if another
    /// purchase is running. The game hears of the purchase or the error afterwards. The popup and the product may be
    /// destroyed in the meantime.
    virtual Engine::Task<> BuyOffer(const IPopupData& popup, const ProductData& product,
                                    std::function<void(bool isPaid)> answer) = 0;
};

}  // namespace Harrowen::Platform::Popups
