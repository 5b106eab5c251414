#pragma once

#include <string>
#include <string_view>

namespace Html {

/// The number of a list's item in a style such as "lower-roman". Unknown styles count in letters, and numbers that a
/// style can't write stay in digits.
std::string ConvertToAlphaNumber(int number, std::string_view style);

}  // namespace Html
