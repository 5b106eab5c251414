#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/widgets/ControllerBasedImage.h"

namespace Stratolance::Match {

/// Returns the first control of a device that triggers an action, such as "E" for the device "Keyboard/". Empty if
/// there is none. actions is the content of settings/PlayerInputActions.json; map is the group in it that contains the
/// action.
std::string ControlOf(const Engine::Json& actions, std::string_view map, std::string_view action,
                      std::string_view device);

/// Converts a key's name in the settings to the text printed on the key.
std::string KeyName(std::string key);

/// Returns the keys and mouse buttons for an action, such as "E / right mouse button".
std::string DesktopControlName(std::string_view action);

/// Colours of the controls' names in texts on dark and on white backgrounds.
constexpr std::string_view ControlsOnDark = "#FFC23D", ControlsOnWhite = "#9A5B00";

/// Returns a localized text in which names of actions in brackets are replaced by the player's controls: "Fire:
/// [FireMissile]" becomes "Fire: E / right mouse button". With a gamepad, it shows the sign of the button.
/// "[MoveAircraft.y]" names only the keys for up and down.
std::string NameControls(std::string_view textKey, std::string_view color = ControlsOnDark);

/// Keeps a text that names controls up to date when the player connects or disconnects a gamepad.
class ControlsText final : public ControllerFollower {
public:
    static void Show(Engine::Text& text, std::string_view textKey, std::string_view color = ControlsOnDark);

private:
    void Update(bool) override {
        if (!textKey.empty()) Get<Engine::Text>()->SetText(NameControls(textKey, color));
    }
    std::string textKey, color;
};

}  // namespace Stratolance::Match
