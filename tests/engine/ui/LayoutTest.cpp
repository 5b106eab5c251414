#include "engine/ui/Layout.h"

#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
class LayoutTest : public testing::Test {
protected:
    LayoutTest() {
        Screen::Current().SetSize({1920, 1080});
        canvas.Add<Canvas>();
        RectTransform::Of(group).Dock(Side::TopLeft, {500, 300});
    }
    LayoutElement& Box(float width, float height, std::optional<float> flexible = {}) {
        auto& element = Entity::Create("Box", &group).Add<LayoutElement>();
        element.preferredWidth = width;
        element.preferredHeight = height;
        element.flexibleWidth = flexible;
        return element;
    }
    /// Left edge, upper edge, width and height, from the group's upper left corner.
    std::string Places() {
        LayOutNow(group);
        std::string all;
        Rect area = RectTransform::Of(group).LocalRect();
        for (int i = 0; i < group.ChildCount(); ++i) {
            const RectTransform& rect = RectTransform::Of(group.Child(i));
            Vector3 place = group.Child(i).LocalPosition();
            Rect own = rect.LocalRect();
            all += fmt::format("{:.0f},{:.0f},{:.0f},{:.0f} ", place.x + own.x - area.x,
                               area.Top() - place.y - own.Top(), own.width, own.height);
        }
        return all;
    }

    World world;
    Entity& canvas = Entity::Create("Canvas");
    Entity& group = Entity::Create("Group", &canvas);
};
}  // namespace

TEST_F(LayoutTest, RowsShareTheRoom) {
    auto& row = group.Add<HorizontalLayout>();
    row.spacing = 10;
    row.padding = {20, 30, 20, 0};
    Box(100, 50);
    Box(50, 80, 1);
    EXPECT_EQ(Places(), "20,30,100,50 130,30,350,80 ");
    group.Child(1).Get<LayoutElement>()->flexibleWidth.reset();
    row.align = Side::Bottom;
    row.Changed();
    EXPECT_EQ(Places(), "170,250,100,50 280,220,50,80 ");
    row.expandWidth = row.expandHeight = true;
    row.Changed();
    EXPECT_EQ(Places(), "20,30,250,270 280,30,200,270 ");
    group.Child(0).SetActive(false);
    EXPECT_EQ(Places().substr(Places().find(' ') + 1), "20,30,460,270 ");
}

TEST_F(LayoutTest, ColumnsFitTheirTexts) {
    auto& column = group.Add<VerticalLayout>();
    column.expandWidth = column.fitHeight = true;
    column.spacing = 8;
    auto& text = Entity::Create("Text", &group).Add<Text>();
    text.SetText("One line");
    Box(100, 50);
    LayOutNow(group);
    float line = text.GetRect().Height();
    EXPECT_GT(line, 20);
    EXPECT_FLOAT_EQ(RectTransform::Of(group).Height(), line + 58);
    text.SetText("A text that is much longer than the group is wide and so needs more than one line to be shown");
    LayOutNow(group);
    EXPECT_GT(text.GetRect().Height(), line * 1.9f);
    EXPECT_FLOAT_EQ(RectTransform::Of(group).Height(), text.GetRect().Height() + 58);
    EXPECT_FLOAT_EQ(text.GetRect().Width(), 500);
}

TEST_F(LayoutTest, GridsBreakTheirRows) {
    auto& grid = group.Add<GridLayout>();
    grid.cellSize = {100, 40};
    grid.spacing = 50;
    grid.rowSpacing = 5;
    for (int i = 0; i < 4; ++i) Box(1, 1);
    EXPECT_EQ(Places(), "0,0,100,40 150,0,100,40 300,0,100,40 0,45,100,40 ");
    grid.count = 2;
    grid.Changed();
    EXPECT_EQ(Places(), "0,0,100,40 150,0,100,40 0,45,100,40 150,45,100,40 ");
}

TEST_F(LayoutTest, InnerGroupsAskForTheRoomOfTheirContent) {
    group.Add<VerticalLayout>().expandWidth = true;
    Entity& inner = Entity::Create("Row", &group);
    auto& row = inner.Add<HorizontalLayout>();
    row.padding = {5, 5, 5, 5};
    auto& element = Entity::Create("Box", &inner).Add<LayoutElement>();
    element.preferredHeight = 60;
    Box(10, 20);
    EXPECT_EQ(Places(), "0,0,500,70 0,70,500,20 ");
    element.preferredHeight = 90;
    element.Changed();
    world.RunFrame();  // by itself, at the end of a frame
    EXPECT_FLOAT_EQ(RectTransform::Of(inner).Height(), 100);
    Box(10, 20).ignoreLayout = true;
    EXPECT_EQ(Places().substr(0, 24), "0,0,500,100 0,100,500,20");
}
