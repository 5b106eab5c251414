/*
 * Binds the named actions to the maps of the loaded asset, and throws while they are being
 * constructed if the asset lacks one, so no reference is left unbound.
 */
#include "core/input/PlayerInputActions.h"

#include "engine/world/EntityLoader.h"

namespace Stratolance {
namespace {
template <class T>
T& Existing(T* found, std::string_view name) {
    if (!found) throw std::runtime_error("PlayerInputActions.json has no " + std::string(name));
    return *found;
}
}  // namespace

PlayerInputActions::Map::Map(Engine::InputActions& actions, std::string_view name)
    : map(Existing(actions.FindMap(name), name)) {}

// The flag behind Enabled() changes only here; SetKeysEnabled leaves it as it is.
void PlayerInputActions::Map::SetEnabled(bool value) {
    enabled = value;
    for (std::string_view group : {"Gamepad", ""}) value ? map.Enable(group) : map.Disable(group);
}

Engine::InputAction& PlayerInputActions::Map::Action(std::string_view name) {
    return Existing(map.Find(name), name);
}

PlayerInputActions::PlayerInputActions(Engine::Input& input)
    : Asset(input, Engine::ContentJson("settings/PlayerInputActions")) {}

}  // namespace Stratolance
