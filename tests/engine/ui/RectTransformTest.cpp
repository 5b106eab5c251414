/*
 * Checks the arithmetic between anchors, offsets, pivots and entity positions, on a canvas that
 * holds a parent and its child. The fixture starts with one unit per pixel and a parent of 400 ×
 * 200 in the middle of the screen. InParent reduces the child to a plain rectangle, so that the
 * tests can resize the parent, move or reparent the child, or change the screen and compare
 * numbers.
 */
#include "engine/ui/RectTransform.h"

#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
class RectTransformTest : public testing::Test {
protected:
    RectTransformTest() {
        Screen::Current().SetSize({1920, 1080});
        parent.Dock(Side::Center, {400, 200});
    }
    /// Returns the rectangle measured from the parent's lower left corner.
    static Rect InParent(const RectTransform& rect) {
        // Local rectangles are measured from their own pivot and the position from the parent's
        // pivot, so the parent's corner is subtracted.
        Rect outer = rect.ParentRect()->LocalRect(), own = rect.LocalRect();
        Vector3 place = rect.Owner().LocalPosition();
        return {place.x + own.x - outer.x, place.y + own.y - outer.y, own.width, own.height};
    }

    // The order of these members matters: entities need the world, and parent and child each need
    // the entity above them.
    World world;
    Entity& screen = Entity::Create("Canvas");
    Canvas& canvas = screen.Add<Canvas>();
    RectTransform& parent = RectTransform::Of(Entity::Create("Parent", &screen));
    RectTransform& child = RectTransform::Of(Entity::Create("Child", &parent.Owner()));
};
}  // namespace

TEST_F(RectTransformTest, FollowsItsAnchors) {
    child.SetAnchors({0, 0}, {0.5f, 1});
    child.SetOffsetMin({10, 20});
    child.SetOffsetMax({-30, -40});
    // The anchors span 0 to 200 in both directions: x runs from 10 to 200 - 30 = 170, y from 20 to
    // 160.
    EXPECT_EQ(InParent(child), (Rect{10, 20, 160, 140}));
    EXPECT_EQ(child.SizeDelta(), (Vector2{-40, -60}));
    parent.SetSize({800, 400});
    // The right anchor moves to 400 and the offsets stay, so x now ends at 370.
    EXPECT_EQ(InParent(child), (Rect{10, 20, 360, 340}));
    EXPECT_EQ(child.OffsetMin(), (Vector2{10, 20}));
    child.SetPivotInPlace({0, 1});
    EXPECT_EQ(InParent(child), (Rect{10, 20, 360, 340}));
    child.SetSize({100, 50});
    EXPECT_EQ(child.Size(), (Vector2{100, 50}));

    child.Dock(Side::TopRight, {100, 40}, {5, 7});
    // 800 - 5 - 100 = 695 and 400 - 7 - 40 = 353.
    EXPECT_EQ(InParent(child), (Rect{695, 353, 100, 40}));
    child.Fill(1, 2, 3, 4);
    EXPECT_EQ(InParent(child), (Rect{1, 4, 796, 394}));
}

TEST_F(RectTransformTest, MovesWithItsEntityAndMovesItsEntity) {
    child.Dock(Side::BottomLeft, {40, 40}, {10, 10});
    Entity& entity = child.Owner();
    entity.SetLocalPosition(entity.LocalPosition() + Vector3{3, 4, 9});
    EXPECT_EQ(child.AnchoredPosition(), (Vector2{13, 14}));
    parent.SetSize({600, 600});
    EXPECT_EQ(InParent(child), (Rect{13, 14, 40, 40}));
    // The layout sets x and y; the depth given to the entity survives the new size of the parent.
    EXPECT_EQ(entity.LocalPosition().z, 9);

    // A change of parent keeps either the position on the screen or the position in the layout.
    RectTransform& other = RectTransform::Of(Entity::Create("Other", &screen));
    other.Dock(Side::BottomLeft, {100, 100});
    auto before = child.WorldCorners();
    // By default the position on the screen is kept, so the anchored position changes and is set
    // again below.
    entity.SetParent(&other.Owner());
    EXPECT_EQ(child.WorldCorners(), before);
    child.SetAnchoredPosition({13, 14});
    // With false the anchored position is kept instead, and the child moves on the screen.
    entity.SetParent(&parent.Owner(), false);
    EXPECT_EQ(InParent(child), (Rect{13, 14, 40, 40}));

    Entity& copy = entity.Clone(&other.Owner());
    EXPECT_EQ(InParent(RectTransform::Of(copy)), (Rect{13, 14, 40, 40}));

    child.Fill();
    // A stretched rectangle takes its size from the new parent, here 100 × 100.
    entity.SetParent(&other.Owner(), false);
    EXPECT_EQ(child.Size(), other.Size());
}

TEST_F(RectTransformTest, OverlaysMeasureInPixels) {
    child.Dock(Side::TopRight, {100, 50});
    Screen::Current().SetSize({2400, 1080});
    // The parent's centre is at (1200, 540), and half its size leads to its corner at (1400, 640),
    // where the child is docked.
    EXPECT_EQ(child.WorldCorners()[2], (Vector3{1400, 640, 0}));
    EXPECT_EQ(RectTransform::Of(screen).Size(), (Vector2{2400, 1080}));
    Screen::Current().SetSize({1280, 720});
    EXPECT_FLOAT_EQ(canvas.ScaleFactor(), 2 / 3.0f);
    // 1280 pixels divided by the scale of 2/3 are 1920 units.
    EXPECT_NEAR(RectTransform::Of(screen).Width(), 1920, 0.01f);
    Vector3 corner = child.WorldCorners()[2];
    EXPECT_NEAR(corner.x, 640 + 200 * 2 / 3.0f, 0.01f);
    // Contains expects pixels, so one pixel to either side of the right edge decides the result.
    EXPECT_TRUE(child.Contains({corner.x - 1, corner.y - 1}));
    EXPECT_FALSE(child.Contains({corner.x + 1, corner.y - 1}));
}

TEST_F(RectTransformTest, ContentFilesPlaceItBeforeItsComponentsAwake) {
    // The entity is loaded inactive, so its rectangles have to be right without any of its
    // components being awake.
    Entity& loaded = MakeEntity(ParseJson(R"({"active": false,
        "components": [{"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [-20, -20]}],
        "children": [{"name": "Inner", "components": [
            {"type": "RectTransform", "anchorMin": [1, 0], "anchorMax": [1, 0], "pivot": [1, 0], "sizeDelta": [30, 10]}]}]})"),
                                world.GetScenes().Active(), &parent.Owner(), "test");
    // Stretched over 400 × 200 with a size delta of -20, it keeps 380 × 180; the inner one ends at
    // its right edge, 380 - 30 = 350.
    EXPECT_EQ(RectTransform::Of(loaded).Size(), (Vector2{380, 180}));
    EXPECT_EQ(InParent(RectTransform::Of(*loaded.Find("Inner"))), (Rect{350, 0, 30, 10}));
}
