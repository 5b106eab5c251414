#pragma once

#include <charconv>
#include <concepts>
#include <filesystem>
#include <functional>
#include <limits>
#include <map>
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

/// Reads the options of a program. Add each option with the variable that it sets, then call Parse.
class CommandLine {
public:
    using Handler = std::function<void(const std::string& value)>;

    /// Adds an option without a value. If it is given, the flag becomes true.
    void Add(std::string_view option, bool& flag);
    void Add(std::string_view option, std::string& value);
    void Add(std::string_view option, std::filesystem::path& value);
    template <std::integral Number>
    void Add(std::string_view option, Number& value) {
        Add(option, [option, &value](const std::string& text) { value = NumberArgument<Number>(text, option); });
    }
    /// Adds an option whose value needs more than a variable. The handler may throw std::invalid_argument.
    void Add(std::string_view option, Handler handler);
    /// Sets the handler for arguments that don't begin with "-". Without it, they are mistakes.
    void AddOthers(Handler handler) { others = std::move(handler); }

    /// Sets the variables in the order of the arguments. Throws std::invalid_argument, with a message for the user, if
    /// an option is unknown, or if its value is missing or invalid.
    void Parse(int argc, const char* const* argv) const;

private:
    struct Option {
        bool hasValue;
        Handler handler;
    };
    std::map<std::string_view, Option> options;
    Handler others;
};

}  // namespace Engine
