/*
 * Checks the values of ready-made curves, the clamping outside their ends and the way through JSON
 * and back.
 */
#include "engine/base/Curve.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Curve, InterpolatesSmoothlyThroughItsPoints) {
    EXPECT_FLOAT_EQ(Curve::Line().At(0.3f), 0.3f);
    EXPECT_FLOAT_EQ(Curve::Line().At(-1), 0);
    EXPECT_FLOAT_EQ(Curve::Line().At(7), 1);
    // Smoothstep gives 3 * 0.0625 - 2 * 0.015625 = 0.15625.
    EXPECT_FLOAT_EQ(Curve::EaseInOut().At(0.25f), 0.15625f);
    EXPECT_FLOAT_EQ(Curve::Constant(3).At(9), 3);
    EXPECT_FLOAT_EQ(Curve().At(1), 0);

    auto smooth = FromJson<Curve>("[[0, 0], [1, 10], [2, 10], [3, 0]]");
    // A simple spline would overshoot 10 between the two equal points; this one must not.
    for (float time = 0; time <= 3; time += 0.05f) {
        EXPECT_GE(smooth.At(time), -1e-4f) << time;
        EXPECT_LE(smooth.At(time), 10.0001f) << time;
    }
    EXPECT_FLOAT_EQ(smooth.At(1), 10);
    EXPECT_EQ(FromJson<Curve>(ToJson(smooth)), smooth);
    EXPECT_THROW(FromJson<Curve>("[[0, 0], [1, 1, 0, 0]]"), JsonError);
}
