#pragma once

#include <string_view>

namespace Html::CssDefaults {

/// Default styles of HTML elements.
extern const std::string_view DefaultStyleSheet;
/// Additional default styles for pages that are shown to the player.
extern const std::string_view ShownPages;

}  // namespace Html::CssDefaults
