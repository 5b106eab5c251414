#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace Harrowen::Logging {

class Sanitizer {
public:
    /// Turns any text into a format string for the given number of arguments. The first placeholders become {0}, {1}
    /// and so on, whatever their names are; all other braces are escaped.
    static std::string Sanitize(std::string_view text, size_t arguments);
};

}  // namespace Harrowen::Logging
