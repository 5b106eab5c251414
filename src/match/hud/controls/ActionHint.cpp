#include "match/hud/controls/ActionHint.h"

#include "engine/base/EnumNames.h"
#include "engine/ui/ViewMaker.h"
#include "engine/world/EntityLoader.h"
#include "match/hud/controls/DesktopControls.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<ActionHint> registeredActionHint;

/// The first control of a device that works an action, without the device; empty when there is none.
std::string ControlOf(const Engine::Json& actions, std::string_view map, std::string_view action,
                      std::string_view device) {
    for (const Engine::Json& group : actions.at("maps")) {
        if (group.at("name") != map) continue;
        for (const Engine::Json& one : group.at("actions")) {
            if (one.at("name") != action) continue;
            for (const Engine::Json& binding : one.at("bindings")) {
                const std::string path = binding.value("path", binding.value("up", ""));
                if (path.starts_with(device)) return path.substr(device.size());
            }
        }
    }
    return "";
}

/// As it stands on the key.
std::string KeyName(std::string key) {
    for (std::string_view word : {"Left", "Right", "Digit"}) {
        if (key.starts_with(word) && !key.ends_with("Arrow") && key.size() > word.size()) key.erase(0, word.size());
    }
    if (key == "Control") return "Ctrl";
    return key == "Escape" ? "Esc" : key;
}
}  // namespace

void ActionHint::Describe(Engine::Fields& fields) {
    fields("map", map)("action", action)("buttonImage", buttonImage)("keyImage", keyImage)("keyText", keyText);
}

void ActionHint::OnCreate() {
    if (!keyText) Engine::ViewMaker(*this, Engine::RectTransform::Of(Owner())).Make();
}

void ActionHint::Update(bool wanted) {
    if (wanted) {
        const std::string button =
            ControlOf(Engine::ContentJson("settings/PlayerInputActions"), map, action, "Gamepad/");
        const ControllerType type = Settings::PreferredControllerType;
        buttonImage->SetPicture("gamepad-" + std::string(Engine::EnumName(type)) + "-" + button);
        buttonImage->Owner().SetActive(!button.empty());
        return keyImage->Owner().SetActive(false);
    }
    const std::string key = ControlOf(Engine::ContentJson("settings/KeyboardActions"), map, action, "Keyboard/");
    buttonImage->Owner().SetActive(false);
    keyImage->Owner().SetActive(Settings::DisplayButtonsDuringGameplay && !key.empty());
    keyText->SetText(KeyName(key));
}

}  // namespace Stratolance::Match
