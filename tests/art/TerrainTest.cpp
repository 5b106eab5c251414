/*
 * Samples small terrains and compares heights, bounds and normals with values worked out from the
 * grid, then checks that the presets stay playable around the center. The terrains come from
 * Small, whose 128 samples per side are built into the indexes below.
 */
#include "art/Terrain.h"

#include <gtest/gtest.h>

#include <cmath>

#include "art/TerrainPaint.h"

using namespace Art;
using namespace Engine;

namespace {
/// Returns a terrain of low resolution, so that the tests stay fast under the sanitizers.
Terrain Small(const char* preset) {
    TerrainRecipe recipe = TerrainRecipe::Preset(preset);
    recipe.resolution = 128;
    return Terrain(recipe);
}
}  // namespace

TEST(Terrain, ReturnsHeightsAtAndBetweenItsSamples) {
    Terrain terrain = Small("archipelago");
    // The first sample lies half a spacing inside the terrain's edge, because the terrain is
    // centered on the origin.
    float spacing = terrain.Spacing(), corner = (spacing - terrain.Recipe().size) / 2;
    float here = terrain.SampleHeight(60, 40), next = terrain.SampleHeight(61, 40);
    float x = corner + 60 * spacing, z = corner + 40 * spacing;
    EXPECT_NEAR(terrain.HeightAt(x, z), here, 0.01f);
    EXPECT_NEAR(terrain.HeightAt(x + spacing / 2, z), (here + next) / 2, 0.05f);
    // Places outside the terrain take the height of the nearest sample, here the last column of
    // the first row.
    EXPECT_EQ(terrain.HeightAt(1e9f, -1e9f), terrain.SampleHeight(127, 0));

    EXPECT_EQ(terrain.Heights()[40 * 128 + 60], here);
    EXPECT_NEAR(terrain.SampleArea().x, corner, 0.01f);
    EXPECT_NEAR(terrain.SampleArea().Right(), -corner, 0.01f);

    // The arguments are fractions of the side: 0.25 * 128 is column 32, 0.5 * 128 is row 64, and
    // 0.125 * 128 makes 16 samples each way.
    Bounds cell = terrain.BoundsOf(0.25f, 0.5f, 0.125f, 0.125f);
    for (int row = 64; row < 80; ++row) {
        for (int column = 32; column < 48; ++column) {
            EXPECT_LE(terrain.SampleHeight(column, row), cell.Max().y + 0.01f);
            EXPECT_GE(terrain.SampleHeight(column, row), cell.Min().y - 0.01f);
        }
    }
    EXPECT_NEAR(cell.Min().x, -terrain.Recipe().size / 4, 0.01f);
}

TEST(Terrain, NormalsPointUpTheSlope) {
    Terrain terrain = Small("volcano");
    // The ground falls away from the volcano's crater to the north and to the south.
    Vector2 cone = terrain.Recipe().conePlace;
    // A normal leans downhill, so its z has the sign of the side on which the ground falls away.
    EXPECT_GT(terrain.NormalAt(cone.x, cone.y + 1500).z, 0.1f);
    EXPECT_LT(terrain.NormalAt(cone.x, cone.y - 1500).z, -0.1f);
    EXPECT_NEAR(Length(terrain.NormalAt(900, 700)), 1, 1e-5f);
}

TEST(Terrain, LeavesRoomToFlyInTheBattleZone) {
    for (const char* preset : {"archipelago", "desert", "volcano"}) {
        Terrain terrain = Small(preset);
        int inZone = 0, low = 0, relief = 0;
        for (float z = -6000; z <= 6000; z += 200) {
            for (float x = -6000; x <= 6000; x += 200) {
                if (x * x + z * z > 6000.0f * 6000) continue;
                float height = terrain.HeightAt(x, z);
                EXPECT_LT(height, 1400) << preset;
                ++inZone;
                // Heights between 120 and 250 count both as low and as relief, so the two shares
                // may overlap.
                low += height < 250;
                relief += height > 120;
            }
        }
        EXPECT_GT(low, inZone / 2) << preset;
        EXPECT_GT(relief, inZone / 12) << preset;
    }
}
