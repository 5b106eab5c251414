#pragma once

#include <string>
#include <string_view>

namespace Html {

/// Returns the number of a list item in a style such as "lower-roman". Unknown styles use letters. Numbers that a style
/// can't express are written in digits.
std::string ConvertToAlphaNumber(int number, std::string_view style);

}  // namespace Html
