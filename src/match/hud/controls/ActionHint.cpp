/*
 * Shows the control bound to an action, either as a gamepad button's picture or as a key with its
 * name. Update looks the binding up in the input settings and shows at most one of the two images.
 */
#include "match/hud/controls/ActionHint.h"

#include "engine/base/EnumNames.h"
#include "engine/ui/ViewMaker.h"
#include "engine/world/EntityLoader.h"
#include "match/hud/controls/ControlNames.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ActionHint> registered;

void ActionHint::Describe(Engine::Fields& fields) {
    fields("map", map)("action", action)("buttonImage", buttonImage)("keyImage", keyImage)("keyText", keyText);
}

void ActionHint::OnCreate() {
    // The key's text stands for all the widgets: a layout that provides it has to provide both
    // images too.
    if (!keyText) Engine::ViewMaker(*this, Engine::RectTransform::Of(Owner())).Make();
}

void ActionHint::Update(bool wanted) {
    const Engine::Json& actions = Engine::ContentJson("settings/PlayerInputActions");
    if (wanted) {
        const std::string button = ControlOf(actions, map, action, "Gamepad/");
        const ControllerType type = Settings::PreferredControllerType;
        buttonImage->SetPicture("gamepad-" + std::string(Engine::EnumName(type)) + "-" + button);
        // An action without a gamepad binding shows nothing.
        buttonImage->Owner().SetActive(!button.empty());
        return keyImage->Owner().SetActive(false);
    }
    const std::string key = ControlOf(actions, map, action, "Keyboard/");
    buttonImage->Owner().SetActive(false);
    // The display setting hides only keys; gamepad buttons are shown regardless.
    keyImage->Owner().SetActive(Settings::DisplayButtonsDuringGameplay && !key.empty());
    keyText->SetText(KeyName(key));
}

}  // namespace Stratolance::Match
