/*
 * Fixes the conventions of the vector, quaternion and matrix functions and the behaviour of the
 * random numbers. Angles are in degrees, and Right, Up and Forward are the axes against which
 * directions are checked. Many checks rotate a vector and compare where it ends up, because
 * different quaternions or angles can describe the same rotation. Random inputs come from fixed
 * seeds, so a failure can be repeated.
 */
#include "engine/base/Math.h"

#include <gtest/gtest.h>

#include "engine/base/Random.h"

using namespace Engine;

namespace {
// Compares by distance, since rounding makes exact equality too strict, and prints both vectors if
// they differ.
testing::AssertionResult Near(Vector3 a, Vector3 b, float tolerance = 1e-5f) {
    if (Distance(a, b) <= tolerance) return testing::AssertionSuccess();
    return testing::AssertionFailure() << a.x << ", " << a.y << ", " << a.z << " is not " << b.x << ", " << b.y << ", "
                                       << b.z;
}
const Vector3 Right = Vector3::Right, Up = Vector3::Up, Forward = Vector3::Forward;
}  // namespace

TEST(Math, PositiveAnglesPitchDownYawRightAndRollLeft) {
    EXPECT_TRUE(Near(Quaternion::AngleAxis(90, Right) * Forward, -Up)) << "lowers the nose";
    EXPECT_TRUE(Near(Quaternion::AngleAxis(90, Up) * Forward, Right)) << "turns right";
    EXPECT_TRUE(Near(Quaternion::AngleAxis(90, Forward) * -Right, -Up)) << "lowers the left wing";
    EXPECT_TRUE(Near(Cross(Right, Up), Forward));

    Quaternion pitch = Quaternion::AngleAxis(30, Right), yaw = Quaternion::AngleAxis(40, Up);
    EXPECT_TRUE(Near((yaw * pitch) * Forward, yaw * (pitch * Forward))) << "the right-hand rotation is applied first";
    // With no roll, Euler(x, y, 0) pitches about Right first and then yaws about Up.
    EXPECT_TRUE(Near(Quaternion::Euler(30, 40, 0) * Forward, yaw * (pitch * Forward)));
    EXPECT_TRUE(Near(Inverse(yaw) * (yaw * Forward), Forward));
}

TEST(Math, EulerAnglesReproduceTheRotation) {
    Random random(5);
    for (int i = 0; i < 2000; ++i) {
        Vector3 angles{random.Range(-180.0f, 180.0f), random.Range(0.0f, 360.0f), random.Range(0.0f, 360.0f)};
        // Near 90 degrees of pitch, yaw and roll turn about almost the same axis and can't be told
        // apart, which makes this the hardest range to convert back.
        if (i % 4 == 0) angles.x = 90 + random.Range(-0.3f, 0.3f);  // The nose points almost straight down.
        // Multiples of 16 are also multiples of 4, so this replaces the value set just above.
        if (i % 16 == 0) angles.x = -90;
        Quaternion rotation = Quaternion::Euler(angles);
        Vector3 back = rotation.EulerAngles();
        for (float angle : {back.x, back.y, back.z}) EXPECT_TRUE(angle >= 0 && angle < 360) << angle;
        // The angles may come back different, such as 270 for -90, so the rotations are compared
        // instead.
        ASSERT_LT(Angle(rotation, Quaternion::Euler(back)), 0.001f) << angles.x << " " << angles.y << " " << angles.z;
    }
    EXPECT_TRUE(Near(Quaternion::Euler(10, 20, 30).EulerAngles(), {10, 20, 30}, 1e-3f));
    EXPECT_TRUE(Near(Quaternion::Euler(-90, 20, 0).EulerAngles(), {270, 20, 0}, 1e-3f));
}

TEST(Math, LookRotationFacesTheGivenDirection) {
    Random random(6);
    for (int i = 0; i < 500; ++i) {
        Vector3 direction = Normalized(random.InsideUnitSphere()), other = Normalized(random.InsideUnitSphere());
        // Nearly equal directions leave the axis of rotation badly determined, and so do the
        // nearly opposite ones below.
        if (i % 5 == 0) other = Normalized(direction + random.InsideUnitSphere() * 0.0005f);
        if (i % 5 == 1) other = Normalized(-direction + random.InsideUnitSphere() * 0.0005f);
        // For exactly opposite directions the cross product is zero and gives no axis. These
        // indexes leave a remainder of 2 when divided by 5, so they don't collide with the two
        // cases above.
        if (i % 50 == 2) other = -direction;
        // The factor shows that the direction needn't have length one.
        Quaternion look = Quaternion::LookRotation(direction * 7);
        EXPECT_TRUE(Near(look * Forward, direction));
        EXPECT_NEAR((look * Right).y, 0, 1e-5f) << "the wings stay level";
        EXPECT_GE((look * Up).y, 0);
        EXPECT_TRUE(Near(Quaternion::FromTo(direction, other) * direction, other)) << i;
    }
    // Looking straight down is parallel to Up, which then can't tell where the right side is.
    EXPECT_TRUE(Near(Quaternion::LookRotation(-Up) * Forward, -Up));
    EXPECT_EQ(Quaternion::LookRotation({}), Quaternion::Identity);
}

TEST(Math, InterpolatesAlongTheShorterWay) {
    // The short way from 350 to 20 passes 0 and is 30 degrees long, with its middle at 5. The long
    // way would have its middle at 185.
    Quaternion from = Quaternion::AngleAxis(350, Up), to = Quaternion::AngleAxis(20, Up);
    EXPECT_NEAR(Angle(from, to), 30, 1e-3f);
    EXPECT_TRUE(Near(Slerp(from, to, 0.5f) * Forward, Quaternion::AngleAxis(5, Up) * Forward));
    EXPECT_TRUE(Near(Lerp(from, to, 0.5f) * Forward, Quaternion::AngleAxis(5, Up) * Forward));

    Quaternion close = Quaternion::AngleAxis(20.1f, Up);
    // The cosine of half this angle is about 0.9999996, so close to 1 that a float hardly tells
    // them apart. An arc cosine of it would be inaccurate.
    EXPECT_NEAR(Angle(to, close), 0.1f, 1e-3f) << "small angles aren't rounded to zero";
    EXPECT_EQ(Angle(to, to), 0);
    EXPECT_NEAR(DeltaAngle(350, 20), 30, 1e-4f);
    // The sign gives the direction of the shorter way: from 20 down to 350 is -30, not 330.
    EXPECT_NEAR(DeltaAngle(20, 350), -30, 1e-4f);
    EXPECT_NEAR(SignedAngle(Forward, Right, Up), 90, 1e-4f);
    EXPECT_NEAR(SignedAngle(Forward, -Right, Up), -90, 1e-4f);
    // A vector without length has no direction. The result is zero and not NaN.
    EXPECT_EQ(Angle(Vector3{}, Up), 0);
}

TEST(Math, ConvertsFloatsToIntegersSafely) {
    // A plain cast of a value outside the target's range is undefined behaviour in C++. Here it
    // ends at the nearest limit, and NaN becomes 0.
    EXPECT_EQ(Saturate<int>(3e9), INT32_MAX);
    EXPECT_EQ(Saturate<int64_t>(-1e30), INT64_MIN);
    EXPECT_EQ(Saturate<uint8_t>(-0.9), 0);
    EXPECT_EQ(Saturate<int>(std::nan("")), 0);
    EXPECT_EQ(Saturate<int>(-2.9), -2);
    EXPECT_EQ(RoundHalfEven(2.5), 2);
    EXPECT_EQ(RoundHalfEven(-3.5), -4);
    EXPECT_EQ(RoundHalfEven(-0.5), 0);
    // This is the largest double below one half. Adding 0.5 and rounding down would give 1,
    // because the sum itself rounds up to 1.
    EXPECT_EQ(RoundHalfEven(0.49999999999999994), 0);
    EXPECT_EQ(RoundHalfAway(-2.5), -3);
}

TEST(Math, InvertsTransforms) {
    Matrix4 matrix = Matrix4::Transform({1, 2, 3}, Quaternion::Euler(10, 20, 30), {2, 3, 0.5f});
    EXPECT_TRUE(Near(TransformPoint(Inverse(matrix), TransformPoint(matrix, {4, 5, 6})), {4, 5, 6}, 1e-4f));
    // A point on the near plane, 0.5 ahead along positive z, must land at depth -1 after the
    // division by w.
    Vector4 near = Matrix4::Perspective(60, 1, 0.5f, 100) * Vector4{0, 0, 0.5f, 1};
    EXPECT_NEAR(near.z / near.w, -1, 1e-5f);
}

TEST(Random, DrawsUniformlyFromItsRange) {
    Random random(1), same(1), other(2);
    EXPECT_EQ(random.Next(), same.Next());
    EXPECT_NE(random.Next(), other.Next());
    int counts[5] = {};
    // The upper bound of an integer range is excluded, so the values run from -2 to 2 and adding 2
    // gives the indexes 0 to 4.
    for (int i = 0; i < 50'000; ++i) ++counts[random.Range(-2, 3) + 2];
    // Chance alone makes a count stray by about 89 (the standard deviation), so 500 leaves ample
    // room.
    for (int count : counts) EXPECT_NEAR(count, 10'000, 500);
    EXPECT_EQ(random.Range(3, 3), 3);
    // The bounds lie at the edge of int, where careless arithmetic on them would overflow.
    EXPECT_EQ(random.Range(INT32_MIN, INT32_MIN + 1), INT32_MIN);
    for (int i = 0; i < 1000; ++i) {
        float value = random.Range(-1.0f, 2.0f);
        EXPECT_TRUE(value >= -1 && value <= 2);
        EXPECT_LE(Length(random.InsideUnitSphere()), 1);
    }
    std::vector<int> deck{1, 2, 3, 4, 5, 6, 7, 8}, shuffled = deck;
    random.Shuffle(shuffled);
    // One of the 40,320 orders of eight cards is the original. The fixed seed keeps this check
    // from failing by chance.
    EXPECT_NE(shuffled, deck);
    EXPECT_TRUE(std::is_permutation(deck.begin(), deck.end(), shuffled.begin()));
}
