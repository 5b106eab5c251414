/*
 * Converts the text of a command-line argument to the requested integer type and throws
 * std::invalid_argument with a message naming the option if it can't.
 */
#include "engine/base/NumberArgument.h"

#include <cstdint>

#include <gmock/gmock.h>

using Engine::NumberArgument;

TEST(NumberArgument, ParsesIntegersAndExplainsErrors) {
    EXPECT_EQ(NumberArgument<uint16_t>("65535", "--port"), 65535);
    EXPECT_EQ(NumberArgument<int>("-3", "--frames"), -3);
    // The range is mentioned just for 70000, a proper number that is too large. For an unsigned
    // type, "-1" counts as no number at all.
    const std::pair<const char*, const char*> wrong[] = {
        {"", "--port needs a number, not \"\""},
        {"x", "--port needs a number, not \"x\""},
        {"80x", "--port needs a number, not \"80x\""},
        {"-1", "--port needs a number, not \"-1\""},
        {"70000", "--port needs a number from 0 to 65535, not \"70000\""},
    };
    for (auto& [text, message] : wrong) {
        try {
            NumberArgument<uint16_t>(text, "--port");
            ADD_FAILURE() << text;
        } catch (const std::invalid_argument& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}
