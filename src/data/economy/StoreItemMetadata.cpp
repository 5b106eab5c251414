/*
 * Reads a store item's metadata from JSON text, turning a JSON error into an empty result.
 */
#include "data/economy/StoreItemMetadata.h"

#include "engine/base/Json.h"

namespace Stratolance {

std::optional<StoreItemMetadata> StoreItemMetadata::Read(std::string_view metadata) {
    try {
        return Engine::FromJson<StoreItemMetadata>(metadata);
    } catch (const Engine::JsonError&) {
        return std::nullopt;
    }
}

void StoreItemMetadata::Describe(Engine::Fields& fields) {
    fields("Amount", amount)("UpgradeLevel", upgradeLevel)("ProductKey", productKey)("RewardKey", rewardKey);
    fields("AircraftId", aircraftId)("DurationInSeconds", durationInSeconds);
}

}  // namespace Stratolance
