/*
 * Converts the text of CSS lengths and colours to numbers and RColor values. A length with a box
 * first has the box's font size and screen gathered in a LengthScale; the other overload then
 * splits off the unit and multiplies the number by the unit's factor. Colours go through
 * TryGetColor, which tries one notation after another, while IsColorValid and GetActualColor each
 * keep one half of its result. Nothing is cached between calls.
 */
#include "libs/html/parsing/CssValueParser.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "libs/html/adapters/RAdapter.h"
#include "libs/html/boxes/CssBoxProperties.h"
#include "libs/html/parsing/CssNumbers.h"
#include "libs/html/parsing/ModernValues.h"

namespace Html {
namespace {

// An unknown or empty unit gives the factor 0, and that is how ParseLength turns numbers without
// any unit into 0. Units are compared in lower case only.
double UnitFactor(std::string_view unit, const LengthScale& scale) {
    if (unit == "em") return scale.em;
    if (unit == "ex") return scale.em / 2;
    if (unit == "px") return scale.points ? 0.75 : 1;
    if (unit == "pt") return scale.points ? 1 : 1.3333333730697632;
    if (unit == "mm") return 3.7795276641845703;
    if (unit == "cm") return 37.7952766418457;
    if (unit == "in") return 96;
    if (unit == "pc") return 16;
    // Rounded down to whole pixels before it is multiplied: on a screen 1366 wide, 1vw is 13, so
    // 50vw is 650 and not 683.
    if (unit == "vw") return std::floor(scale.screen.width / 100);
    if (unit == "vh") return std::floor(scale.screen.height / 100);
    return 0;
}

std::optional<int> HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return std::nullopt;
}

/// Supports the forms "#abc" and "#aabbcc".
std::optional<RColor> ColorByHex(std::string_view text) {
    text.remove_prefix(1);
    if (text.size() != 3 && text.size() != 6) return std::nullopt;
    size_t digits = text.size() / 3;
    std::array<int, 3> parts{};
    for (size_t i = 0; i < text.size(); ++i) {
        auto digit = HexDigit(text[i]);
        if (!digit) return std::nullopt;
        // A single digit stands for a doubled one: "a" is 10, and 10 * 17 is 170, the same as
        // "aa". With two digits, "1a" becomes 1 * 16 + 10 = 26.
        parts[i / digits] = parts[i / digits] * 16 + (digits == 1 ? *digit * 17 : *digit);
    }
    return RColor::FromArgb(parts[0], parts[1], parts[2]);
}

/// Returns the next integer and removes it together with the character after it.
std::optional<int> TakeComponent(std::string_view& text) {
    // From "10, 20" this takes 10 and the comma and leaves " 20", whose blank is skipped by the
    // next call. The calls to min turn npos into the text's size, because remove_prefix must not
    // go past the end.
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n\f"), text.size()));
    size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
    auto number = Engine::ParseInteger(text.substr(0, digits));
    text.remove_prefix(std::min(digits + 1, text.size()));
    return digits == 0 ? std::nullopt : number;
}

/// Parses the numbers in rgb() or rgba().
std::optional<RColor> ColorByNumbers(std::string_view numbers, size_t count) {
    // Kept in the order of the text, with alpha last. It stays 255 for rgb(), which fills only
    // three parts.
    std::array<int, 4> parts{0, 0, 0, 255};
    for (size_t i = 0; i < count; ++i) {
        auto part = TakeComponent(numbers);
        if (!part) return std::nullopt;
        parts[i] = *part;
    }
    return RColor::FromArgb(parts[3], parts[0], parts[1], parts[2]);
}

}  // namespace

double CssValueParser::ParseLength(std::string_view length, const LengthScale& scale) {
    if (length.empty() || length == "0") return 0;
    // Must come before the search for a unit: GetUnit doesn't know "%", so a percentage would be
    // treated as a number without a unit.
    if (length.ends_with('%')) return ParseNumber(length, scale.hundredPercent);
    std::string_view unit = GetUnit(length);
    length.remove_suffix(unit.size());
    // With an em of 16, "2em" is split into "2" and "em" and gives 16 * 2 = 32.
    return UnitFactor(unit.empty() ? scale.defaultUnit : unit, scale) * ParseNumber(length, scale.hundredPercent);
}

double CssValueParser::ParseLength(std::string_view length, double hundredPercent, CssBoxProperties& box,
                                   std::string_view defaultUnit, bool points) {
    std::string_view unit = GetUnit(length);
    if (unit.empty()) unit = defaultUnit;
    // GetEmHeight fixes the box's font, so it must be called only for lengths that depend on the font.
    double em = unit == "em" || unit == "ex" ? box.GetEmHeight() : 0;
    return ParseLength(length, {hundredPercent, em, box.Screen(), defaultUnit, points});
}

std::string_view CssValueParser::GetUnit(std::string_view length) {
    constexpr std::string_view Units[] = {"em", "ex", "px", "pt", "mm", "cm", "in", "pc", "vw", "vh"};
    // A length needs at least one character before its two-letter unit. The result points into the
    // given text, so callers can cut off the unit by its size.
    if (length.size() < 3) return {};
    std::string_view end = length.substr(length.size() - 2);
    return std::find(std::begin(Units), std::end(Units), end) == std::end(Units) ? std::string_view() : end;
}

bool CssValueParser::IsValidLength(std::string_view value) {
    if (value.size() < 2) return false;
    value.remove_suffix(value.ends_with('%') ? 1 : 2);
    return ReadNumber(value).has_value();
}

double CssValueParser::GetActualBorderWidth(std::string_view width, CssBoxProperties& box) {
    if (width == "thin") return 1;
    // An empty width counts as medium. Without this check ParseLength would return 0 for it.
    if (width.empty() || width == "medium") return 2;
    if (width == "thick") return 4;
    return std::abs(ParseLength(width, 1, box));
}

bool CssValueParser::TryGetColor(std::string_view text, RColor& color) const {
    // Stays in place if the function returns early or a component throws. A numeric form that
    // can't be read, or a name that the adapter doesn't know, ends with the empty colour instead.
    color = RColor::Black;
    if (adapter) {
        if (const auto found = ModernValues::ReadColor(text)) {
            color = *found;
            return true;
        }
    }
    try {
        std::optional<RColor> found;
        if (text.size() > 1 && text.starts_with('#')) {
            found = ColorByHex(text);
        } else if (text.size() > 10 && Engine::StartsWithIgnoringCase(text, "rgb(") && text.ends_with(')')) {
            // Cuts off "rgb(" and ")", five characters in all: "rgb(10,20,30)" has 13, so the 8
            // characters "10,20,30" remain.
            found = ColorByNumbers(text.substr(4, text.size() - 5), 3);
        } else if (text.size() > 13 && Engine::StartsWithIgnoringCase(text, "rgba(") && text.ends_with(')')) {
            found = ColorByNumbers(text.substr(5, text.size() - 6), 4);
        } else {
            if (!adapter || text.empty()) return false;
            found = adapter->GetColor(text);
            // Alpha 0 is taken as an unknown name, so a name for a fully transparent colour also
            // counts as no colour.
            if (found->A() == 0) found.reset();
        }
        color = found.value_or(RColor::Empty);
        return found.has_value();
    } catch (const std::invalid_argument&) {  // a component is higher than 255
        return false;
    }
}

bool CssValueParser::IsColorValid(std::string_view text) const {
    RColor color;
    return TryGetColor(text, color);
}

RColor CssValueParser::GetActualColor(std::string_view text) const {
    RColor color;
    TryGetColor(text, color);
    return color;
}

}  // namespace Html
