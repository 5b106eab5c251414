/*
 * Takes web addresses apart and judges whether they keep secrets. Schemes and hosts are compared
 * in lower case. WebAddress splits the text first and unescapes the pieces afterwards, so an
 * escaped "&" or "=" stays part of a name or value.
 */
#include "engine/net/WebAddress.h"

#include <algorithm>
#include <cctype>
#include <cstdint>

#include "engine/base/Text.h"
#include "engine/net/TcpConnection.h"

namespace Engine {
namespace {

/// Changes only the letters A to Z, unlike ToLower.
std::string LowerAscii(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower) {
        if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
    }
    return lower;
}

// The scheme must be given in lower case. A shorter url simply doesn't match.
bool HasScheme(std::string_view url, std::string_view scheme) {
    return LowerAscii(url.substr(0, scheme.size())) == scheme;
}

}  // namespace

bool IsWebAddress(std::string_view url) {
    return HasScheme(url, "https://") || HasScheme(url, "http://");
}

std::string HostOfUrl(std::string_view url) {
    if (!IsWebAddress(url)) return {};
    const size_t begin = url.find("://") + 3;
    std::string host = LowerAscii(url.substr(begin, url.find_first_of("/?#", begin) - begin));
    // Programs interpret these characters in different ways, so the host would be uncertain.
    if (host.find_first_of("@\\ \t\r\n%") != host.npos) return {};
    // Removes the port but not the end of an IPv6 address: "[::1]:8080" becomes "[::1]", while in
    // "[::1]" a bracket follows the last colon, so it stays.
    if (size_t colon = host.rfind(':'); colon != host.npos && host.find(']', colon) == host.npos) host.resize(colon);
    return host;
}

bool KeepsSecrets(std::string_view url) {
    return HasScheme(url, "https://") || IsThisMachine(HostOfUrl(url));
}

std::string UnescapeUrl(std::string_view text) {
    // Expects a hex digit; c | 32 makes letters lower case. "%2F" gives 2 * 16 + 15 = 47, a slash.
    auto digit = [](char c) { return c <= '9' ? c - '0' : (c | 32) - 'a' + 10; };
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        bool escaped = text[i] == '%' && i + 2 < text.size() && std::isxdigit(uint8_t(text[i + 1])) &&
                       std::isxdigit(uint8_t(text[i + 2]));
        result += escaped ? char(digit(text[i + 1]) * 16 + digit(text[i + 2])) : text[i];
        if (escaped) i += 2;
    }
    return ValidUtf8(result);
}

WebAddress::WebAddress(std::string_view url) {
    // Goes first, so that a "?" in the fragment doesn't start a query.
    url = url.substr(0, url.find('#'));
    const size_t scheme = url.find("://");
    const size_t host = scheme == url.npos ? 0 : scheme + 3;
    const size_t question = std::min(url.find('?'), url.size());
    const size_t slash = std::min(url.find('/', host), question);
    path = UnescapeUrl(url.substr(slash, question - slash));
    if (question == url.size()) return;
    for (std::string pair : Split(std::string(url.substr(question + 1)), "&", false)) {
        // Must precede unescaping, or the plus from "%2B" would become a space too.
        std::ranges::replace(pair, '+', ' ');
        const size_t equal = std::min(pair.find('='), pair.size());
        query.emplace_back(UnescapeUrl(pair.substr(0, equal)),
                           UnescapeUrl(pair.substr(std::min(equal + 1, pair.size()))));
    }
}

// The first of several equal names wins. A missing name looks like an empty value. The result
// points into this object.
std::string_view WebAddress::Query(std::string_view name) const {
    const auto found = std::ranges::find(query, name, [](auto& pair) -> auto& { return pair.first; });
    return found == query.end() ? std::string_view() : found->second;
}

}  // namespace Engine
