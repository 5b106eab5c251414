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

/// Returns the next length in the text, such as 12px, and removes it from the text with everything before it. Supports
/// the units of CssLength, but no percentages. If there is no length, the result and the text are empty.
std::string_view TakeCssLength(std::string_view& text);

}  // namespace Html
