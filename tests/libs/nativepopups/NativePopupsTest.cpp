/*
 * Checks which result the popups report for a pressed button, using a fake dialog that answers
 * with a chosen index.
 */
#include "libs/nativepopups/NativePopups.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"

using namespace Dravo;
using testing::ElementsAre;

TEST(NativePopups, ReportThePressedButton) {
    Engine::World world;
    int pressed = 0;
    std::vector<std::string> buttons;
    Engine::Device::Of(world).SetDialogs([&](const Engine::Device::Dialog& dialog, auto& answer) {
        buttons = dialog.buttons;
        answer(pressed);
    });
    std::vector<int> answers;
    auto note = [&](auto answer) { answers.push_back(int(answer)); };
    for (pressed = -1; pressed < 3; ++pressed) {
        NativePopups::ShowMessage("title", "text", "Ok", note);
        NativePopups::ShowDialog("title", "text", "Yes", "No", note);
        NativePopups::ShowRate("title", "text", "Yes", "No", "Later", note);
        world.RunFrame(0.01);
    }
    EXPECT_THAT(buttons, ElementsAre("Yes", "Later", "No"));
    // Each row of three belongs to one index, starting with -1 for no button. The rating popup
    // gives 3, 1, 2, 0: its buttons are ordered Yes, Later, No, so index 1 means Later and is
    // reported as 2.
    EXPECT_THAT(answers, ElementsAre(1, 2, 3, 0, 1, 1, 0, 0, 2, 0, 0, 0));
    NativePopups::ShowMessage("title", "text", "Ok");
    world.RunFrame(0.01);
}
