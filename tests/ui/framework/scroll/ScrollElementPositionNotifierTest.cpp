/*
 * Checks that a notifier reports where a row is relative to the visible area, once per change and
 * only when a frame is run. The row takes up 700 to 800 in the content and 500 units are visible,
 * so it is fully inside while the content is scrolled by 300 to 700.
 */
#include "ui/framework/scroll/ScrollElementPositionNotifier.h"

#include "ui/framework/scroll/ScrollTest.h"

using namespace Stratolance;

using ScrollElementPositionNotifierTest = ScrollTest;

TEST_F(ScrollElementPositionNotifierTest, ReportsTheElementsPositionWheneverItChanges) {
    using enum ScrollElementPositionNotifier::ViewPortRelativePosition;
    auto& area = Make<Engine::ScrollArea>({600, 500});
    area.Content()->SetHeight(2000);
    area.inertia = false;
    auto& row = Engine::RectTransform::Of(Engine::Entity::Create("Row", &area.Content()->Owner()));
    row.Dock(Engine::Side::Top, {600, 100}, {0, 700});
    Frame();

    std::vector<ScrollElementPositionNotifier::ViewPortRelativePosition> told;
    auto notifier =
        std::make_unique<ScrollElementPositionNotifier>(area, row, [&](auto position) { told.push_back(position); });
    EXPECT_TRUE(told.empty());
    Frame();
    EXPECT_EQ(told, std::vector({BELOW}));
    auto scroll = [&](float place) {
        told.clear();
        area.Content()->SetAnchoredPosition({0, place});
        Frame();
        return told;
    };
    EXPECT_EQ(scroll(299), std::vector<decltype(BELOW)>());  // One unit of the element is still hidden.
    EXPECT_EQ(scroll(301), std::vector({INSIDE}));
    EXPECT_EQ(scroll(699), std::vector<decltype(BELOW)>());
    EXPECT_EQ(scroll(701), std::vector({ABOVE}));

    Touch({960, 540});
    Drag({0, -250}, 5);
    // The drag brings the content back from 701 into that range.
    EXPECT_EQ(told, std::vector({ABOVE, INSIDE}));
    row.Owner().DestroyNow();
    Drag({0, -20}, 2);
    // The destroyed row is reported once, although the drag lasts two frames.
    EXPECT_EQ(told, std::vector({ABOVE, INSIDE, NOT_TRACKING}));
    notifier.reset();
    Drag({0, -20}, 2);
    // Nothing is reported after the notifier is gone.
    EXPECT_EQ(told.size(), 3);
}
