#pragma once

#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// Stores on this device how much is left of each product that popups sell. Each product has its own file. Main thread
/// only.
class OffersDataSynchronizer {
public:
    struct Stock {
        std::string Sku;
        int InitialSupply = 0, Supply = 0;

        bool operator==(const Stock&) const = default;
    };

    explicit OffersDataSynchronizer(PlatformLogger logger);

    /// Only logs a warning if it fails.
    void SaveSharedOfferDataResource(const ProductData& product) const;
    /// Empty if nothing readable is stored about the product.
    std::optional<Stock> LoadSharedOfferDataResource(const std::string& productId) const;
    /// Returns whether the product is still available. If nothing is stored about it yet, its own numbers are stored
    /// and used.
    bool IsInStock(const ProductData& product) const;

private:
    const PlatformLogger logger;
    const std::filesystem::path folder;
};

}  // namespace Harrowen::Platform::Popups
