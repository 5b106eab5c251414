/*
 * Checks dragging, flinging, wheels and touchpads on a scroll area of 600 by 400 units. Touches
 * and mouse events go through the world's input queue, and each test runs frames to have them
 * handled. A button covers the whole content, so every touch inside the area could be a click or
 * the beginning of a drag. Scrolled reads the content's offset, which is 0 at the top and grows
 * downwards, while VerticalPosition runs from 1 at the top to 0 at the end.
 */
#include "engine/ui/ScrollArea.h"

#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
class ScrollAreaTest : public testing::Test {
protected:
    ScrollAreaTest() {
        Screen::Current().SetSize({1920, 1080});
        canvas.Add<Canvas>();
        RectTransform::Of(area.Owner()).Dock(Side::Center, {600, 400});
        // The content is 1000 units higher than the area, so a scrolled distance of 200 changes
        // VerticalPosition by 0.2.
        area.Content()->SetHeight(1400);
        button.GetRect().Dock(Side::Top, {600, 1400});
        // Runs a frame so that the layout is up to date before the first touch.
        world.RunFrame(0.02);
    }
    // Each change gets a frame of its own, so a drag's speed is its step divided by 0.02 seconds.
    void Touch(TouchPhase phase, Vector2 place) {
        Input::Of(world).Queue().Push(TouchChange{0, phase, place});
        world.RunFrame(0.02);
    }
    /// Drags upwards by the distance, one step per frame.
    void Drag(float distance, int steps) {
        Touch(TouchPhase::Began, {960, 500});
        for (int i = 1; i <= steps; ++i) Touch(TouchPhase::Moved, {960, 500 + distance * float(i) / float(steps)});
    }
    void Lift() { Touch(TouchPhase::Ended, {960, 700}); }
    float Scrolled() const { return area.Content()->AnchoredPosition().y; }

    World world;
    Entity& canvas = Entity::Create("Canvas");
    ScrollArea& area = Entity::Create("Area", &canvas).Add<ScrollArea>();
    Button& button = Entity::Create("Button", &area.Content()->Owner()).Add<Button>();
};
}  // namespace

TEST_F(ScrollAreaTest, FollowsTheFingerInsteadOfPressingButtons) {
    int clicks = 0, changes = 0;
    auto clicked = button.OnClick.Subscribe([&] { ++clicks; });
    auto changed = area.OnValueChanged.Subscribe([&](Vector2) { ++changes; });
    area.inertia = false;
    EXPECT_EQ(area.VerticalPosition(), 1);
    Drag(250, 5);
    EXPECT_TRUE(area.Dragging());
    // Of five steps of 50 units, the first one only reaches the threshold. The other four scroll,
    // which also explains the four changes below.
    EXPECT_NEAR(Scrolled(), 200, 1);  // A drag begins only after 50 units, which don't scroll.
    EXPECT_GE(changes, 4);
    Lift();
    world.RunFor(0.5);
    // The finger is lifted at 700 after it was dragged to 750, but that doesn't scroll back: 1 -
    // 200 / 1000 is still 0.8.
    EXPECT_NEAR(area.VerticalPosition(), 0.8f, 0.001f);
    EXPECT_EQ(clicks, 0);
    // There is no move between these two changes, so they are a click although their places are
    // 200 units apart.
    Touch(TouchPhase::Began, {960, 500});
    Lift();
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollAreaTest, AnUnsteadyHandCanPressButtonsIfNothingCanScroll) {
    int clicks = 0;
    const auto clicked = button.OnClick.Subscribe([&] { ++clicks; });
    // The content is now as high as the area. The drag passes the threshold of 50 units but has
    // nothing to scroll.
    area.Content()->SetHeight(400);
    Drag(100, 5);
    EXPECT_FALSE(area.Dragging());
    Lift();
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollAreaTest, ScrollsOnAfterAFlingAndReturnsFromBeyondItsEnds) {
    Drag(200, 5);
    Lift();
    float lifted = Scrolled();
    world.RunFor(0.1);
    EXPECT_GT(Scrolled(), lifted + 50);
    // A touch stops the gliding content at once.
    Touch(TouchPhase::Began, {960, 500});
    EXPECT_EQ(area.Velocity(), Vector2());
    Lift();

    area.SetVerticalPosition(1);
    Drag(-300, 5);
    EXPECT_LT(Scrolled(), -50);
    // Beyond the end, the content follows the finger only in part: without resistance it would be
    // at about -250.
    EXPECT_GT(Scrolled(), -200);
    Lift();
    world.RunFor(1);
    // The content has sprung back to its end.
    EXPECT_NEAR(Scrolled(), 0, 0.5f);
    EXPECT_EQ(area.Velocity(), Vector2());

    area.edge = ScrollArea::Edge::Clamped;
    Drag(-300, 5);
    EXPECT_NEAR(Scrolled(), 0, 0.0001f);
}

TEST_F(ScrollAreaTest, StaysWhereADragHasComeToRest) {
    Drag(200, 10);
    // The finger rests for 0.1 seconds, so the speed of its last steps must have faded before it
    // is lifted.
    for (int i = 0; i < 5; ++i) world.RunFrame(0.02);
    const float rested = Scrolled();
    Lift();
    world.RunFor(1);
    EXPECT_NEAR(Scrolled(), rested, 40);
}

TEST_F(ScrollAreaTest, WheelsScrollByStepsAndStopAtTheEnd) {
    auto& queue = Input::Of(world).Queue();
    queue.Push(MouseMove{{960, 540}});
    queue.Push(MouseScroll{{0, -2}});
    world.RunFrame(0.02);
    // One step of the wheel is worth 80 units by default.
    EXPECT_FLOAT_EQ(Scrolled(), 160);
    // 100 steps would be 8000 units, but the content stops at 1000.
    queue.Push(MouseScroll{{0, -100}});
    world.RunFrame(0.02);
    EXPECT_FLOAT_EQ(Scrolled(), 1000);
    EXPECT_FLOAT_EQ(area.VerticalPosition(), 0);
}

TEST_F(ScrollAreaTest, TouchpadsMoveListsWithLargeStepsByTheirWayAndWheelsByTheirSteps) {
    // Makes room for 30 steps of 320 units, which are 9600.
    area.Content()->SetHeight(20000);
    auto& queue = Input::Of(world).Queue();
    queue.Push(MouseMove{{960, 540}});
    const auto scroll = [&](int events, float interval) {
        area.SetVerticalPosition(1);
        // A second without events separates this gesture from the one before.
        world.RunFor(1);
        for (int i = 0; i < events; ++i) {
            queue.Push(MouseScroll{{0, -1}});
            world.RunFrame(interval);
        }
        return Scrolled();
    };
    EXPECT_FLOAT_EQ(scroll(30, 0.025f), 30 * 80) << "a wheel that is turned fast";
    area.scrollSensitivity = 320;
    EXPECT_FLOAT_EQ(scroll(10, 0.08f), 10 * 320) << "a wheel";
    // The same 30 events would scroll by 9600 if each were a wheel's step. Since they are only
    // 0.01 seconds apart, they count as a touchpad's and scroll by about 2240.
    EXPECT_NEAR(scroll(30, 0.01f), 7 * 320, 160) << "two fingers that move by 3 cm";
}

TEST_F(ScrollAreaTest, WheelsScrollHorizontalRowsForwardAlsoIfMirrored) {
    RectTransform& row = *area.Content();
    // Turns vertical scrolling off and horizontal scrolling on.
    area.horizontal = !(area.vertical = false);
    row.SetPivot({0, 0.5f});
    row.SetAnchors({0, 0}, {0, 1});
    // The row is 1600 units wide and as high as the area, so 1000 units of it are out of view.
    row.SetSizeDelta({1600, 0});
    row.SetAnchoredPosition({});
    auto& queue = Input::Of(world).Queue();
    queue.Push(MouseMove{{960, 540}});
    auto rollDown = [&] {
        queue.Push(MouseScroll{{0, -2}});
        world.RunFrame(0.02);
        return row.AnchoredPosition().x;
    };
    // Scrolling forward moves a row that starts at the left to the left, and its mirror image to
    // the right.
    EXPECT_FLOAT_EQ(rollDown(), -160);
    row.SetAnchoredPosition({});
    row.Mirror();
    EXPECT_FLOAT_EQ(rollDown(), 160);

    // A centred row has no side of its own to start from, so here the direction follows the
    // language.
    row.SetPivot({0.5f, 0.5f});
    row.SetAnchors({0.5f, 0}, {0.5f, 1});
    row.SetAnchoredPosition({});
    Fonts::Current().SetLanguage("ar");
    EXPECT_FLOAT_EQ(rollDown(), 160);
}
