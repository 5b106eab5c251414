#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "libs/html/css/CssData.h"
#include "libs/html/values/RColor.h"

/// Converts newer CSS features to values that the layout engine supports.
namespace Html::ModernValues {

/// Replaces var() with the page's variables, and lengths in rem with pixels.
std::string Resolve(std::string_view declarations, const CssData::Root& root);
/// Stores variables and font size if the rule applies to the page's root element.
void ReadRoot(std::string_view selectors, const CssBlock::PropertyMap& properties, CssData::Root& root);

/// Supports rgb(), rgba(), hsl() and hsla() with commas or spaces and with percentages, and "#" with an alpha value.
/// Null if the text has another form.
std::optional<RColor> ReadColor(std::string_view text);

}  // namespace Html::ModernValues
