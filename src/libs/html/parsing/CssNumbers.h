#pragma once

#include <cstddef>
#include <optional>
#include <string_view>

namespace Html {

/// A number of a style sheet: a sign, a decimal point and group separators are allowed, an exponent is not.
std::optional<double> ReadNumber(std::string_view text);
/// A number, or a percentage of what the whole amounts to; 0 when the text is neither.
double ParseNumber(std::string_view text, double hundredPercent);

/// Takes the next length such as 12px out of a longer text, whatever stands before it; empty when there is none. Only
/// the units that CssLength knows count.
std::string_view TakeCssLength(std::string_view& text);

}  // namespace Html
