/*
 * Parses a length from a style sheet into a number and a unit, and converts ems into other units.
 * The constructor doesn't throw for an unknown unit but sets hasError, which ConvertEm and
 * ToString check before they use the number. ConvertEm writes its result as text and parses it
 * again, so a converted length obeys the same rules.
 */
#include "libs/html/values/CssLength.h"

#include <array>
#include <cmath>
#include <stdexcept>

#include <fmt/format.h>

#include "libs/html/parsing/CssNumbers.h"

namespace Html {
namespace {
/// Names of the units, indexed by CssUnit.
constexpr std::array<std::string_view, 9> UnitNames = {"", "em", "px", "ex", "in", "cm", "mm", "pt", "pc"};
}  // namespace

CssLength::CssLength(std::string_view text) : length(text) {
    // An empty text and a plain 0 are valid lengths without a unit.
    if (text.empty() || text == "0") return;
    if (text.ends_with('%')) {
        number = ParseNumber(text, 1);
        isPercentage = true;
        return;
    }
    // Too short for a digit and a two-letter unit. A number in it is kept, although the length
    // counts as an error.
    if (text.size() < 3) {
        number = ReadNumber(text).value_or(0);
        hasError = true;
        return;
    }
    // Units are compared exactly: 12px gives 12 and Pixels, while 12PX matches no unit and becomes
    // an error with the number 0.
    std::string_view name = text.substr(text.size() - 2);
    for (size_t i = 1; i < UnitNames.size(); ++i) {
        if (UnitNames[i] == name) unit = CssUnit(i);
    }
    auto read = unit == CssUnit::None ? std::nullopt : ReadNumber(text.substr(0, text.size() - 2));
    hasError = !read;
    number = read.value_or(0);
}

CssLength CssLength::ConvertEm(double factor, std::string_view unitName) const {
    if (hasError) throw std::logic_error("Invalid length");
    if (unit != CssUnit::Ems) throw std::logic_error("Length is not in ems");
    // For 0.35 the float is about 0.34999999, which would round to 0.3. Seven digits turn it back
    // into 0.35, which rounds to 0.4.
    const double product = float(number * factor);
    // Rounds halves up, including numbers that are a half except for the inaccuracy of a float.
    const double exact = ReadNumber(fmt::format("{:.7g}", product)).value_or(product);
    return CssLength(fmt::format("{:.1f}{}", std::round(exact * 10) / 10, unitName));
}

// Writes the parsed number, not the original text, which Length returns.
std::string CssLength::ToString() const {
    if (hasError) return {};
    return fmt::format("{}{}", number, isPercentage ? "%" : UnitNames[size_t(unit)]);
}

}  // namespace Html
