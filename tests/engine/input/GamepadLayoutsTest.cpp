#include "engine/input/GamepadLayouts.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/input/HardwareInput.h"

using namespace Engine;

TEST(GamepadLayouts, TheRightStickIsNotTheTriggers) {
    const struct {
        const char* guess;
        int axes, buttons;
        const char* corrected;
    } cases[] = {
        {"id,Pad,rightshoulder:b7,leftx:a0,lefty:a1,lefttrigger:a2,righttrigger:a3,", 6, 15,
         "id,Pad,rightshoulder:b7,leftx:a0,lefty:a1,rightx:a2,righty:a3,lefttrigger:a5,righttrigger:a4,"},
        {"id,Pad,back:b10,rightshoulder:b7,lefttrigger:a2,righttrigger:a3,crc:12ab,", 4, 15,
         "id,Pad,back:b10,rightshoulder:b7,rightx:a2,righty:a3,lefttrigger:b8,righttrigger:b9,crc:12ab,"},
        // Newer versions of SDL know the stick, but use its axes twice.
        {"id,Pad,rightshoulder:b7,rightx:a2,righty:a3,lefttrigger:a2,righttrigger:a3,crc:12ab,", 6, 10,
         "id,Pad,rightshoulder:b7,rightx:a2,righty:a3,lefttrigger:b8,righttrigger:b9,crc:12ab,"},
        // Real triggers: there are no buttons for them, or these do something else.
        {"id,Pad,rightshoulder:b7,lefttrigger:a2,righttrigger:a3,crc:12ab,", 4, 9, nullptr},
        {"id,Pad,back:b8,rightshoulder:b7,lefttrigger:a2,righttrigger:a3,crc:12ab,", 4, 15, nullptr},
        {"id,Pad,rightshoulder:b7,start:b9,lefttrigger:a2,righttrigger:a3,crc:12ab,", 4, 15, nullptr},
        {"id,Pad,lefttrigger:a2,righttrigger:a3,crc:12ab,", 4, 15, nullptr},
        // Not guessed
        {"id,Pad,rightshoulder:b7,rightx:a3,righty:a4,lefttrigger:a2,righttrigger:a5,crc:12ab,", 6, 15, nullptr},
        {"id,Pad,platform:Linux,rightshoulder:b7,lefttrigger:a2,righttrigger:a3,crc:12ab,", 6, 15, nullptr},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(CorrectGuessedLayout(one.guess, one.axes, one.buttons).value_or("unchanged"),
                  one.corrected ? one.corrected : "unchanged")
            << one.guess << " " << one.axes << " " << one.buttons;
    }
    const char* fromPlayer = "id,Mine,rightshoulder:b7,lefttrigger:a2,righttrigger:a3";
    EXPECT_EQ(CorrectGuessedLayout(fromPlayer + std::string(","), 6, 15, fromPlayer), std::nullopt);
}

namespace {
/// A gamepad with six axes that SDL doesn't know. SDL takes its right stick for the triggers.
struct UnknownGamepad {
    UnknownGamepad() {
        SDL_VirtualJoystickDesc description{};
        description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
        description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
        description.naxes = 6;
        description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
        description.vendor_id = 0x1234;
        description.product_id = 0x5678;
        description.name = "Unknown";
        description.axis_mask = 1 << SDL_CONTROLLER_AXIS_LEFTX | 1 << SDL_CONTROLLER_AXIS_LEFTY |
                                1 << SDL_CONTROLLER_AXIS_TRIGGERLEFT | 1 << SDL_CONTROLLER_AXIS_TRIGGERRIGHT;
        index = SDL_JoystickAttachVirtualEx(&description);
        joystick = SDL_JoystickOpen(index);
        // Both sticks are centred and both triggers released.
        for (int axis = 0; axis < 6; ++axis) SDL_JoystickSetVirtualAxis(joystick, axis, axis < 4 ? 0 : -32768);
    }
    ~UnknownGamepad() {
        SDL_JoystickClose(joystick);
        SDL_JoystickDetachVirtual(index);
    }
    int index;
    SDL_Joystick* joystick;
};

struct GamepadLayoutsOfTheMachine : testing::Test {
    GamepadLayoutsOfTheMachine() { SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); }
    ~GamepadLayoutsOfTheMachine() override {
        SDL_SetHint(SDL_HINT_GAMECONTROLLERCONFIG_FILE, "");
        SDL_SetHint(SDL_HINT_GAMECONTROLLERCONFIG, "");
    }

    static void Run(World& world, HardwareInput& hardware) {
        SDL_Event event;
        while (SDL_PollEvent(&event)) hardware.Handle(event);
        world.RunFrame();
    }
    static std::string LayoutOf(const char* id) {
        char* layout = SDL_GameControllerMappingForGUID(SDL_JoystickGetGUIDFromString(id));
        const std::string text = layout ? layout : "";
        SDL_free(layout);
        return text;
    }
};
}  // namespace

TEST_F(GamepadLayoutsOfTheMachine, TheFirstPushOfTheRightStickCounts) {
    World world;
    HardwareInput hardware(world);
    const UnknownGamepad unknown;
    Run(world, hardware);
    ASSERT_EQ(Input::Current().Gamepads().size(), 1u);
    const Gamepad& gamepad = Input::Current().Gamepads()[0];
    SDL_JoystickSetVirtualAxis(unknown.joystick, 2, -32768);
    Run(world, hardware);
    EXPECT_EQ(gamepad.sticks[1], Vector2(-1, 0));
    EXPECT_EQ(gamepad.buttons[size_t(GamepadButton::LeftTrigger)], 0);
    SDL_JoystickSetVirtualAxis(unknown.joystick, 2, 0);
    SDL_JoystickSetVirtualAxis(unknown.joystick, 4, 32767);
    Run(world, hardware);
    EXPECT_EQ(gamepad.sticks[1], Vector2());
    EXPECT_EQ(gamepad.buttons[size_t(GamepadButton::RightTrigger)], 1);

    // The last digits are the version of the firmware.
    EXPECT_NE(LayoutOf("050000005e040000200b000013050000").find("rightx:a2,"), std::string::npos);
    EXPECT_NE(LayoutOf("050000005e040000220b000013050000").find("rightx:a2,"), std::string::npos);
    EXPECT_NE(LayoutOf("050000004c050000f20d000000810000").find("rightx:a3,"), std::string::npos);
}

TEST_F(GamepadLayoutsOfTheMachine, LayoutsFromThePlayerStay) {
    const std::string file = testing::TempDir() + "gamepads.txt";
    std::ofstream(file) << "050000005e040000200b000000000000,Mine,a:b1,b:b0,platform:Linux,\n";
    SDL_SetHint(SDL_HINT_GAMECONTROLLERCONFIG_FILE, file.c_str());
    // Unlike those in a file, these needn't name their platform.
    SDL_SetHint(SDL_HINT_GAMECONTROLLERCONFIG,
                "ff000000341200007856000000007601,Mine,a:b1,b:b0,rightshoulder:b7,lefttrigger:a2,righttrigger:a3,");
    World world;
    HardwareInput hardware(world);
    EXPECT_NE(LayoutOf("050000005e040000200b000000000000").find("Mine,a:b1"), std::string::npos);
    const UnknownGamepad known;
    Run(world, hardware);
    ASSERT_EQ(Input::Current().Gamepads().size(), 1u);
    SDL_JoystickSetVirtualAxis(known.joystick, 2, 32767);
    Run(world, hardware);
    EXPECT_EQ(Input::Current().Gamepads()[0].buttons[size_t(GamepadButton::LeftTrigger)], 1);
}
