#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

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
    FormatValue(bool value) : value(value) {}
    template <std::signed_integral T>
    FormatValue(T number) : value(int64_t(number)), bytes(sizeof(T)) {}
    template <std::unsigned_integral T>
    requires(!std::same_as<T, bool>) FormatValue(T number) : value(uint64_t(number)) {}
    FormatValue(char) = delete;  // would be written as a number
    FormatValue(float number) : value(number) {}
    FormatValue(double number) : value(number) {}
    FormatValue(const char* text) : value(std::string_view(text ? text : "")) {}
    FormatValue(std::string_view text) : value(text) {}
    FormatValue(const std::string& text) : value(std::string_view(text)) {}
    FormatValue(DateTime time) : value(time) {}
    FormatValue(TimeSpan time) : value(time) {}

    /// The value in a standard ("N0", "F2", "D2", "C2", "P0", "X8", "R") or custom ("0.00", "#.##", "#####00") form.
    /// Halves are rounded away from zero. An empty form is the plain one, with at most 15 digits of a double and 7 of a
    /// float; "R" has as many as read back as the same number.
    std::string ToString(std::string_view form = {}, const NumberCulture& culture = NumberCulture::Invariant()) const;

private:
    std::variant<bool, int64_t, uint64_t, float, double, std::string_view, DateTime, TimeSpan> value;
    int bytes = 8;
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
