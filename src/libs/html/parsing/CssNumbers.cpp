/*
 * Reads numbers, percentages and lengths from style text, and keeps the numbers in a range that
 * layout can compute with. ParseNumber builds on ReadNumber and turns its null into 0.
 * TakeCssLength can be called repeatedly to walk through a text, as it shortens the caller's view
 * with each call.
 */
#include "libs/html/parsing/CssNumbers.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Html {
namespace {
/// Limits numbers to this value, so that layout never computes infinite sizes.
constexpr double Largest = 1e9;
double Limited(double number) {
    return std::clamp(number, -Largest, Largest);
}

bool Digit(char c) {
    return c >= '0' && c <= '9';
}
bool EndsInUnit(std::string_view text) {
    constexpr std::string_view Units[] = {"em", "ex", "px", "in", "cm", "mm", "pt", "pc"};
    return std::any_of(std::begin(Units), std::end(Units),
                       [&](std::string_view unit) { return Engine::EqualIgnoringCase(text, unit); });
}
}  // namespace

std::optional<double> ReadNumber(std::string_view text) {
    if (text.find_first_of("eE") != text.npos) return std::nullopt;
    const auto number = Engine::ParseNumber(text);
    return number ? std::optional(Limited(*number)) : std::nullopt;
}

double ParseNumber(std::string_view text, double hundredPercent) {
    bool percentage = text.ends_with('%');
    if (percentage) text.remove_suffix(1);
    double number = ReadNumber(text).value_or(0);
    // Limited again, because a large hundredPercent can lead out of the range. With 200, "50%"
    // gives 100.
    return percentage ? Limited(number / 100 * hundredPercent) : number;
}

std::string_view TakeCssLength(std::string_view& text) {
    // `end` is where a unit would start, right after a digit. In "calc(1.5em + 2px)" it stops at
    // "em"; the steps back over 5, the point and 1 give "1.5em", and " + 2px)" is left. A sign
    // isn't included.
    for (size_t end = 1; end + 1 < text.size(); ++end) {
        if (!Digit(text[end - 1]) || !EndsInUnit(text.substr(end, 2))) continue;
        size_t begin = end;
        while (begin > 0 && Digit(text[begin - 1])) --begin;
        if (begin > 0 && text[begin - 1] == '.') {
            --begin;
            while (begin > 0 && Digit(text[begin - 1])) --begin;
        }
        std::string_view length = text.substr(begin, end + 2 - begin);
        text.remove_prefix(end + 2);
        return length;
    }
    text = {};
    return {};
}

}  // namespace Html
