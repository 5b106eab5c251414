#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/widgets/ControllerBasedImage.h"

namespace Stratolance::Match {

/// The first control of a device that works an action, without the device; empty when there is none. The actions are
/// those of a file in content/settings.
std::string ControlOf(const Engine::Json& actions, std::string_view map, std::string_view action,
                      std::string_view device);

/// As it stands on the key.
std::string KeyName(std::string key);

/// The keys and mouse buttons for an action: "E / right mouse button".
std::string DesktopControlName(std::string_view action);

/// The text of a key, with the controls that the player has in his hands in place of the names of actions:
/// "Fire: [FireMissile]" becomes "Fire: E / right mouse button", or "Fire: RT" for who holds a gamepad.
/// "[MoveAircraft.y]" names only the keys for up and down.
std::string NameControls(std::string_view textKey);

/// Beside a text that names controls: it stays true when the player takes up a gamepad or lays it down.
class ControlsText final : public ControllerFollower {
public:
    static void Show(Engine::Text& text, std::string_view textKey);

private:
    void Update(bool) override {
        if (!textKey.empty()) Get<Engine::Text>()->SetText(NameControls(textKey));
    }
    std::string textKey;
};

}  // namespace Stratolance::Match
