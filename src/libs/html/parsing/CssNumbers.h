#pragma once

#include <cstddef>
#include <optional>
#include <string_view>

namespace Html {

/// Parses a number in a style sheet. It can have a sign, a decimal point and group separators, but no exponent. Null if
/// the text isn't a number.
std::optional<double> ReadNumber(std::string_view text);
/// Parses a number or a percentage of hundredPercent. Returns 0 if the text is neither.
double ParseNumber(std::string_view text, double hundredPercent);

/// Finds the next length, such as 12px, and removes the text up to its end. Supports only the units of CssLength. Empty
/// if there is none.
std::string_view TakeCssLength(std::string_view& text);

}  // namespace Html
