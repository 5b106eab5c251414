/*
 * Checks strips that scroll to a selected card. Setting up a strip jumps to its item at once and
 * reports the selection in the next frame, while a click scrolls there over time. Expected places
 * follow from the cards' step of 320 units, 300 for the card and 20 for the gap, and from half the
 * visible area, 500.
 */
#include "ui/framework/scroll/ScrollViewSelection.h"

#include "engine/ui/Control.h"
#include "ui/framework/scroll/ScrollTest.h"

using namespace Stratolance;

namespace {
/// A strip of ten cards, each 300 units wide with gaps of 20, in a visible area of 1000 units.
class ScrollViewSelectionTest : public ScrollTest {
protected:
    template <class T>
    T& MakeStrip(int count = 10) {
        T& strip = Make<T>({1000, 1000});
        strip.Content()->Owner().template Get<Engine::LayoutGroup>()->spacing = 20;
        for (int i = 0; i < count; ++i) {
            auto& card = Engine::Entity::Create("Card", &strip.Content()->Owner()).template Add<Engine::Button>();
            auto& wish = card.Owner().template Add<Engine::LayoutElement>();
            wish.minWidth = wish.preferredWidth = wish.minHeight = wish.preferredHeight = 300;
            clicks += card.OnClick.Subscribe([&strip, i] { strip.SelectedOnClick(i); });
            // Cards of every strip are added to the same list, so a test that makes a second strip
            // must clear it first.
            cards.push_back(&card.GetRect());
        }
        selections = strip.ItemSelected.Subscribe([this](int item) { selected.push_back(item); });
        // Lets the layout place the cards before SetUp looks at them.
        Frame();
        return strip;
    }
    void Tap(Engine::Vector2 place) {
        Touch(place);
        Lift();
    }

    std::vector<Engine::RectTransform*> cards;
    std::vector<int> selected;
    Engine::Subscriptions clicks;
    Engine::Subscription selections;
};
}  // namespace

TEST_F(ScrollViewSelectionTest, JumpsToItsFirstItemAndScrollsToTappedOnes) {
    auto& strip = MakeStrip<ScrollViewSelection>();
    auto place = [&] { return strip.Content()->AnchoredPosition().x; };
    strip.SetUp(cards, 4);
    // The middle of item 4 is at 4 × 320 + 150 = 1430, and bringing it to the middle of the view
    // moves the content by 1430 − 500 = 930.
    EXPECT_FLOAT_EQ(place(), -(4 * 320 + 150 - 500));
    EXPECT_EQ(selected, std::vector<int>());
    Frame();
    EXPECT_EQ(selected, std::vector{4});

    Tap({960, 540});  // Taps the item that is already selected.
    world.RunFor(0.2);
    EXPECT_FLOAT_EQ(place(), -930);
    Tap({960 + 320, 540});
    float before = place();
    Frame();
    // The strip scrolls 1500 units per second, which is 30 in a frame of 0.02 seconds.
    EXPECT_NEAR(before - place(), 1500 * FrameTime, 0.01f);
    world.RunFor(1);
    // A clicked item may stop a little short of its place. Tests that need the exact end set
    // finishThresholdOnClick to 0.
    EXPECT_NEAR(place(), -1250, 50);
    EXPECT_EQ(selected, std::vector{4});

    // A drag stops the scrolling, and the strip stays where the player leaves it.
    strip.SelectedOnClick(0);
    Frame();
    Touch({960, 540});
    Drag({-200, 0}, 4);
    float dragged = place();
    Lift();
    strip.inertia = false;
    world.RunFor(0.5);
    EXPECT_NEAR(place(), dragged, 50) << "it moves on for one frame at most";
    strip.returnsAfterDrag = true;
    Touch({960, 540});
    Drag({-200, 0}, 4);
    Lift();
    world.RunFor(3);
    // Item 0 was the last one clicked, so the strip returns to it. It can not be centred without
    // leaving a gap, so the strip stops at its start.
    EXPECT_NEAR(place(), 0, 20);
}

TEST_F(ScrollViewSelectionTest, ScrollsToTheEndButJumpsToTheMiddleOfTheLastItem) {
    auto& strip = MakeStrip<ScrollViewSelection>();
    float length = 10 * 320 - 20;
    strip.SetUp(cards, 9);
    // The jump goes past the end to −2530 to centre the last card, whereas the click below stops
    // at the end, −2180.
    EXPECT_FLOAT_EQ(strip.Content()->AnchoredPosition().x, -(length - 150 - 500));
    strip.finishThresholdOnClick = 0;
    strip.SelectedOnClick(0);
    world.RunFor(3);
    EXPECT_NEAR(strip.Content()->AnchoredPosition().x, 0, 1);
    strip.SelectedOnClick(9);
    world.RunFor(3);
    EXPECT_NEAR(strip.Content()->AnchoredPosition().x, -(length - 1000), 1);
}

TEST_F(ScrollViewSelectionTest, FindsItemsInRightToLeftLists) {
    auto& strip = MakeStrip<ScrollViewSelection>();
    strip.Content()->Mirror();
    // In the mirrored strip item 0 has to be the rightmost card, and places are positive because
    // they are counted from the right.
    std::ranges::reverse(cards);
    strip.SetUp(cards, 4);
    EXPECT_FLOAT_EQ(strip.Content()->AnchoredPosition().x, 4 * 320 + 150 - 500);
    strip.SelectedOnClick(9);
    world.RunFor(3);
    EXPECT_NEAR(strip.Content()->AnchoredPosition().x, 10 * 320 - 20 - 1000, 50);
    strip.SelectedOnClick(0);
    world.RunFor(3);
    EXPECT_NEAR(strip.Content()->AnchoredPosition().x, 0, 50);
}

TEST_F(ScrollViewSelectionTest, SelectsTheFirstItemIfTheCurrentOneIsRemoved) {
    auto& strip = MakeStrip<ScrollViewSelection>();
    std::vector few(cards.begin(), cards.begin() + 3);
    // In the second case item 2 exists, but the selected card 7 is not among the three, so item 0
    // is chosen instead. In the last case item 10 is beyond the ten cards.
    for (auto& [rects, item, expected] : {std::tuple(cards, 7, 7), {few, 2, 0}, {cards, 5, 5}, {cards, 10, 0}}) {
        selected.clear();
        strip.SetUp(rects, item);
        Frame();
        EXPECT_EQ(selected, std::vector{expected});
    }
    strip.SetUp({}, 0);
    strip.SelectedOnClick(1);
    Frame();
    // This is still the report of the last case: an empty strip ignores the click and reports
    // nothing.
    EXPECT_EQ(selected, std::vector{0});
}

TEST_F(ScrollViewSelectionTest, ScrollsItemsToTheTopOfAVerticalStrip) {
    auto& strip = MakeStrip<VerticalScrollViewSelection>();
    auto place = [&] { return strip.Content()->AnchoredPosition().y; };
    strip.SetUp(cards, 4);
    // A vertical strip puts the item at the top instead of the middle, so no half sizes are
    // involved.
    EXPECT_FLOAT_EQ(place(), 4 * 320);
    strip.finishThresholdOnClick = 0;
    strip.SelectedOnClick(9);
    world.RunFor(3);
    EXPECT_FLOAT_EQ(place(), strip.ContentHeight() - strip.ViewPortHeight());

    cards.clear();
    auto& shortStrip = MakeStrip<VerticalScrollViewSelection>(2);
    shortStrip.SetUp(cards, 1);
    // Two cards are 620 units high and fit into 1000, so there is nothing to scroll.
    EXPECT_FLOAT_EQ(shortStrip.Content()->AnchoredPosition().y, 0);
}
