/*
 * Opens the rush popups over the quests screen and checks that repeated clicks and a passing
 * deadline leave the navigation in order. The clock reads the fixture's own time, so a test moves
 * it by changing that number and running the world.
 */
#include "screens/ScreenTest.h"
#include "screens/events/RushPopups.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/workshop/WorkshopViewController.h"

using namespace Stratolance;

namespace {

struct RushPopupsTest : ScreenTest {
    RushPopupsTest() {
        world.Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
        wireframe.PresentViewController(factory.CreateQuestsViewController());
    }
    // Takes over the popup and returns its view. The cast throws if the view is of another type.
    RushPopupView& Open(std::unique_ptr<ViewController> popup) {
        wireframe.CurrentViewController()->PresentViewController(std::move(popup));
        Run(3);
        return dynamic_cast<RushPopupView&>(*wireframe.CurrentViewController()->PresentedViewController()->View());
    }

    int64_t now = 1'704'448'800 + 3600;
};

TEST_F(RushPopupsTest, CloseOnceEvenIfTheEventEndsMeanwhile) {
    std::unique_ptr<ViewController> popups[] = {factory.CreateJetRushViewController(),
                                                factory.CreateBattleRushPopupViewController(),
                                                factory.CreateSupplyRushPopupViewController()};
    for (auto& popup : popups) {
        RushPopupView& view = Open(std::move(popup));
        // Jumps 2,592,000 seconds ahead while the popup is open. The jumps add up, so the second
        // popup already opens 30 days later.
        now += 30 * 24 * 3600;
        Run(3);
        view.closeButton->Click();
        view.closeButton->Click();
        Run(60);
        EXPECT_FALSE(wireframe.CurrentViewController()->IsPresentingViewController());
    }
}

TEST_F(RushPopupsTest, LeadToTheWorkshop) {
    RushPopupView& view = Open(factory.CreateJetRushViewController());
    // The close button comes first, yet the workshop must still open.
    view.closeButton->Click();
    view.okButton->Click();
    view.okButton->Click();
    Run(60);
    EXPECT_TRUE(dynamic_cast<WorkshopViewController*>(wireframe.CurrentViewController()));
}

}  // namespace
