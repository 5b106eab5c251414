/*
 * Checks that hex digits and color names turn into the expected packed values, and that malformed
 * text gives an empty result without an exception.
 */
#include "platform/services/popups/page/HtmlColor.h"

#include <gtest/gtest.h>

#include "engine/base/Picture.h"

using namespace Harrowen::Platform::Popups;

TEST(HtmlColorTest, ReadsDigitsAndNames) {
    // The packed value holds red in its lowest byte and alpha in its highest, so #102030 becomes
    // FF302010. Short forms double each digit: f80 is read as ff8800.
    const std::pair<const char*, uint32_t> cases[] = {{"#f80", 0xFF0088FF},    {"#F808", 0x880088FF},
                                                      {"#102030", 0xFF302010}, {"#10203040", 0x40302010},
                                                      {"Red", 0xFF0000FF},     {"white", 0xFFFFFFFF}};
    for (const auto& [text, color] : cases) EXPECT_EQ(Engine::PackColor(ParseHtmlColor(text).value()), color) << text;
    // The text with the minus sign has eight characters after the #, a valid length, so the
    // characters themselves have to be checked too.
    for (const char* text : {"", "#", "#12", "#12345", "#ggg", "#-1234567", "mauve-ish"}) {
        EXPECT_FALSE(ParseHtmlColor(text)) << text;
    }
}
