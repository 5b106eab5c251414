/*
 * Translates newer CSS notation to plain values. ReadRoot collects the variables and the root font
 * size from rules for the whole page. Resolve uses them to replace "var(...)" and "rem" in the
 * text of declarations, so ReadRoot must have seen a rule before its variables can take effect.
 * ReadColor is independent of both and reads hexadecimal, rgb and hsl colours.
 */
#include "libs/html/parsing/ModernValues.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <fmt/format.h>

#include "engine/base/Text.h"
#include "libs/html/parsing/Characters.h"
#include "libs/html/parsing/CssNumbers.h"
#include "libs/html/values/CssLength.h"

namespace Html {
namespace {

constexpr std::string_view Digits = "0123456789.";

// One matching selector in the list is enough, and it must match as a whole: "html, .page" counts,
// ".page body" doesn't.
bool IsRoot(std::string_view selectors) {
    constexpr std::string_view Roots[] = {":root", "html", "body", "*"};
    while (!selectors.empty()) {
        const size_t comma = std::min(selectors.find(','), selectors.size());
        const std::string selector = Engine::ToLower(Engine::Trim(selectors.substr(0, comma), " \t\r\n\f\v"));
        if (std::ranges::find(Roots, selector) != std::end(Roots)) return true;
        selectors.remove_prefix(std::min(comma + 1, selectors.size()));
    }
    return false;
}

/// Returns the position of the ")" that closes a parenthesis opened before `from`.
size_t EndOfFunction(std::string_view text, size_t from) {
    int depth = 1;
    for (size_t i = from; i < text.size(); ++i) {
        depth += text[i] == '(';
        depth -= text[i] == ')';
        if (depth == 0) return i;
    }
    return text.npos;
}

// Replaces each "var(--name, fallback)" by the variable or, if it is unknown, by the fallback,
// which can contain further ones. Without a fallback, nothing is inserted. Inserted values aren't
// searched again, so a variable that names itself can't cause an endless loop.
std::string WithVariables(std::string_view text, const CssData::Root& root, int depth) {
    constexpr std::string_view Start = "var(";
    constexpr int Deepest = 5;
    std::string result;
    while (true) {
        const size_t begin = text.find(Start);
        const size_t end = begin == text.npos ? begin : EndOfFunction(text, begin + Start.size());
        // An unclosed parenthesis or too many nested fallbacks leave the rest of the text
        // unchanged.
        if (end == text.npos || depth == Deepest) return result.append(text);
        const std::string_view inner = text.substr(begin + Start.size(), end - begin - Start.size());
        const size_t comma = std::min(inner.find(','), inner.size());
        const std::string* value = root.variables.Find(Engine::ToLower(Engine::Trim(inner.substr(0, comma))));
        result += text.substr(0, begin);
        result += value ? *value : WithVariables(inner.substr(std::min(comma + 1, inner.size())), root, depth + 1);
        text.remove_prefix(end + 1);
    }
}

// With an em of 16, "1.5rem" becomes "24.000px". A minus sign isn't among the digits and is copied
// with the text before the number, so "-2rem" becomes "-32.000px".
std::string WithoutRems(std::string_view text, double em) {
    std::string result;
    while (true) {
        const size_t unit = text.find("rem");
        if (unit == text.npos) return result.append(text);
        // If only digits come before the unit, the search returns npos, and adding 1 gives 0, the
        // beginning of the text.
        const size_t begin = text.substr(0, unit).find_last_not_of(Digits) + 1;
        // Leaves words alone: "theorem" has no digits before "rem", and in "2remix" a letter
        // follows. The cast is needed because std::isalnum is undefined for negative values.
        const bool isLength = begin < unit && (unit + 3 == text.size() || !std::isalnum(uint8_t(text[unit + 3])));
        result += text.substr(0, isLength ? begin : unit);
        result += isLength ? fmt::format("{:.3f}px", ParseNumber(text.substr(begin, unit - begin), 1) * em) : "rem";
        text.remove_prefix(unit + 3);
    }
}

/// Returns the arguments of a colour function.
std::vector<std::string_view> ArgumentsOf(std::string_view text) {
    // Treating all separators alike makes "rgb(1, 2, 3, 0.5)" and "rgb(1 2 3 / 0.5)" give the same
    // four arguments. They are views, so the caller must keep the text.
    constexpr std::string_view Between = " \t\r\n\f\v,/()";
    std::vector<std::string_view> arguments;
    text.remove_prefix(std::min(text.find('('), text.size()));
    while (true) {
        text.remove_prefix(std::min(text.find_first_not_of(Between), text.size()));
        if (text.empty()) return arguments;
        arguments.push_back(text.substr(0, text.find_first_of(Between)));
        text.remove_prefix(arguments.back().size());
    }
}

// Values outside 0 to 1 are clamped. 0.5 gives 127.5, which is rounded to 128.
int Byte(double share) {
    return int(std::lround(std::clamp(share, 0.0, 1.0) * 255));
}

/// Accepts fractions and percentages. Numbers above 1 are bytes, which the studio's older pages use.
double Opacity(std::string_view text) {
    const double value = ParseNumber(text, 1);
    // 128 becomes about 0.5. Exactly 1 is opaque and not the byte 1.
    return value > 1 ? value / 255 : value;
}

RColor FromHsl(double hue, double saturation, double lightness, int alpha) {
    const auto part = [&](double n) {
        // Adding 12 keeps the position on the colour circle from becoming negative, as long as the
        // hue is above -360. For hue 120, saturation 1 and lightness 0.5, k is 4 for red, 0 for
        // green and 8 for blue, which gives 0, 255 and 0.
        const double k = std::fmod(n + hue / 30 + 12, 12);
        return Byte(lightness -
                    saturation * std::min(lightness, 1 - lightness) * std::max(-1.0, std::min({k - 3, 9 - k, 1.0})));
    };
    return RColor::FromArgb(alpha, part(0), part(8), part(4));
}

std::optional<RColor> ReadHex(std::string_view text) {
    // Red, green, blue and alpha, in the order of the text. Alpha stays opaque if it is left out.
    std::array<int, 4> parts{0, 0, 0, 255};
    const size_t digits = text.size() > 4 ? 2 : 1;
    // Leaves the lengths 3, 4, 6 and 8.
    if (text.size() / digits > 4 || text.size() % digits != 0 || text.size() < 3) return std::nullopt;
    for (size_t i = 0; i < text.size(); i += digits) {
        const size_t high = std::string_view("0123456789abcdef").find(text[i]);
        // With one digit per part, this is the same digit again: "8" counts as "88", which is 8 *
        // 16 + 8 = 136.
        const size_t low = std::string_view("0123456789abcdef").find(text[i + digits - 1]);
        if (high == text.npos || low == text.npos) return std::nullopt;
        parts[i / digits] = int(high * 16 + low);
    }
    return RColor::FromArgb(parts[3], parts[0], parts[1], parts[2]);
}

}  // namespace

std::string ModernValues::Resolve(std::string_view declarations, const CssData::Root& root) {
    // Variables come first, because their values can contain "rem" too.
    return WithoutRems(WithVariables(declarations, root, 0), root.em);
}

void ModernValues::ReadRoot(std::string_view selectors, const CssBlock::PropertyMap& properties, CssData::Root& root) {
    constexpr size_t Longest = 200, Most = 1000;
    if (!IsRoot(selectors)) return;
    for (const auto& [name, value] : properties) {
        // Limits the growth, because variables can refer to others.
        const bool fits = value.size() <= Longest && root.variables.size() < Most;
        // A value that doesn't fit is skipped, and an earlier one with the same name stays. Once
        // the map is full, existing variables don't change either.
        if (name.starts_with("--") && fits) root.variables[name] = value;
    }
    const std::string* size = properties.Find("font-size");
    // "rem" refers to the font size of the root element, so a selector list that mentions the body
    // doesn't change it.
    if (!size || selectors.find("body") != selectors.npos) return;
    const CssLength length(*size);
    // Based on the default em and not on the current one, so several such rules don't multiply.
    // Units other than percent and pixels leave the em as it is.
    if (length.IsPercentage()) root.em = CssData::Root().em * length.Number();
    if (length.Unit() == CssUnit::Pixels) root.em = length.Number();
}

std::optional<RColor> ModernValues::ReadColor(std::string_view text) {
    const std::string lower = Engine::ToLower(text);
    if (lower.starts_with('#')) return ReadHex(std::string_view(lower).substr(1));
    // Comparing only the beginning covers "hsla" and "rgba" as well.
    const bool isHsl = lower.starts_with("hsl");
    if (!lower.ends_with(')') || (!isHsl && !lower.starts_with("rgb"))) return std::nullopt;
    const std::vector<std::string_view> arguments = ArgumentsOf(lower);
    if (arguments.size() < 3 || arguments.size() > 4) return std::nullopt;
    for (std::string_view argument : arguments) {
        // The letters are there for "deg". Other units and nested functions make the colour
        // invalid.
        if (argument.find_first_not_of("0123456789.-%deg") != argument.npos) return std::nullopt;
    }
    const int alpha = arguments.size() > 3 ? Byte(Opacity(arguments[3])) : 255;
    if (isHsl) {
        // Cuts off "deg". Without a unit, find returns npos and the whole argument is used.
        const std::string_view hue = arguments[0].substr(0, arguments[0].find('d'));
        // The remainder brings the hue into the range that FromHsl needs: 480 becomes 120.
        return FromHsl(std::fmod(ParseNumber(hue, 360), 360), ParseNumber(arguments[1], 1),
                       ParseNumber(arguments[2], 1), alpha);
    }
    std::array<int, 3> parts;
    // Bytes and percentages are brought to the same scale: "50%" is 127.5 of 255, so 0.5, and
    // "300" is clamped to 255.
    std::ranges::transform(arguments.begin(), arguments.begin() + 3, parts.begin(),
                           [](std::string_view part) { return Byte(ParseNumber(part, 255) / 255); });
    return RColor::FromArgb(alpha, parts[0], parts[1], parts[2]);
}

}  // namespace Html
