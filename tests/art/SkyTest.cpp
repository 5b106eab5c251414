/*
 * Checks painted skies and cloud volumes through properties that hold for a whole picture, such as
 * matching edges, rather than against stored images. The sky tests set wisps and banks to zero, so
 * that their comparisons see the bare sky.
 */
#include "art/Sky.h"

#include <gtest/gtest.h>

#include "art/CloudField.h"

using namespace Art;
using namespace Engine;

TEST(Sky, ShowsTheSunWhereItStands) {
    for (const char* preset : {"day", "sunset", "night"}) {
        SkyRecipe recipe = SkyRecipe::Preset(preset);
        recipe.wisps = recipe.banks = 0;
        Vector3 sun = recipe.SunDirection();
        EXPECT_EQ(PackColor(SkyColor(recipe, sun)), PackColor(recipe.sun)) << preset;
        // The mirrored direction has the same height but lies on the opposite side, so a color
        // that depended on height alone would fail here.
        EXPECT_NE(PackColor(SkyColor(recipe, {-sun.x, sun.y, -sun.z})), PackColor(recipe.sun)) << preset;
    }
}

TEST(Sky, FacesMeetAtTheirEdges) {
    constexpr int Side = 64;
    SkyRecipe recipe = SkyRecipe::Preset("sunset");
    recipe.wisps = recipe.banks = 0;
    auto faces = PaintSky(recipe, Side);
    // Compares three channels of 8 bits and leaves out the top one. The pixels are neighbours
    // rather than the same point, hence the tolerance of 14.
    auto close = [](uint32_t a, uint32_t b) {
        for (int shift = 0; shift < 24; shift += 8) {
            EXPECT_NEAR(int(a >> shift & 255), int(b >> shift & 255), 14);
        }
    };
    for (int i = 0; i < Side; ++i) {
        close(faces[4].At(Side - 1, i), faces[0].At(0, i));             // forward and right
        close(faces[0].At(Side - 1, i), faces[5].At(0, i));             // right and back
        close(faces[5].At(Side - 1, i), faces[1].At(0, i));             // back and left
        close(faces[2].At(i, Side - 1), faces[4].At(i, 0));             // up and forward
        close(faces[3].At(i, 0), faces[4].At(i, Side - 1));             // down and forward
        // These two edges run in opposite directions: row 0 of the upper face meets column 63 of
        // the right face.
        close(faces[2].At(Side - 1, i), faces[0].At(Side - 1 - i, 0));  // up and right
    }
}

TEST(CloudField, IsClearAtTheBorderAndItsTablesAgree) {
    CloudRecipe recipe;
    recipe.columns = recipe.rows = 48;
    recipe.layers = 16;
    CloudField field(recipe);
    auto bits = field.InsideBits();
    auto distances = field.SurfaceDistances();
    size_t inside = 0, i = 0;
    for (int z = 0; z < 48; ++z) {
        for (int y = 0; y < 16; ++y) {
            for (int x = 0; x < 48; ++x, ++i) {
                bool border = x % 47 == 0 || y % 15 == 0 || z % 47 == 0, dense = field.Density()[i] >= 128;
                ASSERT_TRUE(!border || field.Density()[i] == 0);
                // Bits are packed from the lowest up: cell 10 is bit 2 of byte 1.
                ASSERT_EQ(bits[i / 8] >> (i % 8) & 1, dense);
                ASSERT_EQ(distances[i] >> 15, dense);  // The top bit is the sign of a 16-bit float.
                inside += dense;
            }
        }
    }
    EXPECT_GT(inside, i / 100);
    EXPECT_LT(inside, i / 5);
}
