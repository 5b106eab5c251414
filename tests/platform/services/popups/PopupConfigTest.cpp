/*
 * Checks how size and position texts become numbers for a screen of 1080 by 1920.
 */
#include "platform/services/popups/PopupConfig.h"

#include <gtest/gtest.h>

using namespace Harrowen::Platform::Popups;

TEST(PopupConfigTest, ReadsLengths) {
    const auto parse = [](const char* raw) { return SizeConfig::ParseSize(raw, 1080, 1920); };
    EXPECT_EQ(parse("50%"), (SizeLength{LengthType::Percentage, 0.5f}));
    // Half of the width 1080 is 540, and a tenth of the height 1920 is 192.
    EXPECT_EQ(parse("50vw"), (SizeLength{LengthType::Fixed, 540}));
    EXPECT_EQ(parse("10vh"), (SizeLength{LengthType::Fixed, 192}));
    for (const char* unusable : {"", " ", "200px", "auto"}) EXPECT_EQ(parse(unusable), SizeLength()) << unusable;
    // Without a usable screen width, vw gives the default length.
    EXPECT_EQ(SizeConfig::ParseSize("50vw", -1, 1920), SizeLength());
    // A percent sign without a number throws instead of giving the default.
    EXPECT_THROW(parse("abc%"), std::invalid_argument);

    const PositionConfig::Place place = PositionConfig{"12.5%", ""}.GetPosition();
    EXPECT_EQ(place.x, 0.125f);
    // An empty coordinate becomes -1.
    EXPECT_EQ(place.y, -1);
    EXPECT_THROW((PositionConfig{"10px", ""}.GetPosition()), std::invalid_argument);
}
