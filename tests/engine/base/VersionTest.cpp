/*
 * Checks that parsed versions compare by precedence and that malformed texts yield an empty
 * optional.
 */
#include "engine/base/Version.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Version, OrdersByPrecedence) {
    // Numeric parts compare as numbers, so beta.2 precedes beta.11 and 1.2.9 precedes 1.10. A
    // pre-release precedes its release, while a build suffix follows it and takes part in the
    // order.
    const char* ascending[] = {"0.9",           "1-alpha",    "1.0.0-alpha.1", "1.0.0-alpha.beta", "1.0.0-beta.2",
                               "1.0.0-beta.11", "1.0.0-rc.1", "1.0",           "1.0.0+2",          "1.0.0+10",
                               "1.0.0+a",       "1.2.9",      "1.10",          "2.0.0-rc",         "2"};
    for (size_t i = 1; i < std::size(ascending); ++i) {
        EXPECT_LT(*Version::Parse(ascending[i - 1]), *Version::Parse(ascending[i])) << ascending[i];
    }
    EXPECT_EQ(Version::Parse("1.4"), Version::Parse("1.4.0"));
}

TEST(Version, RefusesInvalidTexts) {
    for (auto text : {"", "v1.2", "1.2.3.4", " 1.2", "1.2 ", "1..2", "1.", "1.2.3-", "1.2.3+", "1.2.3-ü", "-1", "1.-2",
                      "99999999999"}) {
        EXPECT_FALSE(Version::Parse(text)) << text;
    }
}
