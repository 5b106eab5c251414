#pragma once

#include <optional>
#include <string>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Additional data of an item in the store's catalogue.
struct StoreItemMetadata {
    int amount = 0, upgradeLevel = 0;
    /// Id of the same product in PurchasableItems::directPurchases.
    std::string productKey;
    std::string rewardKey, aircraftId;
    /// Duration of a membership.
    int64_t durationInSeconds = 0;

    void Describe(Engine::Fields& fields);
    /// Parses JSON text. Empty if it can't be read.
    static std::optional<StoreItemMetadata> Read(std::string_view metadata);
};

}  // namespace Stratolance
