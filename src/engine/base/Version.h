#pragma once

#include <compare>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// A semantic version such as 1.42.0 or 1.4-rc.1+77. Minor and patch may be left out. Versions are compared by the
/// rules of semantic versioning; if these make no difference, by the build part.
struct Version {
    int major = 0, minor = 0, patch = 0;
    std::string preRelease, build;

    static std::optional<Version> Parse(std::string_view text);

    friend std::strong_ordering operator<=>(const Version& a, const Version& b);
    friend bool operator==(const Version& a, const Version& b) { return (a <=> b) == 0; }
};

}  // namespace Engine
