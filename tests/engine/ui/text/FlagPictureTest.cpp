/*
 * Checks the drawn flags against the game's collection, whose path is relative to the working
 * directory. Every listed name except the default must give a picture with pixels of its own,
 * centred and as large as its frame allows. Unknown names give none.
 */
#include "engine/ui/text/FlagPicture.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/base/Files.h"
#include "engine/base/Json.h"

using namespace Engine;

TEST(FlagPicture, EveryCountryHasAFlagOfItsOwn) {
    constexpr int Height = 40;
    std::set<std::vector<uint32_t>> seen;
    const Json collection = ParseJson(ReadFile("content/collections/flags.json").value());
    for (const Json& flag : collection["flags"]) {
        const std::string name = flag["sprite"];
        if (name == "Flags/default") continue;
        const auto picture = FlagPicture(name, Height);
        ASSERT_TRUE(picture) << name;
        ASSERT_EQ(picture->width, Height * 3 / 2) << name;
        // Inserting fails if another name has already given the same pixels.
        EXPECT_TRUE(seen.insert(picture->pixels).second) << name;
        // The flag is in the middle and touches two opposite edges.
        int left = 100, right = 0, bottom = 100, top = 0;
        for (int y = 0; y < Height; ++y) {
            for (int x = 0; x < picture->width; ++x) {
                // The top byte is the opacity, so faint pixels at the edges don't count. If no
                // pixel counted, the starting values would fail the checks below: 100 is far from
                // 60 - 0.
                if (picture->At(x, y) >> 24 < 0x40) continue;
                left = std::min(left, x), right = std::max(right, x + 1);
                bottom = std::min(bottom, y), top = std::max(top, y + 1);
            }
        }
        EXPECT_NEAR(left, picture->width - right, 1) << name;
        EXPECT_NEAR(bottom, Height - top, 1) << name;
        EXPECT_LE(std::min(left, bottom), 1) << name;
    }
    for (const char* name : {"Flags/default", "Flags/fr", "FR", ""}) EXPECT_FALSE(FlagPicture(name, 8)) << name;
}
