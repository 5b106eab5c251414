#pragma once

#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// Stores the remaining supply of each product that popups sell. Each product has a file on this device. Main thread
/// only.
class OffersDataSynchronizer {
public:
    struct Stock {
        std::string Sku;
        int InitialSupply = 0, Supply = 0;

        bool operator==(const Stock&) const = default;
    };

    explicit OffersDataSynchronizer(PlatformLogger logger);

    /// If writing fails, only logs a warning.
    void SaveSharedOfferDataResource(const ProductData& product) const;
    /// Empty if nothing is stored about the product, or if its file is damaged.
    std::optional<Stock> LoadSharedOfferDataResource(const std::string& productId) const;
    /// Returns how many of a limited product are left: what the service has left, or less if this player has bought
    /// some. If nothing is stored about the product, or if it was unlimited before, only the service's number counts.
    int SupplyOf(const ProductData& product) const;
    /// Returns whether the product is still available. Stores the numbers in `product` if there are none yet.
    bool IsInStock(const ProductData& product) const;

private:
    const PlatformLogger logger;
    const std::filesystem::path folder;
};

}  // namespace Harrowen::Platform::Popups
