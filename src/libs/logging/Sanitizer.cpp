/*
 * Numbers placeholders from left to right until the arguments run out and doubles other braces:
 * with one argument, "{id}: {reason}" becomes "{0}: {{reason}}".
 */
#include "libs/logging/Sanitizer.h"

namespace Harrowen::Logging {

std::string Sanitizer::Sanitize(std::string_view text, size_t arguments) {
    std::string format;
    size_t number = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '{' && number < arguments) {
            size_t end = text.find_first_of("}\n", i);
            // A brace that isn't closed on its own line is escaped and uses up no argument.
            if (end != text.npos && text[end] == '}') {
                format += "{" + std::to_string(number++) + "}";
                i = end;
                continue;
            }
        }
        format += text[i];
        if (text[i] == '{' || text[i] == '}') format += text[i];
    }
    return format;
}

}  // namespace Harrowen::Logging
