/*
 * Drives a small login form with real frames: the test sizes the screen, sends clicks and a key
 * event to the input and runs the world, which calls OnPanel to show the widgets and change the
 * panel's own fields. The test then reads or overwrites these fields.
 */
#include "engine/ui/DebugPanel.h"

#include <gtest/gtest.h>

#include "engine/ui/Pointer.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
class Login : public DebugPanel {
public:
    std::string name = "old";
    bool remember = false;
    int presses = 0;

    void OnPanel(DebugWidgets& gui) override {
        gui.BeginFitted({1000, 500});
        gui.Box({0, 0, 1000, 500});
        gui.Label({100, 20, 300, 40}, "Name:");
        gui.TextField({100, 100, 300, 60}, name);
        gui.Toggle({100, 200, 300, 60}, remember, "Remember");
        if (name != "hide" && gui.Button({100, 300, 300, 60}, "Log in")) ++presses;
        gui.End();
    }
};
const RegisterComponents<Login> registered;
}  // namespace

TEST(DebugPanel, WidgetsRespondToPointersAndKeys) {
    World world;
    Screen::Current().SetSize({2000, 1200});  // At this size the canvas is scaled by two and moved up by 100 pixels.
    auto& login = Entity::Create("login").Add<Login>();
    auto& input = InterfaceInput::Current();
    auto click = [&](Vector2 onPanel) {
        // Panel y runs downwards and screen y upwards, so panel (200, 330) becomes pixel (400,
        // 440).
        input.Click({onPanel.x * 2, 1200 - 100 - onPanel.y * 2});
        world.RunFrame();
    };
    world.RunFrame();
    world.RunFrame();
    click({200, 330});
    EXPECT_EQ(login.presses, 1);
    click({200, 230});
    EXPECT_TRUE(login.remember);
    EXPECT_EQ(login.presses, 1);

    // This point is near the right end of the field, behind "old", so the typed text is appended.
    click({390, 130});
    input.Push(KeyEvent{KeyEvent::Key::Text, "er"});
    world.RunFrame();
    EXPECT_EQ(login.name, "older");
    // OnPanel now skips the button, so a click on its old place counts no press.
    login.name = "hide";
    world.RunFrame();
    click({200, 330});
    EXPECT_EQ(login.presses, 1);

    login.SetEnabled(false);
    world.RunFrame();
    EXPECT_EQ(InterfaceRaycaster::Top({1000, 600}), nullptr);
}
