#pragma once

#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// Keeps on this device how much is left of what popups sell, a file for each product. Main thread only.
class OffersDataSynchronizer {
public:
    struct Stock {
        std::string Sku;
        int InitialSupply = 0, Supply = 0;

        bool operator==(const Stock&) const = default;
    };

    explicit OffersDataSynchronizer(PlatformLogger logger);

    /// What goes wrong is logged.
    void SaveSharedOfferDataResource(const ProductData& product) const;
    /// None when nothing readable is kept of it.
    std::optional<Stock> LoadSharedOfferDataResource(const std::string& productId) const;

private:
    const PlatformLogger logger;
    const std::filesystem::path folder;
};

}  // namespace Harrowen::Platform::Popups
