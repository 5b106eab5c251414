#pragma once

#include <string>
#include <string_view>

namespace Html {

/// What all readers and writers of HTML text need.
class HtmlUtils {
public:
    /// Elements that have no content, such as "br". The name is in lower case.
    static bool IsSingleTag(std::string_view name);
    /// Replaces references such as "&eacute;" and "&#65;" by their characters. Unknown ones stay.
    static std::string DecodeHtml(std::string_view text);
    static std::string EncodeHtml(std::string_view text);
};

}  // namespace Html
