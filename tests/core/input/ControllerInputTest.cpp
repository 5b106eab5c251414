/*
 * Pushes gamepad and key events into a world's input queue, lets the world run for a moment and
 * compares what the controller manager announced. The fixture's handlers write into one list,
 * news, so the order of different announcements is checked as well. After both advances the time
 * and empties that list, so its result covers the time since the last call.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/input/ControllerInputManager.h"
#include "core/input/DialogueKeys.h"
#include "data/match/ControllerInputData.h"

using namespace Stratolance;
using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
// The subscriptions are declared last and thus released first, while the list that their handlers
// write to still exists.
struct ControllerInputTest : testing::Test {
    World world{{.content = "content"}};
    ControllerInputData configuration;
    std::vector<std::string> news;
    Subscriptions all;

    // Switches support on in both places that can forbid it, the player's setting and the
    // configuration, before the manager starts. Subscribing comes after Initialize, but before the
    // world runs.
    ControllerInputManager& Start() {
        Settings::ControllerSupportOn = true;
        configuration.Load({.enabled = true});
        ControllerInputManager::Initialize(configuration);
        auto& manager = *ControllerInputManager::Instance();
        // Builds a handler that puts a word before the device's name, such as "new A". The inner
        // function copies the word, because it outlives this call.
        auto devices = [this](std::string what) {
            return [this, what](const ControllerInputManager::Devices& devices) {
                for (auto& device : devices) news.push_back(what + device.name);
            };
        };
        all += manager.OnDevicesConnected.Subscribe(devices("new "));
        all += manager.OnDevicesDisconnected.Subscribe(devices("lost "));
        all += manager.OnToast.Subscribe([this](const std::string& text) { news.push_back(text); });
        all += manager.OnControllerConnected.Subscribe([this] { news.push_back("connected"); });
        all += manager.OnControllerDisconnected.Subscribe([this] { news.push_back("disconnected"); });
        return manager;
    }
    // The event just waits in the queue until After lets the world run.
    void Push(InputEvent event) { Input::Of(world).Queue().Push(std::move(event)); }
    std::vector<std::string> After(double seconds) {
        world.RunFor(seconds);
        return std::exchange(news, {});
    }
};

TEST_F(ControllerInputTest, DetectsGamepadsWithinTwoSeconds) {
    ControllerInputManager& manager = Start();
    EXPECT_THAT(After(0.1), IsEmpty());
    Push(GamepadAdded{{.id = 1, .family = GamepadFamily::Playstation, .name = "A"}});
    EXPECT_THAT(After(2.1),
                ElementsAre("new A", "<sprite name=\"icon-controller\"> inputDeviceConnectedToast", "connected"));
    EXPECT_EQ(manager.GetConnectedControllerType(), ControllerType::Playstation);
    // Load brings back the saved value over this None, which shows that detection stored the type
    // and did not merely set it in memory.
    Settings::PreferredControllerType = ControllerType::None;
    Settings::Load();
    EXPECT_EQ(Settings::PreferredControllerType.Get(), ControllerType::Playstation) << "the gamepad's type was saved";
    Settings::PreferredControllerType = ControllerType::Xbox;
    // A restart detects the gamepad again, but must not replace the type that is already chosen.
    ControllerInputManager::Initialize(configuration);
    After(2.1);
    EXPECT_EQ(Settings::PreferredControllerType.Get(), ControllerType::Xbox) << "the player chose other signs";

    Push(GamepadAdded{{.id = 2, .name = "B"}});
    After(2.1);
    Push(GamepadRemoved{1});
    // Losing one gamepad is announced as "disconnected" even though B remains.
    // HasControllerConnected tells whether any is left.
    EXPECT_THAT(After(2.1), ElementsAre("lost A", HasSubstr("inputDeviceDisconnectedToast"), "disconnected"));
    EXPECT_TRUE(manager.HasControllerConnected());
    EXPECT_TRUE(manager.PlayerInputActions().Metagame.Enabled()) << "the other gamepad still works";

    Push(GamepadRemoved{2});
    After(2.1);
    EXPECT_FALSE(manager.HasControllerConnected());
    EXPECT_FALSE(manager.PlayerInputActions().Metagame.Enabled());
}

TEST_F(ControllerInputTest, IgnoresGamepadsIfSupportIsSwitchedOff) {
    ControllerInputManager& manager = Start();
    Push(GamepadAdded{{.id = 1, .name = "A"}});
    After(0.1);
    manager.ChangeControllerSupportSetting(false);
    // Three seconds is longer than the two that detection may take, so a gamepad found in spite of
    // the setting would show up here.
    EXPECT_THAT(After(3), ElementsAre("disconnected"));
    // The map is remembered but not enabled. It becomes active below, once support is switched on
    // again, without a second call.
    manager.SwitchCurrentActionMap(ActionMap::Gameplay);
    EXPECT_FALSE(manager.PlayerInputActions().Gameplay.Enabled());
    manager.ChangeControllerSupportSetting(true);
    EXPECT_THAT(After(2.1), ElementsAre("new A", HasSubstr("icon-controller"), "connected"));
    EXPECT_TRUE(manager.PlayerInputActions().Gameplay.Enabled());

    ControllerInputManager::Initialize(configuration);
    EXPECT_THAT(After(0.1), ElementsAre("new A", HasSubstr("icon-controller"), "connected"))
        << "after a restart, the gamepad is detected again";
    // The configuration can forbid gamepads as well, even while the player's setting allows them.
    configuration.Load({.enabled = false});
    ControllerInputManager::Initialize(configuration);
    EXPECT_THAT(After(3), ElementsAre("disconnected"));
    manager.SwitchCurrentActionMap(ActionMap::Gameplay);
    EXPECT_FALSE(manager.PlayerInputActions().Gameplay.Enabled());
}

TEST_F(ControllerInputTest, GamepadsWorkBeforeTheConfigurationIsKnown) {
    Settings::ControllerSupportOn = true;
    // The manager exists and tracks gamepads before Initialize, but shows no toast yet.
    auto& manager = *ControllerInputManager::Instance();
    all += manager.OnToast.Subscribe([this](const std::string& text) { news.push_back(text); });
    Push(GamepadAdded{{.id = 1, .name = "A"}});
    EXPECT_THAT(After(2.1), IsEmpty());
    EXPECT_TRUE(manager.HasControllerConnected());
    Start();
    // Start subscribes to toasts a second time, so one toast could be listed twice. That is why
    // just one entry is looked for.
    EXPECT_THAT(After(0.1), testing::Contains("connected"));
}

TEST_F(ControllerInputTest, OnlyOneActionMapIsActiveAtATime) {
    ControllerInputManager& manager = Start();
    auto& actions = manager.PlayerInputActions();
    auto note = [this](const InputAction& action) { news.push_back(action.Name()); };
    all += actions.Gameplay.FireMachineGun.OnPerformed.Subscribe(note);
    all += actions.Gameplay.FireMissile.OnPerformed.Subscribe(note);
    all += actions.Metagame.Select.OnPerformed.Subscribe(note);
    Push(GamepadAdded{{.id = 1, .family = GamepadFamily::Switch}});
    After(0.1);
    // Queues pressing and releasing together, then runs the world briefly and returns the names of
    // the actions that were performed.
    auto press = [&](GamepadButton button) {
        Push(GamepadButtonChange{1, button, 1});
        Push(GamepadButtonChange{1, button, 0});
        return After(0.05);
    };
    EXPECT_THAT(press(GamepadButton::South), ElementsAre("Select"));
    EXPECT_THAT(press(GamepadButton::LeftTrigger), IsEmpty());
    manager.SwitchCurrentActionMap(ActionMap::Gameplay);
    // The same button selected something in the menus a moment ago. Its action belongs to the
    // other map, so now it does nothing.
    EXPECT_THAT(press(GamepadButton::South), IsEmpty());
    EXPECT_THAT(press(GamepadButton::LeftTrigger), ElementsAre("FireMachineGun"));
    EXPECT_THAT(press(GamepadButton::LeftShoulder), ElementsAre("FireMachineGun"));
    EXPECT_THAT(press(GamepadButton::RightShoulder), ElementsAre("FireMissile"));
}

TEST_F(ControllerInputTest, KeysOnlyContinueTheTopmostDialogue) {
    ControllerInputManager& manager = Start();
    const auto open = [this](const char* name) {
        return std::make_unique<DialogueKeys>([this, name] { news.push_back(name); });
    };
    const auto press = [this] {
        Push(KeyChange{Key::Space, true});
        Push(KeyChange{Key::Space, false});
        return After(0.05);
    };
    After(0.1);
    // Dialogues may end in either order, so both are tried: the one that remains must get the key.
    for (const bool lowerEndsFirst : {true, false}) {
        auto lower = open("lower"), upper = open("upper");
        EXPECT_THAT(press(), ElementsAre("upper"));
        upper->SetCovered(true);
        // Uncovering the lower dialogue must not hand it the keys while the upper one is open,
        // even though that one is covered.
        lower->SetCovered(false);
        EXPECT_EQ(manager.CurrentActionMap(), ActionMap::Metagame);
        EXPECT_FALSE(DialogueKeys::HoldBackKey());
        upper->SetCovered(false);

        (lowerEndsFirst ? lower : upper).reset();
        EXPECT_THAT(press(), ElementsAre(lowerEndsFirst ? "upper" : "lower"));
        // An uncovered dialogue is still open, so the key is held back. After the last one ends,
        // this turns false.
        EXPECT_TRUE(DialogueKeys::HoldBackKey());
        (lowerEndsFirst ? upper : lower).reset();
        EXPECT_EQ(manager.CurrentActionMap(), ActionMap::Metagame);
        EXPECT_FALSE(DialogueKeys::HoldBackKey());
    }
}
}  // namespace
