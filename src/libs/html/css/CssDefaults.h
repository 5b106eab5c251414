#pragma once

#include <string_view>

namespace Html::CssDefaults {

/// How elements look on a page that says nothing of them.
extern const std::string_view DefaultStyleSheet;
/// What pages that are shown need besides.
extern const std::string_view ShownPages;

}  // namespace Html::CssDefaults
