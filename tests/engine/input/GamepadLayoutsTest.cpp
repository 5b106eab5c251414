/*
 * Tests the correction of layouts that SDL guesses for gamepads it doesn't know, where the axes of
 * the right stick end up as triggers. The first two tests pass layout strings with counts of axes
 * and buttons straight to CorrectGuessedLayout. The tests of the fixture attach a virtual gamepad
 * to SDL, send its events through HardwareInput into a World and read the result from Input. In
 * both groups, a layout from the player takes precedence over a correction.
 */
#include "engine/input/GamepadLayouts.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <fstream>
#include <set>

#include "engine/input/HardwareInput.h"
#include "support/TemporaryFolder.h"

using namespace Engine;

// Triggers on a2 and a3 are the sign of a wrong guess. In the first row they move to a5 and a4, in
// the next two to b8 and b9, the buttons after the right shoulder b7. That needs at least ten
// buttons, since nine end at b8, and neither back nor start may lie on b8 or b9.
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
        // Both sides turn "no correction" into the same word, so that one comparison covers rows
        // with and without a corrected layout.
        EXPECT_EQ(CorrectGuessedLayout(one.guess, one.axes, one.buttons).value_or("unchanged"),
                  one.corrected ? one.corrected : "unchanged")
            << one.guess << " " << one.axes << " " << one.buttons;
    }
}

// Here the guess has the face buttons wrong, too. A right shoulder at b7, triggers on axes and 12
// to 14 buttons lead to a whole new layout that keeps just the id and the name. With 11 or 15
// buttons, a shoulder at b5 or triggers on buttons, the guess stays.
TEST(GamepadLayouts, ConsoleGamepadsHaveTheirOwnButtons) {
    // The name contains a colon, so it must not be read as an entry of the layout.
    const std::string pad = "030012ab0d0f0000ee00000011010000,Mega:a,a:b0,b:b1,x:b3,y:b4,";
    const std::string corrected =
        "030012ab0d0f0000ee00000011010000,Mega:a,a:b1,b:b2,x:b0,y:b3,leftshoulder:b4,rightshoulder:b5,back:b8,start:b9,"
        "leftstick:b10,rightstick:b11,guide:b12,dpup:h0.1,dpdown:h0.4,dpleft:h0.8,dpright:h0.2,leftx:a0,lefty:a1,"
        "rightx:a2,";
    // Four axes leave none for the triggers, which become the buttons b6 and b7. With six axes,
    // the triggers take a3 and a4, between the two axes of the right stick, a2 and a5.
    const std::string fourAxes = corrected + "righty:a3,lefttrigger:b6,righttrigger:b7,",
                      sixAxes = corrected + "righty:a5,lefttrigger:a3,righttrigger:a4,";
    const struct {
        const char* guess;
        int axes, buttons;
        std::string corrected;
    } cases[] = {
        {"rightshoulder:b7,rightx:a3,righty:a4,lefttrigger:a2,righttrigger:a5,crc:12ab,", 6, 14, sixAxes},
        {"rightshoulder:b7,lefttrigger:a2,righttrigger:a3,crc:12ab,", 4, 12, fourAxes},
        {"rightshoulder:b7,rightx:a2,righty:a3,lefttrigger:a2,righttrigger:a3,", 4, 13, fourAxes},  // SDL 3
        // Other gamepads, whose layout may be right
        {"rightshoulder:b7,rightx:a3,righty:a4,lefttrigger:a2,righttrigger:a5,", 6, 11, "unchanged"},
        {"rightshoulder:b7,rightx:a3,righty:a4,lefttrigger:a2,righttrigger:a5,", 6, 15, "unchanged"},
        {"rightshoulder:b5,rightx:a3,righty:a4,lefttrigger:a2,righttrigger:a5,", 6, 13, "unchanged"},
        {"rightshoulder:b7,rightx:a2,righty:a3,lefttrigger:b8,righttrigger:b9,", 4, 13, "unchanged"},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(CorrectGuessedLayout(pad + one.guess, one.axes, one.buttons).value_or("unchanged"), one.corrected)
            << one.guess << " " << one.axes << " " << one.buttons;
    }
    // The player has given SDL a layout for this model, or for another one.
    const std::string guess = pad + cases[0].guess;
    // The player's id matches although it is in capitals and has zeros where the guess has 12ab
    // and 11010000. With ef00 in place of ee00, as in the next check, it belongs to another model
    // and the correction applies.
    EXPECT_EQ(CorrectGuessedLayout(guess, 6, 14, "030000000D0F0000EE00000000000000,Mine,a:b0"), std::nullopt);
    EXPECT_EQ(CorrectGuessedLayout(guess, 6, 14, "030000000d0f0000ef00000000000000,Other,lefttrigger:a2"), sixAxes);
}

namespace {
/// A gamepad that SDL doesn't know. SDL takes its right stick for the triggers. `has` contains a bit for each
/// SDL_GameControllerButton that SDL expects.
struct UnknownGamepad {
    explicit UnknownGamepad(int axes = 6, int buttons = SDL_CONTROLLER_BUTTON_MAX, Uint32 has = 0) {
        SDL_VirtualJoystickDesc description{};
        description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
        description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
        description.naxes = Uint16(axes);
        description.nbuttons = Uint16(buttons);
        description.nhats = 1;
        description.button_mask = has;
        // In SDL's ids, these numbers appear with the low byte first: 0x1234 as 3412 and 0x5678 as
        // 7856. LayoutsFromThePlayerStay relies on this.
        description.vendor_id = 0x1234;
        description.product_id = 0x5678;
        description.name = "Unknown";
        // The right stick is left out, so SDL numbers the triggers right after the left stick, as
        // axes 2 and 3.
        description.axis_mask = 1 << SDL_CONTROLLER_AXIS_LEFTX | 1 << SDL_CONTROLLER_AXIS_LEFTY |
                                1 << SDL_CONTROLLER_AXIS_TRIGGERLEFT | 1 << SDL_CONTROLLER_AXIS_TRIGGERRIGHT;
        index = SDL_JoystickAttachVirtualEx(&description);
        joystick = SDL_JoystickOpen(index);
        // Both sticks are centred and both triggers released.
        for (int axis = 0; axis < axes; ++axis) SDL_JoystickSetVirtualAxis(joystick, axis, axis < 4 ? 0 : -32768);
    }
    ~UnknownGamepad() {
        SDL_JoystickClose(joystick);
        SDL_JoystickDetachVirtual(index);
    }
    int index;
    SDL_Joystick* joystick;
};

struct GamepadLayoutsOfTheMachine : testing::Test {
    // SDL withholds joystick events while no window has the focus, unless this hint is set.
    GamepadLayoutsOfTheMachine() { SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); }
    // Hints hold for the whole process. Without this, the layouts of one test would reach the next
    // ones.
    ~GamepadLayoutsOfTheMachine() override {
        SDL_SetHint(SDL_HINT_GAMECONTROLLERCONFIG_FILE, "");
        SDL_SetHint(SDL_HINT_GAMECONTROLLERCONFIG, "");
    }

    // SDL_PollEvent also reads the joysticks, so an axis or button that a test has set turns into
    // an event here. The frame then makes it visible in Input.
    static void Run(World& world, HardwareInput& hardware) {
        SDL_Event event;
        while (SDL_PollEvent(&event)) hardware.Handle(event);
        world.RunFrame();
    }
    static std::string LayoutOf(const char* id) {
        // SDL allocates this text and the caller has to free it. For an id without a layout it is
        // null, which becomes an empty text in which no search succeeds.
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
    // The correction has to be in force before the first movement: axis 2 at its lowest value is
    // the stick pushed left, not a trigger.
    SDL_JoystickSetVirtualAxis(unknown.joystick, 2, -32768);
    Run(world, hardware);
    EXPECT_EQ(gamepad.sticks[1], Vector2(-1, 0));
    EXPECT_EQ(gamepad.buttons[size_t(GamepadButton::LeftTrigger)], 0);
    SDL_JoystickSetVirtualAxis(unknown.joystick, 2, 0);
    // With six axes the right trigger lies on a4, as in the first row of the table above.
    SDL_JoystickSetVirtualAxis(unknown.joystick, 4, 32767);
    Run(world, hardware);
    EXPECT_EQ(gamepad.sticks[1], Vector2());
    EXPECT_EQ(gamepad.buttons[size_t(GamepadButton::RightTrigger)], 1);

    // The last digits are the version of the firmware.
    EXPECT_NE(LayoutOf("050000005e040000200b000013050000").find("rightx:a2,"), std::string::npos);
    EXPECT_NE(LayoutOf("050000005e040000220b000013050000").find("rightx:a2,"), std::string::npos);
    EXPECT_NE(LayoutOf("050000004c050000f20d000000810000").find("rightx:a3,"), std::string::npos);
}

// The mask below sets the bits 0 to 3 and 7 to 10. SDL numbers the buttons in the order of these
// bits, and the right shoulder, bit 10, is the eighth of them, hence number 7.
TEST_F(GamepadLayoutsOfTheMachine, TheLowerButtonOfAConsoleGamepadIsNotTheRightOne) {
    World world;
    HardwareInput hardware(world);
    // With these buttons, SDL expects the right shoulder to be number 7.
    const UnknownGamepad unknown(4, 13, 0b111'1000'1111);
    Run(world, hardware);
    ASSERT_EQ(Input::Current().Gamepads().size(), 1u);
    const Gamepad& gamepad = Input::Current().Gamepads()[0];
    // In the guess, button 1 would be East and button 7 the right shoulder. The new layout makes
    // them South and, because there are just four axes, the right trigger.
    SDL_JoystickSetVirtualButton(unknown.joystick, 1, 1);
    SDL_JoystickSetVirtualButton(unknown.joystick, 7, 1);
    // SDL's vertical axes point down, so the lowest value is a full push up, (0, 1) in the game.
    SDL_JoystickSetVirtualAxis(unknown.joystick, 3, -32768);
    Run(world, hardware);
    std::set<GamepadButton> pressed;
    for (size_t i = 0; i < gamepad.buttons.size(); ++i) {
        if (gamepad.buttons[i] > 0) pressed.insert(GamepadButton(i));
    }
    EXPECT_EQ(pressed, (std::set{GamepadButton::South, GamepadButton::RightTrigger}));
    EXPECT_EQ(gamepad.sticks[1], Vector2(0, 1));
}

TEST_F(GamepadLayoutsOfTheMachine, LayoutsFromThePlayerStay) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "gamepads.txt";
    // The temporary stream closes at the end of this statement, so the file is complete before SDL
    // reads it.
    std::ofstream(file) << "050000005e040000200b000000000000,Mine,a:b1,b:b0,platform:Linux,\n";
    // SDL reads this file when its game controller support starts, so the hint has to be set
    // before HardwareInput is created.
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
    // The layout looks just like a wrong guess, with the right shoulder on b7 and the triggers on
    // a2 and a3. Axis 2 stays the left trigger all the same, because the player said so.
    SDL_JoystickSetVirtualAxis(known.joystick, 2, 32767);
    Run(world, hardware);
    EXPECT_EQ(Input::Current().Gamepads()[0].buttons[size_t(GamepadButton::LeftTrigger)], 1);
}
