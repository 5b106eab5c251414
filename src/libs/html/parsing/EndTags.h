#pragma once

#include <string_view>

namespace Html {
class CssBox;
}

/// HTML lets authors leave out many end tags, and browsers forgive those that end nothing. Pages that are shown are
/// read that way.
namespace Html::EndTags {

/// The element around or at a box that ends because one with this name begins in it; null when all go on.
CssBox* EndedByStart(std::string_view name, CssBox& current);
/// The element that an end tag closes; null when it may close none.
CssBox* EndedByEnd(std::string_view name, CssBox& current);

}  // namespace Html::EndTags
