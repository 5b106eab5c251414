/*
 * Checks how rectangles get their size from anchors and offsets, and how rows, columns and grids
 * place their children. The fixture shows a canvas at half size; Make adds entities, Wish gives
 * them preferred sizes, and ChildrenOf lays everything out before AreaOf converts the pixel
 * corners back to canvas units. The last test counts calls instead, to show that an idle screen
 * costs neither an arrangement nor new vertices.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
/// A canvas of 1000 × 500 units, shown at half that size.
struct LayoutTest : testing::Test {
    World world{{.content = "content"}};
    Entity& canvas = Entity::Create("Canvas");

    LayoutTest() {
        Screen::Of(world).SetSize({500, 250});
        canvas.Add<Canvas>().SetReferenceSize({1000, 500});
    }
    RectTransform& Make(const char* name, Entity* parent = nullptr) {
        return RectTransform::Of(Entity::Create(name, parent ? parent : &canvas));
    }
    /// Returns the rectangle in canvas units, measured from the canvas's lower left corner.
    Rect AreaOf(const RectTransform& rect) {
        // Corner 0 is the lower left and corner 2 the upper right, both in pixels. The factor 2
        // holds only while the canvas is shown at half size.
        auto corners = rect.WorldCorners();
        return {corners[0].x * 2, corners[0].y * 2, (corners[2].x - corners[0].x) * 2,
                (corners[2].y - corners[0].y) * 2};
    }
    std::vector<Rect> ChildrenOf(Entity& parent) {
        // Layout is brought up to date first, or the areas could be those from before the latest
        // change.
        LayOutNow();
        std::vector<Rect> all;
        // Inactive children are listed too, so the indices stay the same when one is switched off.
        for (int i = 0; i < parent.ChildCount(); ++i) all.push_back(AreaOf(*RectTransform::Find(parent.Child(i))));
        return all;
    }
    void Wish(Entity& parent, std::optional<float> width, std::optional<float> height,
              std::optional<float> flexible = {}) {
        auto& wish = Make("Child", &parent).Owner().Add<LayoutElement>();
        wish.preferredWidth = width;
        wish.preferredHeight = height;
        wish.flexibleWidth = flexible;
    }
};

TEST_F(LayoutTest, RectanglesFollowTheirAnchors) {
    EXPECT_EQ(RectTransform::Of(canvas).Size(), Vector2(1000, 500));
    RectTransform& rect = Make("Panel");
    rect.Dock(Side::TopRight, {200, 100}, {10, 20});
    // The insets count from the docked corner: 1000 - 10 - 200 = 790 and 500 - 20 - 100 = 380.
    EXPECT_EQ(AreaOf(rect), Rect(790, 380, 200, 100));
    rect.SetPivotInPlace({0.5f, 0.5f});
    EXPECT_EQ(AreaOf(rect), Rect(790, 380, 200, 100));
    // The position is that of the pivot relative to the anchor: the centre (890, 430) minus the
    // corner (1000, 500).
    EXPECT_EQ(rect.AnchoredPosition(), Vector2(-110, -70));

    rect.SetAnchors({0, 0}, {0.5f, 1});
    rect.SetOffsetMin({30, 40});
    rect.SetOffsetMax({-10, 0});
    // The anchors span x from 0 to 500. The offsets make that 30 to 490, hence a width of 460.
    EXPECT_EQ(AreaOf(rect), Rect(30, 40, 460, 460));
    EXPECT_EQ(rect.SizeDelta(), Vector2(-40, -40));
    RectTransform& inner = Make("Inner", &rect.Owner());
    // The margins are left, top, right and bottom: x is 30 + 1, y is 40 + 4, and the width is 460
    // - 1 - 3.
    inner.Fill(1, 2, 3, 4);
    EXPECT_EQ(AreaOf(inner), Rect(31, 44, 456, 454));

    // The canvas keeps its height in units and becomes wider, so that nothing is cut off.
    Screen::Of(world).SetSize({1000, 250});
    // The scale stays 250 / 500, so AreaOf's factor is still right and the width is 1000 / 0.5
    // units.
    EXPECT_EQ(RectTransform::Of(canvas).Size(), Vector2(2000, 500));
    EXPECT_EQ(AreaOf(rect), Rect(30, 40, 960, 460));

    rect.Owner().SetLocalPosition(rect.Owner().LocalPosition() + Vector3{5, 5, 0});
    EXPECT_EQ(rect.OffsetMin(), Vector2(35, 45)) << "moving the entity moves the rectangle";
    // Contains takes pixels. The left edge is now at 35 + 1 = 36 units, which is pixel 18.
    EXPECT_TRUE(inner.Contains({30, 30}));
    EXPECT_FALSE(inner.Contains({10, 30}));
}

TEST_F(LayoutTest, RowsDistributeTheirWidth) {
    RectTransform& rect = Make("Row");
    rect.Dock(Side::BottomLeft, {500, 100});
    auto& row = rect.Owner().Add<HorizontalLayout>();
    row.spacing = 10;
    row.padding = {20, 5, 20, 5};
    row.align = Side::Center;
    Wish(rect.Owner(), 100, 40);
    Wish(rect.Owner(), 50, 200);
    // The padding leaves 460 units and the children need 100 + 10 + 50, so the first starts at 20
    // + 300 / 2 = 170. The wished height of 200 is cut to the 90 available.
    EXPECT_THAT(ChildrenOf(rect.Owner()), testing::ElementsAre(Rect(170, 30, 100, 40), Rect(280, 5, 50, 90)));

    Wish(rect.Owner(), 0, 40, 1);
    EXPECT_EQ(ChildrenOf(rect.Owner())[2], Rect(190, 30, 290, 40)) << "the flexible element takes the remaining width";
    rect.Owner().Child(0).Get<LayoutElement>()->preferredWidth = 1000;
    rect.Owner().Child(0).Get<LayoutElement>()->minWidth = 300;
    // The wishes are plain fields, so the element has to be told that they were written.
    rect.Owner().Child(0).Get<LayoutElement>()->Changed();
    // Of the 440 units left after spacing, 300 go to the minimum width. The other 140 are shared
    // in proportion to what the elements want above their minimums: 700, 50 and 0.
    EXPECT_NEAR(ChildrenOf(rect.Owner())[0].width, 300 + 700 * 140 / 750.0f, 0.01f)
        << "the elements shrink, because they want more than the row has";
    // The flexible element fills the row, so despite the centring the first active child starts at
    // the left padding.
    rect.Owner().Child(0).SetActive(false);
    EXPECT_EQ(ChildrenOf(rect.Owner())[1].x, 20);
}

TEST_F(LayoutTest, ColumnsGrowWithTheirContent) {
    RectTransform& rect = Make("Column");
    rect.Dock(Side::TopLeft, {300, 0});
    auto& column = rect.Owner().Add<VerticalLayout>();
    column.spacing = 10;
    column.fitHeight = column.expandWidth = true;
    Wish(rect.Owner(), 100, 40);
    Entity& inner = Make("Grid", &rect.Owner()).Owner();
    auto& grid = inner.Add<GridLayout>();
    grid.cellSize = {100, 50};
    for (int i = 0; i < 4; ++i) Make("Cell", &inner);
    // The column hangs from the top edge at 500: 40 for the first child, 10 of spacing, then two
    // grid rows of 50.
    EXPECT_THAT(ChildrenOf(rect.Owner()), testing::ElementsAre(Rect(0, 460, 300, 40), Rect(0, 350, 300, 100)));
    EXPECT_EQ(ChildrenOf(inner)[3], Rect(0, 350, 100, 50)) << "three cells fit into a row";
    EXPECT_EQ(rect.Height(), 150);

    // With a count of 1 the five cells form one column: 5 * 50 + 10 + 40 = 300.
    Make("Cell", &inner).Owner().SetAsFirstSibling();
    grid.count = 1;
    grid.Changed();
    LayOutNow();
    EXPECT_EQ(rect.Height(), 300);
    EXPECT_EQ(PreferredHeight(rect.Owner()), 300);
}

TEST_F(LayoutTest, AnUnchangedScreenIsNotLaidOutOrDrawnAgain) {
    struct Counting final : LayoutGroup {
        int arranged = 0;
        LayoutWish WidthWish() override { return {}; }
        LayoutWish HeightWish(float) override { return {}; }
        void Arrange() override { ++arranged; }
    };
    struct Drawn final : Graphic {
        int draws = 0;
        void OnDraw(Brush&) override { ++draws; }
    };
    Entity& entity = Make("Group").Owner();
    auto& group = entity.Add<Counting>();
    auto& drawn = entity.Add<Drawn>();
    auto& tree = InterfaceTree::Of(world);
    world.RunFrame(0.02);
    tree.Paint();
    // The first frame has to lay out and draw, so the counters start after it.
    group.arranged = drawn.draws = 0;
    for (int i = 0; i < 3; ++i) {
        world.RunFrame(0.02);
        tree.Paint();
    }
    EXPECT_EQ(group.arranged, 0);
    drawn.SetAlpha(0.5f);
    RectTransform::Of(entity).SetAnchoredPosition({10, 10});
    tree.Paint();
    EXPECT_EQ(drawn.draws, 0) << "moving and fading needs no new vertices";
    // A new size changes the vertices, and one arrangement and one drawing are enough for it.
    RectTransform::Of(entity).SetSize({50, 50});
    tree.Paint();
    EXPECT_EQ(group.arranged, 1);
    EXPECT_EQ(drawn.draws, 1);
}
}  // namespace
