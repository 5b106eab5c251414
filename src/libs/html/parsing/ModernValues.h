#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "libs/html/css/CssData.h"
#include "libs/html/values/RColor.h"

/// Values as pages of today write them, in the words that the engine knows.
namespace Html::ModernValues {

/// Puts in what the page has set for var(), and pixels for lengths in rem.
std::string Resolve(std::string_view declarations, const CssData::Root& root);
/// What later declarations may refer to. The selectors are those of the rule.
void ReadRoot(std::string_view selectors, const CssBlock::PropertyMap& properties, CssData::Root& root);

/// rgb(), rgba(), hsl() and hsla() with commas or blanks, shares and fractions, and "#" with transparency.
std::optional<RColor> ReadColor(std::string_view text);

}  // namespace Html::ModernValues
