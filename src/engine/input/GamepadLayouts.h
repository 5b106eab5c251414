#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// Layouts of gamepads that some versions of SDL don't know or confuse with others, in SDL's own format.
constexpr const char* MissingLayouts[] = {
    "050000005e040000200b000000000000,Xbox One S Controller,a:b0,b:b1,back:b10,dpdown:h0.4,dpleft:h0.8,dpright:h0.2,"
    "dpup:h0.1,guide:b12,leftshoulder:b6,leftstick:b13,lefttrigger:a5,leftx:a0,lefty:a1,rightshoulder:b7,"
    "rightstick:b14,righttrigger:a4,rightx:a2,righty:a3,start:b11,x:b3,y:b4",
    "050000005e040000220b000000000000,Xbox Elite 2 Controller,a:b0,b:b1,back:b10,dpdown:h0.4,dpleft:h0.8,dpright:h0.2,"
    "dpup:h0.1,guide:b12,leftshoulder:b6,leftstick:b13,lefttrigger:a5,leftx:a0,lefty:a1,rightshoulder:b7,"
    "rightstick:b14,righttrigger:a4,rightx:a2,righty:a3,start:b11,x:b3,y:b4",
    "050000004c050000f20d000000810000,DualSense Edge Controller,a:b0,b:b1,back:b8,dpdown:h0.4,dpleft:h0.8,dpright:h0.2,"
    "dpup:h0.1,guide:b10,leftshoulder:b4,leftstick:b11,lefttrigger:a2,leftx:a0,lefty:a1,rightshoulder:b5,"
    "rightstick:b12,righttrigger:a5,rightx:a3,righty:a4,start:b9,x:b3,y:b2"};

/// Corrects the layout that SDL guesses for an unknown gamepad if it takes the right stick for the triggers, or
/// confuses the buttons of a gamepad for consoles. Empty if there is nothing to correct. `axes` and `buttons` are the
/// numbers that the gamepad has. `fromPlayer` contains the layouts that the player has given to SDL in an environment
/// variable. Some of them look like a guess, so the models of gamepads that they name are never corrected.
std::optional<std::string> CorrectGuessedLayout(const std::string& layout, int axes, int buttons,
                                                std::string_view fromPlayer = "");

}  // namespace Engine
