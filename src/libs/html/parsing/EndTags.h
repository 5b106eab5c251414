#pragma once

#include <string_view>

namespace Html {
class CssBox;
}

/// Finds the elements that end without an end tag, and ignores end tags that match no element, as browsers do. Used for
/// pages that are shown.
namespace Html::EndTags {

/// Returns the element that ends because an element with this name starts inside it. Null if none ends.
CssBox* EndedByStart(std::string_view name, CssBox& current);
/// Returns the element that an end tag closes. Null if it must be ignored.
CssBox* EndedByEnd(std::string_view name, CssBox& current);

}  // namespace Html::EndTags
