/*
 * Drives the report screen like a player: sets a description, the disclaimer and a reason, watches
 * when the send button becomes active, then sends the report and has it refused.
 */
#include <gmock/gmock.h>

#include "screens/ScreenTest.h"
#include "screens/reports/ReportViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

using ReportTest = ScreenTest;

TEST_F(ReportTest, RequiresAReasonAndADescription) {
    wireframe.PresentViewController(
        factory.CreateReportViewController(ReportInfo::CreatePlayerReportInfo("p1", "Rival")));
    Run(40);
    ReportView& view = *world.FindFirst<ReportView>();
    std::vector<Engine::Toggle*> toggles = world.FindAll<Engine::Toggle>();
    // The disclaimer is a toggle too. Without it, the indices below count only the nine reasons.
    std::erase(toggles, view.disclaimerToggle.Get());
    ASSERT_EQ(toggles.size(), 9u);

    // 14 characters are one too few and 15 are enough, so the minimum length is tested on both
    // sides.
    view.reportDescriptionInput->SetText("Fourteen chars");
    view.disclaimerToggle->SetIsOn(true);
    toggles[0]->SetIsOn(true);
    EXPECT_FALSE(view.reportButton->Interactable());
    view.reportDescriptionInput->SetText("Fifteen letters");
    EXPECT_TRUE(view.reportButton->Interactable());
    toggles[7]->SetIsOn(true);
    EXPECT_EQ(view.ChosenOption(), ReportOption::Spam);
    EXPECT_TRUE(view.reportButton->Interactable());
    toggles[7]->SetIsOn(false);
    EXPECT_FALSE(view.reportButton->Interactable());
    toggles[7]->SetIsOn(true);

    view.reportButton->Click();
    // The second click must not send a second request.
    view.reportButton->Click();
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.reportsHandler.createReport"));
    EXPECT_EQ(client.Argument<protos::CreateReportArgs>().reason(), protos::Reason::Spam);
    client.Refuse("QV-500");
    Run(40);
    ASSERT_TRUE(world.FindFirst<GenericPopupView>());
    EXPECT_TRUE(world.FindFirst<ReportView>());
}

}  // namespace
