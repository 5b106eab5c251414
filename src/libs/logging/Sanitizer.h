#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace Harrowen::Logging {

class Sanitizer {
public:
    /// Makes any text a format for so many arguments: the first placeholders, whatever is written in them, become {0},
    /// {1}, …; all other braces are doubled, so that they come out as they stand.
    static std::string Sanitize(std::string_view text, size_t arguments);
};

}  // namespace Harrowen::Logging
