#pragma once

#include <string>
#include <string_view>

#include "engine/base/Text.h"

/// Boxes are products by the name of their quality.
namespace Stratolance::LootboxUtils {

inline std::string ProductIdFromQualityId(std::string_view qualityId) {
    return "lootbox." + Engine::ToLower(qualityId);
}

inline std::string QualityFromProductId(std::string_view productId) {
    return std::string(productId.substr(productId.find('.') + 1));
}

}  // namespace Stratolance::LootboxUtils
