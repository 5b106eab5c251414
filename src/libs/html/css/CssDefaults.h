#pragma once

#include <string_view>

namespace Html::CssDefaults {

/// How elements look on a page that says nothing of them.
extern const std::string_view DefaultStyleSheet;

}  // namespace Html::CssDefaults
