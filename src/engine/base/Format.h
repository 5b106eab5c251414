#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/Time.h"

namespace Engine {

/// How a culture writes numbers and money. The default values are the invariant culture: "1,234.5", "¤1.00", "50.00 %".
struct NumberCulture {
    std::string decimalSeparator = ".";
    std::string groupSeparator = ",";
    std::string currencySymbol = "¤";
    /// Patterns in which n stands for the number and ¤ for currencySymbol.
    std::string currencyForm = "¤n";
    std::string negativeCurrencyForm = "(¤n)";
    std::string percentForm = "n %";

    static const NumberCulture& Invariant();
    /// Returns the rules of a culture such as "de" or "pt-BR".
    static const NumberCulture& Of(std::string_view culture);
};

/// An argument of Format: a number, text, date or duration. Refers to text without copying it.
class FormatValue {
public:
    FormatValue(bool value) : kind(Kind::Boolean), whole(value) {}
    template <std::signed_integral T>
    FormatValue(T number) : kind(Kind::Integer), bytes(sizeof(T)), whole(number) {}
    template <std::unsigned_integral T>
        requires(!std::same_as<T, bool>)
    FormatValue(T number) : kind(Kind::Unsigned), whole(int64_t(uint64_t(number))) {}
    FormatValue(char) = delete;  // a character would be written as a number
    FormatValue(float number) : kind(Kind::Float), real(number) {}
    FormatValue(double number) : kind(Kind::Double), real(number) {}
    FormatValue(const char* text) : text(text ? text : "") {}
    FormatValue(std::string_view text) : text(text) {}
    FormatValue(const std::string& text) : text(text) {}
    FormatValue(DateTime time) : kind(Kind::Date), whole(time.Ticks()) {}
    FormatValue(TimeSpan time) : kind(Kind::Duration), whole(time.Ticks()) {}

    /// Formats the value with a standard form ("N0", "F2", "D2", "C2", "P0", "X8", "R") or a custom one ("0.00",
    /// "#.##", "#####00"). Halves are rounded away from zero. Without a form, a double has at most 15 significant
    /// digits and a float 7; "R" writes as many as are needed to read back the same number.
    std::string ToString(std::string_view form = {}, const NumberCulture& culture = NumberCulture::Invariant()) const;

private:
    // A std::variant would slow down the compilation of every file that includes this header.
    enum class Kind : uint8_t { Boolean, Integer, Unsigned, Float, Double, Text, Date, Duration } kind = Kind::Text;
    uint8_t bytes = 8;
    int64_t whole = 0;
    double real = 0;
    std::string_view text;
};

/// Reads a number in the invariant culture, such as "-1,234.5e3", ignoring white space around it. Empty if the text is
/// anything else.
std::optional<double> ParseNumber(std::string_view text);
/// Reads a whole number with an optional sign, ignoring white space around it. Empty if the text is anything else, or
/// if the number is out of T's range. T can be int, int64_t, uint32_t or uint64_t.
template <std::integral T = int>
std::optional<T> ParseInteger(std::string_view text);

/// Replaces "{0}", "{0:N0}" or "{1,8}" (at least 8 characters wide) with the arguments; "{{" and "}}" stand for braces.
/// Never throws: a placeholder without an argument, or a single brace, stays in the text, and problem, if given,
/// receives the reason.
std::string FormatList(std::string_view format, std::span<const FormatValue> arguments,
                       const NumberCulture& culture = NumberCulture::Invariant(), std::string* problem = nullptr);

/// Like FormatList, in the invariant culture: Format("{0} of {1}", 3, 5).
template <class... Args>
std::string Format(std::string_view format, const Args&... arguments) {
    if constexpr (sizeof...(Args) == 0) {
        return FormatList(format, {});
    } else {
        const FormatValue values[] = {FormatValue(arguments)...};
        return FormatList(format, values);
    }
}

}  // namespace Engine
