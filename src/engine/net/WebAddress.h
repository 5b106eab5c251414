#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

/// What stands behind the host of an address, without its escapes: "game://host/path?name=value".
struct WebAddress {
    /// Begins with "/"; empty for an address that has none.
    std::string path;
    std::vector<std::pair<std::string, std::string>> query;

    explicit WebAddress(std::string_view url);
    /// Empty when there is none.
    std::string_view Query(std::string_view name) const;
};

/// Undoes EscapeUrl. Bytes that are no text are replaced.
std::string UnescapeUrl(std::string_view text);

}  // namespace Engine
