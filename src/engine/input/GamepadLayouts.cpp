#include "engine/input/GamepadLayouts.h"

#include "engine/base/Text.h"

namespace Engine {

std::optional<std::string> CorrectGuessedLayout(const std::string& layout, int axes, int buttons,
                                                std::string_view fromPlayer) {
    // SDL itself lists the triggers one after the other only if it guesses. Players' files name their platform.
    constexpr std::string_view StickAsTriggers = "lefttrigger:a2,righttrigger:a3,", Shoulder = "rightshoulder:b";
    const auto has = [&layout](std::string_view part) { return layout.find(part) != std::string::npos; };
    const auto button = [](int number) { return ":b" + std::to_string(number) + ","; };
    if (!has(StickAsTriggers) || has("platform:")) return {};
    if (fromPlayer.find("lefttrigger:a2,righttrigger:a3") != fromPlayer.npos) return {};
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
