#pragma once

#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Text.h"

namespace Stratolance::LootboxUtils {

// Conversions between a lootbox's quality and the id of the product that sells it

inline std::string ProductIdFromQualityId(std::string_view qualityId) {
    return "lootbox." + Engine::ToLower(qualityId);
}

inline std::string QualityFromProductId(std::string_view productId) {
    return std::string(productId.substr(productId.find('.') + 1));
}

/// Returns the time in which a lootbox is unlocked, in seconds. `discount` is the part of it that members of the ace
/// club save, from 0 to 1.
inline int64_t SecondsToOpen(int64_t configuredSeconds, float discount) {
    return int64_t(std::ceil((1 - discount) * float(configuredSeconds)));
}

}  // namespace Stratolance::LootboxUtils
