/*
 * Keeps a handler for each option; Parse walks the arguments once and calls the handlers from left
 * to right, so a repeated option overwrites its earlier value. Option texts and target variables
 * aren't copied, so they must live until Parse is done.
 */
#include "engine/base/CommandLine.h"

namespace Engine {

void CommandLine::Add(std::string_view option, bool& flag) {
    options[option] = {false, [&flag](const std::string&) { flag = true; }};
}
void CommandLine::Add(std::string_view option, std::string& value) {
    Add(option, [&value](const std::string& text) { value = text; });
}
void CommandLine::Add(std::string_view option, std::filesystem::path& value) {
    Add(option, [&value](const std::string& text) { value = text; });
}
void CommandLine::Add(std::string_view option, Handler handler) {
    options[option] = {true, std::move(handler)};
}

void CommandLine::Parse(int argc, const char* const* argv) const {
    for (int i = 1; i < argc; ++i) {
        const std::string argument = argv[i];
        const auto option = options.find(argument);
        if (option != options.end()) {
            const bool isMissing = option->second.hasValue && i + 1 == argc;
            if (isMissing) throw std::invalid_argument(argument + " needs a value");
            // Takes the next argument as it stands, even if it begins with "-", so "-3" can be a
            // value.
            option->second.handler(option->second.hasValue ? argv[++i] : "");
        } else if (others && !argument.starts_with('-')) {
            others(argument);
        } else {
            throw std::invalid_argument("Unknown option " + argument);
        }
    }
}

}  // namespace Engine
