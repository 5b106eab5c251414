#pragma once

#include <string>
#include <string_view>

#include "engine/base/Text.h"

/// Conversions between a lootbox's quality and the id of the product that sells it.
namespace Stratolance::LootboxUtils {

inline std::string ProductIdFromQualityId(std::string_view qualityId) {
    return "lootbox." + Engine::ToLower(qualityId);
}

inline std::string QualityFromProductId(std::string_view productId) {
    return std::string(productId.substr(productId.find('.') + 1));
}

}  // namespace Stratolance::LootboxUtils
