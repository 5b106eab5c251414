#include "engine/input/GamepadLayouts.h"

#include "engine/base/Text.h"

namespace Engine {

std::optional<std::string> CorrectGuessedLayout(const std::string& layout, int axes, int buttons,
                                                std::string_view fromPlayer) {
    // SDL itself lists the triggers one after the other only if it guesses. Players' files name their platform.
    constexpr std::string_view StickAsTriggers = "lefttrigger:a2,righttrigger:a3,", Shoulder = "rightshoulder:b";
    const auto has = [&layout](std::string_view part) { return layout.find(part) != std::string::npos; };
    const auto button = [](int number) { return ":b" + std::to_string(number) + ","; };
    const bool mayMixAxes = has("rightx:a3,righty:a4,lefttrigger:a2,righttrigger:a5,");
    if ((!has(StickAsTriggers) && !mayMixAxes) || has("platform:")) return {};
    const std::string vendorAndProduct = layout.substr(8, 16);
    if (ToLower(fromPlayer).find(vendorAndProduct) != std::string::npos) return {};
    // SDL expects 15 buttons, two of them named C and Z. Gamepads for consoles have neither.
    if (buttons >= 12 && buttons <= 14 && has("rightshoulder:b7,")) {
        return layout.substr(0, layout.find(",a:")) +
               ",a:b1,b:b2,x:b0,y:b3,leftshoulder:b4,rightshoulder:b5,back:b8,start:b9,leftstick:b10,rightstick:b11,"
               "guide:b12,dpup:h0.1,dpdown:h0.4,dpleft:h0.8,dpright:h0.2,leftx:a0,lefty:a1,rightx:a2," +
               (mayMixAxes ? "righty:a5,lefttrigger:a3,righttrigger:a4," : "righty:a3,lefttrigger:b6,righttrigger:b7,");
    }
    if (mayMixAxes) return {};
    const bool hasStick = has("rightx:");
    std::string triggers = "lefttrigger:a5,righttrigger:a4,";
    if (hasStick || axes < 6) {
        const size_t shoulder = layout.find(Shoulder);
        if (shoulder == std::string::npos) return {};
        const int last = std::atoi(layout.c_str() + shoulder + Shoulder.size());
        const std::string left = button(last + 1), right = button(last + 2);
        // Without free buttons for them, the triggers are real, and the gamepad has no right stick.
        if (last + 2 >= buttons || has(left) || has(right)) return {};
        triggers = "lefttrigger" + left + "righttrigger" + right;
    }
    return Replace(layout, StickAsTriggers, hasStick ? triggers : "rightx:a2,righty:a3," + triggers);
}

}  // namespace Engine
