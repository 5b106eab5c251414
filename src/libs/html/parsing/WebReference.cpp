/*
 * Takes web addresses apart and combines a page's address with a link found in it. Split does the
 * cutting, and the other functions build on its parts and return strings of their own.
 * ResolveReference takes the parts that a link lacks from the base, in the order scheme, host,
 * path and query. A combined path then goes through WithoutDots. Nothing is kept between calls.
 */
#include "libs/html/parsing/WebReference.h"

#include <algorithm>
#include <vector>

#include "engine/base/Text.h"

namespace Html {
namespace {

// The parts are views into the text given to Split, so that text must outlive them.
struct AddressParts {
    /// Parts as written in the address, such as "https:" and "//host:80".
    std::string_view scheme, host, path, query;
};

AddressParts Split(std::string_view address) {
    AddressParts parts;
    address = address.substr(0, address.find('#'));
    // A colon ends a scheme only if it comes before the first slash or question mark. In "/a:b" it
    // belongs to the path.
    const size_t colon = address.find_first_of(":/?");
    if (colon != address.npos && colon > 0 && address[colon] == ':') {
        parts.scheme = address.substr(0, colon + 1);
        address.remove_prefix(colon + 1);
    }
    if (address.starts_with("//")) {
        parts.host = address.substr(0, address.find_first_of("/?", 2));
        address.remove_prefix(parts.host.size());
    }
    parts.path = address.substr(0, address.find('?'));
    parts.query = address.substr(parts.path.size());
    return parts;
}

std::string WithoutDots(std::string_view path) {
    std::vector<std::string_view> kept;
    bool endsInFolder = false;
    for (size_t begin = 0; begin < path.size();) {  // the path begins with a slash
        const size_t end = std::min(path.find('/', begin + 1), path.size());
        const std::string_view part = path.substr(begin, end - begin);
        endsInFolder = part == "/." || part == "/..";
        // At the top, ".." has nothing to remove and is dropped: "/../a" becomes "/a".
        if (part == "/.." && !kept.empty()) kept.pop_back();
        if (!endsInFolder) kept.push_back(part);
        begin = end;
    }
    std::string result;
    for (std::string_view part : kept) result += part;
    // A path that ends in a dot part names a folder and keeps its final slash: "/a/b/.." becomes
    // "/a/".
    return endsInFolder || result.empty() ? result + "/" : result;
}

}  // namespace

std::string SchemeOf(std::string_view address) {
    const std::string_view scheme = Split(address).scheme;
    return Engine::ToLower(scheme.substr(0, scheme.empty() ? 0 : scheme.size() - 1));
}

std::string HostOf(std::string_view address) {
    std::string_view host = Split(address).host;
    if (host.empty()) return {};
    host.remove_prefix(std::min(host.size(), host.rfind('@') == host.npos ? 2 : host.rfind('@') + 1));
    return std::string(host.substr(0, host.rfind(':')));
}

std::string PathOf(std::string_view address) {
    return std::string(Split(address).path);
}

bool IsWebAddress(std::string_view address) {
    const std::string scheme = SchemeOf(address);
    return (scheme == "http" || scheme == "https") && !HostOf(address).empty();
}

std::string ResolveReference(std::string_view base, std::string_view written) {
    const std::string trimmed = Engine::Trim(written);
    const std::string_view reference = trimmed;
    const AddressParts from = Split(base), to = Split(reference);
    if (!to.scheme.empty() || base.empty()) return trimmed;
    // Split drops the fragment, so it is taken from the link here and added again at the end.
    const std::string anchor(reference.substr(std::min(reference.find('#'), reference.size())));
    std::string start(from.scheme);
    if (!to.host.empty()) return start + trimmed;
    start += from.host;
    if (to.path.empty()) {
        return start + std::string(from.path) + std::string(to.query.empty() ? from.query : to.query) + anchor;
    }
    // Keeps the base path up to its last slash. For "/x/y" and the link "../z" that gives
    // "/x/../z", which becomes "/z".
    const size_t folder = from.path.rfind('/');
    std::string path = to.path.starts_with('/') ? "" : std::string(from.path.substr(0, folder + 1));
    if (folder == from.path.npos && path.empty() && !to.path.starts_with('/')) path = "/";
    return start + WithoutDots(path + std::string(to.path)) + std::string(to.query) + anchor;
}

}  // namespace Html
