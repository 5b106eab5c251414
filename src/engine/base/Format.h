#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/Time.h"

namespace Engine {

/// How numbers and money are written. The default is the invariant culture: "1,234.5", "¤1.00", "50.00 %".
struct NumberCulture {
    std::string decimalSeparator = ".";
    std::string groupSeparator = ",";
    std::string currencySymbol = "¤";
    /// n stands for the number, ¤ for the symbol.
    std::string currencyForm = "¤n";
    std::string negativeCurrencyForm = "(¤n)";
    std::string percentForm = "n %";

    static const NumberCulture& Invariant();
    /// Of a culture named like "de" or "pt-BR".
    static const NumberCulture& Of(std::string_view culture);
};

/// One argument of a composite format.
class FormatValue {
public:
    FormatValue(bool value) : kind(Kind::Boolean), whole(value) {}
    template <std::signed_integral T>
    FormatValue(T number) : kind(Kind::Integer), bytes(sizeof(T)), whole(number) {}
    template <std::unsigned_integral T>
    requires(!std::same_as<T, bool>) FormatValue(T number) : kind(Kind::Unsigned), whole(int64_t(uint64_t(number))) {}
    FormatValue(char) = delete;  // would be written as a number
    FormatValue(float number) : kind(Kind::Float), real(number) {}
    FormatValue(double number) : kind(Kind::Double), real(number) {}
    FormatValue(const char* text) : text(text ? text : "") {}
    FormatValue(std::string_view text) : text(text) {}
    FormatValue(const std::string& text) : text(text) {}
    FormatValue(DateTime time) : kind(Kind::Date), whole(time.Ticks()) {}
    FormatValue(TimeSpan time) : kind(Kind::Duration), whole(time.Ticks()) {}

    /// The value in a standard ("N0", "F2", "D2", "C2", "P0", "X8", "R") or custom ("0.00", "#.##", "#####00") form.
    /// Halves are rounded away from zero. An empty form is the plain one, with at most 15 digits of a double and 7 of a
    /// float; "R" has as many as read back as the same number.
    std::string ToString(std::string_view form = {}, const NumberCulture& culture = NumberCulture::Invariant()) const;

private:
    // Not a std::variant, which every file that includes this would take long to compile.
    enum class Kind : uint8_t { Boolean, Integer, Unsigned, Float, Double, Text, Date, Duration } kind = Kind::Text;
    uint8_t bytes = 8;
    int64_t whole = 0;
    double real = 0;
    std::string_view text;
};

/// The number that a text holds in the invariant culture: white space around it, a sign, group separators and an
/// exponent are allowed.
std::optional<double> ParseNumber(std::string_view text);
/// White space around it and a sign are allowed. None when T can't hold it. T: int, int64_t, uint32_t, uint64_t.
template <std::integral T = int>
std::optional<T> ParseInteger(std::string_view text);

/// Composite formatting: "{0}", "{0:N0}", "{1,8}", "{{" and "}}". Never throws: a place without an argument, or a brace
/// that fits nothing, stays as written, and problem (when given) says so.
std::string FormatList(std::string_view format, std::span<const FormatValue> arguments,
                       const NumberCulture& culture = NumberCulture::Invariant(), std::string* problem = nullptr);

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
