#pragma once

#include <charconv>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Engine {

/// Parses a number on the command line. Throws std::invalid_argument, with a message for the user, if the text isn't a
/// number between least and most.
template <class Number>
Number NumberArgument(std::string_view text, std::string_view option, Number least = std::numeric_limits<Number>::min(),
                      Number most = std::numeric_limits<Number>::max()) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size() && number >= least && number <= most) return number;
    const bool outOfRange = error == std::errc::result_out_of_range || error == std::errc();
    throw std::invalid_argument(std::string(option) + " needs a number" +
                                (outOfRange && end == text.data() + text.size() && !text.empty()
                                     ? " from " + std::to_string(least) + " to " + std::to_string(most)
                                     : "") +
                                ", not \"" + std::string(text) + "\"");
}

}  // namespace Engine
