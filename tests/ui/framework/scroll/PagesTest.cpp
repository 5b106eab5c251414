/*
 * Checks two ways of paging through content: a scroll area that glides to the nearest stop when a
 * drag ends, and a carousel whose button moves on by one card. Both are measured by the scroll
 * position between 0 and 1, divided evenly among the items.
 */
#include <gmock/gmock.h>

#include "engine/ui/MakeView.h"
#include "support/LogLines.h"
#include "ui/framework/scroll/Carousel.h"
#include "ui/framework/scroll/ScrollTest.h"
#include "ui/framework/scroll/SnapScroll.h"

using namespace Stratolance;

namespace {
class PagesTest : public ScrollTest {};

class Card final : public Engine::Component {};

struct PagesView final : Engine::Component {
    Engine::Ref<Carousel> carousel;
    Engine::Ref<Card> cardTemplate;
    void Describe(Engine::Fields& fields) override { fields("carousel", carousel)("cardTemplate", cardTemplate); }
};
const Engine::RegisterComponents<Card, PagesView> registered;
}  // namespace

TEST_F(PagesTest, SnapScrollMovesToTheNearestStop) {
    auto& area = Make<Engine::ScrollArea>({1000, 500});
    area.Content()->SetHeight(4500);
    auto& snap = area.Owner().Add<SnapScroll>();
    snap.direction = SnapDirection::Vertical;
    // Five items give the stops 0, 0.25, 0.5, 0.75 and 1.
    snap.itemCount = 5;
    // Two cases lie exactly between stops and go to the even one: 0.625 × 4 = 2.5 becomes stop 2,
    // and 0.875 × 4 = 3.5 becomes stop 4.
    for (auto [released, stop] : {std::pair(0.6f, 0.5f), {0.625f, 0.5f}, {0.65f, 0.75f}, {0.875f, 1.0f}}) {
        Touch({960, 540});
        Drag({0, 100}, 2);
        // Set after the drag, so the release happens at an exact position but still ends a drag.
        area.SetVerticalPosition(released);
        Lift();
        // The content moves by 1 per second, so half the distance in seconds brings it halfway:
        // from 0.6 to 0.5 it is at 0.55 after 0.05 seconds.
        world.RunFor(std::abs(released - stop) / 2);
        EXPECT_NEAR(area.VerticalPosition(), (released + stop) / 2, 0.03f);
        world.RunFor(0.2);
        EXPECT_NEAR(area.VerticalPosition(), stop, 0.0001f);
    }

    // The movement ends if something else moves the content, or if the player touches it.
    Touch({960, 540});
    Drag({0, 100}, 2);
    area.SetVerticalPosition(0.6f);
    Lift();
    area.SetVerticalPosition(0);
    world.RunFor(0.5);
    EXPECT_EQ(area.VerticalPosition(), 0);
    area.SetVerticalPosition(0.6f);
    Touch({960, 540});
    Drag({0, 40}, 2);
    Lift();
    // This touch catches the content while it is moving to a stop. The finger then stays down, so
    // nothing may move until the later Lift.
    Touch({960, 540});
    Drag({0, -400}, 2);
    float held = area.VerticalPosition();
    world.RunFor(0.5);
    EXPECT_EQ(area.VerticalPosition(), held);

    auto& log = Support::LogLines::Of(world);
    snap.itemCount = 0;
    Lift();
    EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("Item count can not be zero")));
    // The canvas has no scroll area for the component to work on.
    canvas.Add<SnapScroll>();
    EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("Scroll Rect can not be null")));
}

TEST_F(PagesTest, TheCarouselFitsEachCardAndWrapsAround) {
    auto& view = Engine::MakeView<PagesView>();
    Carousel& carousel = *view.carousel;
    auto& area = *carousel.Owner().GetInChildren<Engine::ScrollArea>(true);
    auto& button = *carousel.Owner().GetInChildren<Engine::Button>(true);
    auto& frame = Engine::RectTransform::Of(carousel.Owner());
    carousel.Owner().SetParent(&canvas, false);
    frame.SetSize({800, 400});
    Frame();
    button.Click();  // Has no effect without cards.
    std::vector<Card*> cards;
    for (int i = 0; i < 3; ++i) carousel.AddCard<Card>(*view.cardTemplate, [&](Card& card) { cards.push_back(&card); });
    Frame();
    for (int i = 0; i < 3; ++i) {
        auto& rect = Engine::RectTransform::Of(cards[size_t(i)]->Owner());
        EXPECT_FLOAT_EQ(rect.Width(), 800);
        EXPECT_FLOAT_EQ(rect.Height(), 400);
        // The cards stand side by side, each as wide as the frame: they start at 0, 800 and 1600.
        EXPECT_FLOAT_EQ(rect.WorldCorners()[0].x, frame.WorldCorners()[0].x + 800 * float(i));
    }
    // Three cards have the positions 0, 0.5 and 1, and the click after the last card returns to
    // the first.
    for (float position : {0.5f, 1.0f, 0.0f, 0.5f}) {
        button.Click();
        EXPECT_FLOAT_EQ(area.HorizontalPosition(), position);
    }
    frame.SetSize({1200, 400});
    Frame();
    // The second card stays in view although every card has become wider.
    EXPECT_FLOAT_EQ(area.HorizontalPosition(), 0.5f);

    carousel.Clear();
    carousel.AddCard<Card>(*view.cardTemplate);
    Frame();
    // The three cleared cards no longer take up room, though no frame has passed between clearing
    // and adding.
    EXPECT_EQ(area.Content()->Size(), Engine::Vector2(1200, 400));
}
