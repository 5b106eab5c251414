#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

/// Path and parameters of a URL such as "game://host/path?name=value", with percent escapes decoded.
struct WebAddress {
    /// Begins with "/". Empty if the URL has no path.
    std::string path;
    std::vector<std::pair<std::string, std::string>> query;

    explicit WebAddress(std::string_view url);
    /// Returns a parameter's value; empty if there is none.
    std::string_view Query(std::string_view name) const;
};

/// Decodes percent escapes, as EscapeUrl creates them. Replaces bytes that aren't valid UTF-8.
std::string UnescapeUrl(std::string_view text);

}  // namespace Engine
