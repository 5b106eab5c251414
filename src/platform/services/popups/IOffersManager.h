#pragma once

#include "engine/world/Task.h"
#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// Sells what popups offer. Main thread only.
class IOffersManager {
public:
    virtual ~IOffersManager() = default;

    virtual bool IsOffersAvailable() const = 0;
    /// Nothing of the popup is sold out.
    virtual bool IsSupplyAvailable(const IPopupData& popup) = 0;
    /// Whether each of its products may be offered now.
    virtual std::vector<bool> ValidateOffers(const IPopupData& popup) = 0;
    /// For the player; empty when the store doesn't sell it.
    virtual std::string GetLocalizedPriceFromSku(const std::string& sku) const = 0;
    /// True once it is paid; false also when another purchase is under way. The popup and the product may be gone by
    /// then.
    virtual Engine::Task<bool> BuyOffer(const IPopupData& popup, const ProductData& product) = 0;
};

}  // namespace Harrowen::Platform::Popups
