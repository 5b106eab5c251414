/*
 * Checks that the claims are read from the middle one of three parts separated by dots, and that a
 * wrong shape or a payload other than a JSON object gives nothing.
 */
#include "platform/core/utilities/JWTHelper.h"

#include <gtest/gtest.h>

#include "engine/base/Crypto.h"
#include "platform/core/Support.h"

using Harrowen::Platform::DecodeTokenPayload;

TEST(JWTHelper, ReadsClaimsOnlyFromValidTokens) {
    Engine::World world;
    const auto logger = Support::QuietLogger();
    auto token = [](const std::string& payload) { return "h." + Engine::Base64(payload) + ".s"; };
    EXPECT_EQ(DecodeTokenPayload(token(R"({"sub": "me"})"), logger)->at("sub"), "me");
    // The hyphen belongs to the URL-safe Base64 alphabet and the padding is left out.
    EXPECT_EQ(DecodeTokenPayload("h.eyJzdWIiOiJ-In0.s", logger)->at("sub"), "~");
    for (const std::string& wrong : {std::string(), std::string("a.b"), std::string("a..c"), std::string("a.b.c.d"),
                                     std::string("a.?.c"), token("[1]"), token("null"), token("{")}) {
        EXPECT_FALSE(DecodeTokenPayload(wrong, logger)) << wrong;
    }
}
