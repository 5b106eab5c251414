#include "engine/input/CapturedMouse.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {
/// A pointer that stops at the edges of a window with 1000 × 1000 pixels.
struct Pointer {
    Vector2 Move(Vector2 way) {
        place = {std::clamp(place.x + way.x, 0.0f, 999.0f), std::clamp(place.y + way.y, 0.0f, 999.0f)};
        return place;
    }
    Vector2 place{500, 500};
};

/// What SDL makes of a device that reports positions in steps of a 34th of a pixel.
Vector2 Misread(Vector2 way) {
    return way * -34;
}
}  // namespace

TEST(CapturedMouse, FollowsThePointerOfDevicesThatReportPositions) {
    CapturedMouse mouse;
    Pointer pointer;
    const Vector2 way{5, -3};
    mouse.Move({}, pointer.place);
    for (int frame = 0; frame < 3; ++frame) {
        mouse.Move({}, pointer.place);  // a frame in which the mouse rests says nothing about it
        mouse.Move(Misread(way), pointer.Move(way));
    }
    EXPECT_EQ(mouse.Move(Misread(way), pointer.Move(way)), way);

    // X11 moves the pointer with a finger, too. The mouse then continues from where it was.
    EXPECT_EQ(mouse.Move({}, pointer.place + Vector2(200, 100)), Vector2());
    EXPECT_EQ(mouse.Move(Misread(way), pointer.Move(way)), way);

    // Between two flights, the game puts the pointer into the middle. With the first movement it jumps back.
    mouse.Release();
    EXPECT_EQ(mouse.Move({}, {500, 500}), Vector2());
    EXPECT_EQ(mouse.Move(Misread(way), pointer.Move({-300, 100})), Vector2()) << "the next flight begins with a jump";
    EXPECT_EQ(mouse.Move(Misread(way), pointer.Move(way)), way);

    // The player plugs in an ordinary mouse, whose pointer is faster than the hand.
    for (int frame = 0; frame < 3; ++frame) mouse.Move(way, pointer.Move(way * 2));
    EXPECT_EQ(mouse.Move(way, pointer.Move(way * 2)), way);
}

TEST(CapturedMouse, BelievesAnOrdinaryMouseAtTheEdgeOfTheWindow) {
    CapturedMouse mouse;
    Pointer pointer;
    mouse.Move({}, pointer.place);
    for (int round = 0; round < 10; ++round) {
        // The hand moves far to the right and a little back, all in one frame. The pointer only shows the way back.
        for (int hit = 0; hit < 3; ++hit) {
            pointer.Move({600, 0});
            EXPECT_EQ(mouse.Move({580, 0}, pointer.Move({-20 - 20.0f * float(hit), 0})), Vector2(580, 0));
        }
        EXPECT_EQ(mouse.Move({-100, 0}, pointer.Move({-100, 0})), Vector2(-100, 0));
    }
}
