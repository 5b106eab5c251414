/*
 * Parses semantic versions and puts them in order. Parse consumes its text from the front through
 * small Take functions, each of which removes what it has read, and accepts the text only if
 * nothing is left over. The comparison goes from the numbers to the pre-release part and then to
 * the build part.
 */
#include "engine/base/Version.h"

#include <algorithm>
#include <charconv>
#include <tuple>

namespace Engine {
namespace {

constexpr std::string_view Digits = "0123456789";

bool TakeVersionNumber(std::string_view& text, int& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The error is tested first, because an empty text has no first character. A number too large
    // for int fails here too.
    if (error != std::errc() || text[0] == '-') return false;
    text.remove_prefix(size_t(end - text.data()));
    return true;
}

/// Reads an optional part that begins with the mark. Returns false if nothing follows the mark.
bool TakePart(std::string_view& text, char mark, std::string& part) {
    if (!text.starts_with(mark)) return true;
    text.remove_prefix(1);
    size_t length = std::min(text.find_first_not_of("0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz-."),
                             text.size());
    part = text.substr(0, length);
    text.remove_prefix(length);
    return length > 0;
}

std::string_view TakeIdentifier(std::string_view& list) {
    size_t end = std::min(list.find('.'), list.size());
    std::string_view identifier = list.substr(0, end);
    // Skips the dot as well, if there is one: "rc.1" gives "rc" and leaves "1".
    list.remove_prefix(std::min(end + 1, list.size()));
    return identifier;
}

std::strong_ordering CompareIdentifiers(std::string_view a, std::string_view b) {
    while (!a.empty() && !b.empty()) {
        std::string_view x = TakeIdentifier(a), y = TakeIdentifier(b);
        bool xIsText = x.empty() || x.find_first_not_of(Digits) != x.npos;
        bool yIsText = y.empty() || y.find_first_not_of(Digits) != y.npos;
        // A number sorts below a text, since false is less than true.
        if (xIsText != yIsText) return xIsText <=> yIsText;
        if (!xIsText) {  // compares numbers of any length without converting them
            x.remove_prefix(std::min(x.find_first_not_of('0'), x.size()));
            y.remove_prefix(std::min(y.find_first_not_of('0'), y.size()));
            // Without leading zeros, the longer number is the larger one: "rc.2" comes before
            // "rc.10". Numbers of equal length compare correctly as text.
            if (x.size() != y.size()) return x.size() <=> y.size();
        }
        if (x != y) return x <=> y;
    }
    // If one list has run out, the longer one is higher: "rc" comes before "rc.1".
    return b.empty() <=> a.empty();
}

}  // namespace

std::optional<Version> Version::Parse(std::string_view text) {
    Version version;
    if (!TakeVersionNumber(text, version.major)) return std::nullopt;
    for (int* number : {&version.minor, &version.patch}) {
        if (!text.starts_with('.')) break;
        text.remove_prefix(1);
        if (!TakeVersionNumber(text, *number)) return std::nullopt;
    }
    bool parts = TakePart(text, '-', version.preRelease) && TakePart(text, '+', version.build);
    if (!parts || !text.empty()) return std::nullopt;
    return version;
}

std::strong_ordering operator<=>(const Version& a, const Version& b) {
    auto order = std::tie(a.major, a.minor, a.patch) <=> std::tie(b.major, b.minor, b.patch);
    if (order != 0) return order;
    // A release is higher than its own pre-releases: 1.4 comes after 1.4-rc.1.
    if (a.preRelease.empty() != b.preRelease.empty()) return a.preRelease.empty() <=> b.preRelease.empty();
    order = CompareIdentifiers(a.preRelease, b.preRelease);
    return order != 0 ? order : CompareIdentifiers(a.build, b.build);
}

}  // namespace Engine
