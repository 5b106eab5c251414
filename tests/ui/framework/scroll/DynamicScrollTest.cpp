/*
 * Checks a scrolling list that keeps rows only around its visible area and uses them again for
 * other entries. Entries have four different heights, so a wrong guess of a height shows up as a
 * shifted row. After each movement ExpectNoGaps works out where every entry belongs and compares
 * this with the rows that exist, while a counter tells how many rows were created.
 */
#include "ui/framework/scroll/DynamicScroll.h"

#include "engine/ui/Image.h"
#include "ui/framework/scroll/ScrollTest.h"

using namespace Stratolance;
using Start = DynamicScroll::StartingPosition;

namespace {
struct Row final : DynamicScrollItem {
    int entry = -1;
};

class DynamicScrollTest : public ScrollTest {
protected:
    static constexpr float Spacing = 10;

    DynamicScrollTest() {
        Row& row = Engine::Entity::Create("Row", &canvas).Add<Row>();
        row.Owner().Add<Engine::Image>();
        // The template stays inactive, so searches that skip inactive objects count only the rows
        // made from it.
        row.Owner().SetActive(false);
        list.Setup(
            row, [this](DynamicScrollItem&) { ++made; },
            [](DynamicScrollItem& item, int index) { dynamic_cast<Row&>(item).entry = index; },
            [](int index) { return HeightOf(index); });
    }
    // Heights repeat every four entries as 90, 125, 160 and 195. The 90 passed to Prepare is the
    // smallest of them.
    static float HeightOf(int entry) { return 90 + 35 * float(entry % 4); }

    /// Checks that every entry in the visible area exists and is in its place.
    void ExpectNoGaps(int entries) {
        std::map<int, float> tops;
        for (Row* row : list.GetWorld().FindAll<Row>())
            tops[row->entry] = -row->GetRectTransform().AnchoredPosition().y;
        // The content begins with a gap, so with a spacing of 10 the entries start at 10, 110,
        // 245, 415 and 620. After the loop top includes the last gap too, which makes it the full
        // height: 415 for three entries.
        float top = Spacing, scrolled = list.Content()->AnchoredPosition().y;
        for (int i = 0; i < entries; ++i) {
            bool visible = top + HeightOf(i) > scrolled && top < scrolled + list.Viewport().Height();
            ASSERT_TRUE(tops.contains(i) || !visible) << "entry " << i << " at " << scrolled;
            // An entry without a row is compared with itself and passes; the line above has made
            // sure that it is out of sight.
            ASSERT_NEAR(tops.contains(i) ? tops[i] : top, top, 0.5f) << "entry " << i;
            top += HeightOf(i) + Spacing;
        }
        EXPECT_NEAR(list.Content()->Height(), top, 0.5f);
    }

    DynamicScroll& list = Make<DynamicScroll>({800, 1000});
    int made = 0;
};
}  // namespace

TEST_F(DynamicScrollTest, CreatesOnlyVisibleItemsAndAFewMore) {
    list.Prepare(100, Spacing, 90, Start::Top);
    EXPECT_EQ(made, 15);
    Engine::RectTransform::Of(list.Owner()).SetHeight(150);
    list.Prepare(100, Spacing, 90, Start::Top);
    // Preparing again replaces the rows: four new ones are made for the lower list and the first
    // 15 are gone.
    EXPECT_EQ(made, 15 + 4);
    EXPECT_EQ(world.FindAll<Row>().size(), 4);
}

TEST_F(DynamicScrollTest, FillsTheVisibleAreaWhereverItIsScrolled) {
    for (Start start : {Start::Top, Start::Bottom}) {
        list.Prepare(300, Spacing, 90, start);
        world.RunFor(0.1);
        // Reset after Prepare, so the check at the end of the loop proves that scrolling, even a
        // jump to the middle, creates no more rows.
        made = 0;
        ExpectNoGaps(300);
        EXPECT_NEAR(list.VerticalPosition(), start == Start::Top ? 1 : 0, 0.001f);
        for (float way : {900.0f, 900.0f, -700.0f, 900.0f, -900.0f, -900.0f, -900.0f}) {
            // Starts half the distance before the middle of the screen, so the finger stays on the
            // list: 900 units run from 90 to 990.
            Touch({960, 540 - way / 2});
            Drag({0, way}, 3);
            Lift();
            for (int i = 0; i < 60; ++i) {
                Frame();
                ExpectNoGaps(300);
            }
        }
        list.SetVerticalPosition(0.5f);
        Frame();
        ExpectNoGaps(300);
        EXPECT_EQ(made, 0);
    }
}

TEST_F(DynamicScrollTest, FollowsAConversationOnlyWhileItsEndIsVisible) {
    list.Prepare(0, Spacing, 90, Start::Bottom);
    for (int i = 1; i <= 30; ++i) {
        list.AddItem();
        world.RunFor(0.1);
        ExpectNoGaps(i);
        // Until the entries exceed the 1000 visible units the list stays at 0. Six entries are 855
        // high, and the seventh makes it 1025, which scrolls by 25.
        ASSERT_NEAR(list.Content()->AnchoredPosition().y, std::max(list.Content()->Height() - 1000, 0.0f), 0.1f);
    }
    EXPECT_EQ(made, 15);

    list.inertia = false;
    Touch({960, 540});
    // A short way back still counts as being at the end, so the next entry pulls the list down
    // again.
    Drag({0, -170}, 4);
    Lift();
    EXPECT_TRUE(list.IsSnappedToBottom());
    list.AddItem();
    world.RunFor(0.1);
    EXPECT_NEAR(list.VerticalPosition(), 0, 0.001f);

    Touch({960, 540});
    Drag({0, -500}, 5);
    Lift();
    EXPECT_FALSE(list.IsSnappedToBottom());
    float place = list.Content()->AnchoredPosition().y;
    list.AddItem();
    world.RunFor(0.1);
    // A reader who has scrolled further back must not be moved at all, hence the exact comparison.
    EXPECT_EQ(list.Content()->AnchoredPosition().y, place);
    ExpectNoGaps(32);

    list.ForceSnapToBottom();
    world.RunFor(0.1);
    EXPECT_NEAR(list.VerticalPosition(), 0, 0.001f);
    ExpectNoGaps(32);
}

TEST_F(DynamicScrollTest, StartsAgainIfItIsClearedWhileScrolling) {
    list.Prepare(100, Spacing, 90, Start::Top);
    Touch({960, 300});
    Drag({0, 600}, 3);
    Lift();
    list.Clear();
    // Has no effect, because a cleared list needs Prepare before it takes entries.
    list.AddItem();
    world.RunFor(0.5);
    EXPECT_TRUE(world.FindAll<Row>(true).size() == 1);  // Only the template is left.
    list.Prepare(3, Spacing, 90, Start::Top);
    world.RunFor(0.5);
    ExpectNoGaps(3);
    EXPECT_EQ(list.Content()->AnchoredPosition().y, 0);
}
