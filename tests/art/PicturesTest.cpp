/*
 * Checks the painter's shapes and transforms first, then the pictures drawn with a name and a
 * height. Pixels hold red in the lowest byte and opacity in the highest, so most tests shift by 24
 * to ask whether something was painted. The names are tested from both sides: known ones must
 * differ from each other, and unknown or malformed ones must still give a picture of the right
 * height.
 */
#include "art/Pictures.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/generate/Painter.h"

using namespace Art;
using namespace Engine;

TEST(Painter, CoversAShapeUpToItsEdge) {
    Painter painter(100, 100);
    // A box is given by its centre and its full size, so this one covers x from 30 to 70 and y
    // from 40 to 60. Pixel (31, 41) is just inside and (50, 38) just outside.
    painter.Paint({1, 0, 0, 1}).Box({50, 50}, {40, 20});
    EXPECT_EQ(painter.picture.At(50, 50), 0xFF0000FFu);
    EXPECT_EQ(painter.picture.At(31, 41), 0xFF0000FFu);
    EXPECT_EQ(painter.picture.At(50, 38) >> 24, 0u);
    // Cutting makes pixels transparent again. The pixel at (40, 50) is 10 away from the centre,
    // outside the radius of 5, and stays opaque.
    painter.Cut().Circle({50, 50}, 5);
    EXPECT_EQ(painter.picture.At(50, 50) >> 24, 0u);
    EXPECT_EQ(painter.picture.At(40, 50) >> 24, 255u);
}

TEST(Painter, TurnsClockwiseAndNestsTransforms) {
    Painter painter(100, 100);
    // The box lies 40 from the centre along y. A turn by 90 moves it to 40 along x, so it appears
    // at (90, 50).
    painter.Paint(Color::White).Place({50, 50}, 1, 90).Box({50, 90}, {10, 10});
    EXPECT_EQ(painter.picture.At(90, 50) >> 24, 255u);
    // Shrinks the whole canvas to half its size around (25, 25). Place moves the inner centre to
    // (50, 100), which ends up at (25, 25 + 50 / 2) = (25, 50).
    painter.Within({25, 25}, 0.5f, 0, [](Painter& in) {
        in.Place({50, 100}).Circle({50, 50}, 10);
        // A new Place replaces the one before instead of adding to it, so this circle lands at (0,
        // 25) with a radius of 5.
        in.Place().Circle({0, 50}, 10);
    });
    EXPECT_EQ(painter.picture.At(25, 50) >> 24, 255u);
    EXPECT_EQ(painter.picture.At(1, 25) >> 24, 255u);
    EXPECT_EQ(painter.picture.At(25, 25) >> 24, 0u);
}

TEST(Pictures, EveryNameHasAPictureOfItsOwn) {
    std::map<std::vector<uint32_t>, std::string> seen;
    for (const std::string& name : PictureNames()) {
        Picture picture = DrawPicture(name, 40);
        ASSERT_EQ(picture.height, 40) << name;
        size_t shown = 0;
        // Counts pixels that are more than half opaque, so an empty or barely visible picture
        // fails.
        for (uint32_t pixel : picture.pixels) shown += pixel >> 24 > 127;
        EXPECT_GT(shown, 60u) << name;
        // The pixels are the key: if they were seen before, nothing is added and the entry still
        // holds the earlier name.
        auto [other, added] = seen.emplace(picture.pixels, name);
        // These pairs may look the same, because they are one thing with two names.
        static const std::map<std::string, std::string> Twins{{"missile_default", "icon-missile"},
                                                              {"symbol-2", "icon-aircraft"},
                                                              {"symbol-3", "icon-death"},
                                                              {"symbol-21", "icon-heart"}};
        // The table works in one direction only: its key must be the name that comes later in
        // PictureNames.
        auto twin = Twins.find(name);
        EXPECT_TRUE(added || (twin != Twins.end() && twin->second == other->second))
            << name << " and " << other->second;
    }
}

TEST(Pictures, ReturnsAPictureForAnyName) {
    Picture unknown = DrawPicture("no such thing", 32);
    // The empty name and an unknown one share the same substitute picture.
    EXPECT_EQ(DrawPicture("", 32), unknown);
    // A name with an unknown ending falls back to the picture of its beginning. The next check
    // makes sure that this isn't just the substitute.
    EXPECT_EQ(DrawPicture("missile_fast_3", 32), DrawPicture("missile_fast", 32));
    EXPECT_NE(DrawPicture("missile_fast_3", 32), unknown);
    EXPECT_EQ(DrawPicture("Flags/??", 20), DrawPicture("Flags/default", 20));
    EXPECT_NE(DrawPicture("decal-a", 32), DrawPicture("decal-b", 32));
    EXPECT_NE(DrawPicture("Ranks/Grade3", 32), DrawPicture("Ranks/Grade4", 32));
    // Prefixes without a number, with one too large for an int or with a letter instead must not
    // stop the drawing.
    for (const char* name :
         {"shape-", "shape-99999999999", "symbol-0", "symbol-x", "Ranks/", "decal-", "background-"}) {
        EXPECT_EQ(DrawPicture(name, 8).height, 8) << name;
    }
    // A negative size is raised to 1.
    EXPECT_EQ(DrawPicture("icon-soft", -5).height, 1);
}

TEST(Pictures, PaintJobsRepeatWithoutASeam) {
    for (const char* name : {"paintjob-4", "paintjob-5", "paintjob-2"}) {
        Picture tile = DrawPicture(name, 128);
        // Pixels on both sides of the seam may differ no more than neighbours in the middle.
        auto difference = [&](int x, int next) {
            int sum = 0;
            for (int y = 0; y < 128; ++y) {
                sum += std::abs(int(tile.At(x, y) & 255) - int(tile.At(next, y) & 255));
                sum += std::abs(int(tile.At(y, x) & 255) - int(tile.At(y, next) & 255));
            }
            return sum;
        };
        int most = 0;
        for (int x = 0; x < 127; ++x) most = std::max(most, difference(x, x + 1));
        // Column 127 meets column 0 when the tile repeats. If the strongest step inside is 400,
        // the seam may reach 600.
        EXPECT_LE(difference(127, 0), most + most / 2) << name;
    }
}

TEST(Pictures, ShowAircraftAndMaps) {
    Picture jet = DrawPicture("titan_Thumbnail", 40);
    // The height of 40 gives a width of 64 for a thumbnail, while the map below is square.
    EXPECT_EQ(jet.width, 64);
    EXPECT_EQ(jet.At(0, 0) >> 24, 0u);
    EXPECT_EQ(jet.At(32, 20) >> 24, 255u);
    EXPECT_NE(jet, DrawPicture("manta_Thumbnail", 40));
    Picture map = DrawPicture("MapTexture_archipelago_payload", 48);
    EXPECT_EQ(map.width, 48);
    // The mode at the end of the name makes no difference to the picture, but the map does.
    EXPECT_EQ(map, DrawPicture("MapTexture_archipelago_skirmish", 48));
    EXPECT_NE(map, DrawPicture("MapTexture_volcano_payload", 48));
}
