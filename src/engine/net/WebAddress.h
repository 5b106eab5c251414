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

/// Returns true if the URL begins with http:// or https://, ignoring case.
bool IsWebAddress(std::string_view url);
/// Returns the host in lower case, without the port. Empty if the URL isn't a valid web address, or if it contains a
/// user name: programs disagree on where that ends.
std::string HostOfUrl(std::string_view url);
/// Returns true if passwords may be sent to this URL, because it uses TLS or leads to this machine.
bool KeepsSecrets(std::string_view url);

/// Decodes percent escapes, as EscapeUrl creates them. Replaces bytes that aren't valid UTF-8.
std::string UnescapeUrl(std::string_view text);

}  // namespace Engine
