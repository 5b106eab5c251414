#pragma once

#include <optional>
#include <string>

#include "engine/base/Describe.h"

namespace Stratolance {

/// What the shop's catalogue says of an item, besides its id.
struct StoreItemMetadata {
    int amount = 0, upgradeLevel = 0;
    /// The product of the game's own that it is the same as.
    std::string productKey;
    std::string rewardKey, aircraftId;
    /// Of a membership.
    int64_t durationInSeconds = 0;

    void Describe(Engine::Fields& fields);
    /// From JSON text; none when it can't be read.
    static std::optional<StoreItemMetadata> Read(std::string_view metadata);
};

}  // namespace Stratolance
