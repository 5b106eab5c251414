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
    /// Returns whether the product is still available. If nothing is stored about it yet, stores and uses the numbers
    /// in `product`.
    bool IsInStock(const ProductData& product) const;

private:
    const PlatformLogger logger;
    const std::filesystem::path folder;
};

}  // namespace Harrowen::Platform::Popups
