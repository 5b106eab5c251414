/*
 * Checks that the popup asking for a rating opens the store's dialog only after consent, and that
 * it closes in any case. The fixture replaces the device's review class with a fake that notes
 * each method in asked and reports error to the listener. EndsAfter shows a new popup, clicks and
 * tells whether it was dismissed.
 */
#include <gmock/gmock.h>

#include "core/audio/AudioManager.h"
#include "engine/device/Device.h"
#include "engine/ui/InputScript.h"
#include "engine/ui/Screen.h"
#include "screens/reminders/RatingViewController.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct RatingTest : testing::Test {
    RatingTest() {
        Engine::Screen::Of(world).SetSize({1280, 720});
        AudioManager::Create();
        Engine::Device::Of(world).SetClass(
            "ReviewManager",
            [this](std::string_view method, const std::vector<Engine::Json>&, const Engine::DeviceListener& listener) {
                asked.emplace_back(method);
                // Answers before the call returns, so both steps of the review fit into the few
                // frames after the click.
                listener("onComplete", {error, "info"});
                return Engine::Json();
            });
    }
    /// Clicks the button, and returns true if the popup closes.
    bool EndsAfter(const char* button) {
        RatingViewController popup;
        popup.PresentImplementation(false);
        // 60 frames of 0.02 make 1.2 seconds, enough for the popup to appear before it is clicked.
        for (int i = 0; i < 60; ++i) world.RunFrame(0.02);
        Engine::InputScript script;
        script.Click(std::string(button) + "@1");
        for (int frame = 1; frame < 10; ++frame) {
            script.Play(world, frame);
            world.RunFrame(0.02);
        }
        return popup.Dismissed();
    }

    Engine::World world{{.content = "content"}};
    std::vector<std::string> asked;
    std::string error;
};

TEST_F(RatingTest, ShowsTheStoresDialogOnlyIfThePlayerAgrees) {
    // "5,5" is a point near the corner of the screen, so it stands for a click beside the popup.
    for (const char* button : {"cancelButton", "closeButton", "5,5"}) EXPECT_TRUE(EndsAfter(button)) << button;
    EXPECT_THAT(asked, IsEmpty());
    EXPECT_TRUE(EndsAfter("okButton"));
    EXPECT_THAT(asked, ElementsAre("requestReviewFlow", "launchReviewFlow"));
}

TEST_F(RatingTest, EndsIfTheStoreFails) {
    error = "StoreNotFound";
    EXPECT_TRUE(EndsAfter("okButton"));
    // The failed first step must not be followed by a launch, but the popup still closes.
    EXPECT_THAT(asked, ElementsAre("requestReviewFlow"));
}

}  // namespace
