#pragma once

#include <string>
#include <string_view>

namespace Html {

/// Functions for parsing and writing HTML text.
class HtmlUtils {
public:
    /// True for elements without content and end tag, such as "br". The name must be in lower case.
    static bool IsSingleTag(std::string_view name);
    /// Replaces character references such as "&eacute;" and "&#65;". Unknown names stay unchanged. Numbers without a
    /// character, such as "&#0;", are removed.
    static std::string DecodeHtml(std::string_view text);
    static std::string EncodeHtml(std::string_view text);
};

}  // namespace Html
