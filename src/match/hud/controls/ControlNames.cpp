/*
 * Turns names of actions into the keys, mouse buttons and gamepad signs that trigger them, and
 * puts these into localized texts. NameControls finds each name in brackets and passes it to
 * ControlName, which gets the desktop keys from DesktopControlName and, while a gamepad is
 * connected, puts the control found by ControlOf in front of them. The bindings are looked up in
 * settings/PlayerInputActions on each call. ControlsText remembers the text's key and colour, so
 * that it can build the same text again later.
 */
#include "match/hud/controls/ControlNames.h"

#include "core/input/ControllerInputManager.h"
#include "core/preferences/Settings.h"
#include "engine/base/EnumNames.h"
#include "engine/input/Input.h"
#include "engine/world/EntityLoader.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance::Match {

using Dravo::LocalizationManager;

std::string ControlOf(const Engine::Json& actions, std::string_view map, std::string_view action,
                      std::string_view device) {
    for (const Engine::Json& group : actions.at("maps")) {
        if (group.at("name") != map) continue;
        for (const Engine::Json& one : group.at("actions")) {
            if (one.at("name") != action) continue;
            for (const Engine::Json& binding : one.at("bindings")) {
                // A binding of several keys has no "path", so its "up" side stands for it: with
                // "Keyboard/W" there, the device "Keyboard/" gives "W".
                const std::string path = binding.value("path", binding.value("up", ""));
                if (path.starts_with(device)) return path.substr(device.size());
            }
        }
    }
    return "";
}

std::string KeyName(std::string key) {
    if (auto known = Engine::EnumFromName<Engine::Key>(key)) key = Engine::Input::Current().LabelOf(*known);
    for (std::string_view word : {"Left", "Right", "Digit"}) {
        // "LeftShift" becomes "Shift" and "Digit7" becomes "7". Arrows keep their side because the
        // next loop compares the whole name, and a key called just "Left" isn't cut down to
        // nothing.
        if (key.starts_with(word) && !key.ends_with("Arrow") && key.size() > word.size()) key.erase(0, word.size());
    }
    for (auto [arrow, sign] :
         {std::pair{"LeftArrow", "←"}, {"RightArrow", "→"}, {"UpArrow", "↑"}, {"DownArrow", "↓"}}) {
        if (key == arrow) return sign;
    }
    if (key == "Control") return LocalizationManager::GetLocalizedString("keyControl");
    if (key == "Space") return LocalizationManager::GetLocalizedString("keySpace");
    return key == "Escape" ? "Esc" : key;
}

namespace {

/// Suffix of an action's name in a text that means only its up and down keys.
constexpr std::string_view VerticalSuffix = ".y";

/// Returns the sign that the player sees on the screen for a gamepad's control. Sticks are named in words.
std::string GamepadControlName(const std::string& control) {
    if (control == "LeftStick" || control == "RightStick") {
        return LocalizationManager::GetLocalizedString("control" + control);
    }
    const ControllerType signs = Settings::PreferredControllerType;
    return "<sprite name=\"gamepad-" + std::string(Engine::EnumName(signs)) + "-" + control + "\">";
}

/// Returns the keys of a binding: one, both ends of an axis, or all four directions.
std::string KeysOf(const Engine::Json& binding, bool upAndDownOnly) {
    const bool hasFour = binding.contains("left") && !upAndDownOnly;
    // The order here is the order in the text: up, left, down, right gives "W A S D", while an
    // axis of two keys gives "W / S".
    std::array<std::string_view, 5> sides{"path", "up", "left", "down", "right"};
    // Texts name the key for climbing first.
    if (upAndDownOnly && Settings::InvertYAxis) std::swap(sides[1], sides[3]);
    std::string keys;
    for (std::string_view side : sides) {
        if (upAndDownOnly && (side == "left" || side == "right")) continue;
        // A missing side gives an empty path, which fails the test below. So single keys and axes
        // can share this loop, and bindings of other devices add nothing.
        std::string path = binding.value(side, "");
        constexpr std::string_view Keyboard = "Keyboard/";
        if (!path.starts_with(Keyboard)) continue;
        if (!keys.empty()) keys += hasFour ? " " : " / ";
        keys += KeyName(path.substr(Keyboard.size()));
    }
    return keys;
}

}  // namespace

std::string DesktopControlName(std::string_view action) {
    const bool upAndDownOnly = action.ends_with(VerticalSuffix);
    if (upAndDownOnly) action.remove_suffix(VerticalSuffix.size());
    const Engine::Json& maps = Engine::ContentJson("settings/PlayerInputActions").at("maps");
    std::string names;
    for (const Engine::Json& map : maps) {
        for (const Engine::Json& one : map.at("actions")) {
            if (one.at("name") != action || one.at("bindings").empty()) continue;
            // Only the first binding supplies keys, but mouse buttons are taken from all of them.
            // If a later map has the same action, its names replace these.
            names = KeysOf(one.at("bindings").front(), upAndDownOnly);
            for (const Engine::Json& binding : one.at("bindings")) {
                const std::string path = binding.value("path", "");
                if (!path.starts_with("Mouse/")) continue;
                names += " / " + LocalizationManager::GetLocalizedString("controlMouse" + path.substr(6));
            }
        }
    }
    // Moving the mouse steers, too, but the bindings list only its buttons.
    if (action == "MoveAircraft") names += " / " + LocalizationManager::GetLocalizedString("controlMouse");
    return names;
}

namespace {

std::string ControlName(std::string_view action) {
    // DesktopControlName still needs the suffix to leave out the keys for left and right. It is
    // cut off afterwards because ControlOf compares whole names.
    const std::string desktopName = DesktopControlName(action);
    if (!ControllerInputManager::Instance()->HasControllerConnected()) return desktopName;
    if (action.ends_with(VerticalSuffix)) action.remove_suffix(VerticalSuffix.size());
    const Engine::Json& actions = Engine::ContentJson("settings/PlayerInputActions");
    // The order matters: the first map that binds the action to the gamepad decides which sign is
    // shown.
    for (const char* map : {"Gameplay", "Gameplay-UI", "Dialogue"}) {
        const std::string control = ControlOf(actions, map, action, "Gamepad/");
        // The gamepad may only lie on the table.
        if (!control.empty()) return GamepadControlName(control) + " / " + desktopName;
    }
    return desktopName;
}

}  // namespace

std::string NameControls(std::string_view textKey, std::string_view color) {
    std::string text = LocalizationManager::GetLocalizedString(textKey);
    for (size_t begin = text.find('['); begin != text.npos; begin = text.find('[', begin)) {
        const size_t end = text.find(']', begin);
        // A bracket that is never closed ends the search, and the rest of the text stays as it is.
        if (end == text.npos) break;
        // ControlName gets a view into text, so the name must be complete before replace changes
        // that text.
        const std::string name = "<color=" + std::string(color) + ">" +
                                 ControlName(std::string_view(text).substr(begin + 1, end - begin - 1)) + "</color>";
        text.replace(begin, end + 1 - begin, name);
        // The search goes on behind the inserted name, so its own characters are never taken for
        // another action.
        begin += name.size();
    }
    return text;
}

void ControlsText::Show(Engine::Text& text, std::string_view textKey, std::string_view color) {
    // A text has one ControlsText at most: showing another key on it overwrites the old key and
    // colour. Both must be stored, since Update has nothing else to build the text from.
    auto& names = text.Owner().GetOrAdd<ControlsText>();
    names.textKey = textKey;
    names.color = color;
    text.SetText(NameControls(textKey, color));
}

}  // namespace Stratolance::Match
