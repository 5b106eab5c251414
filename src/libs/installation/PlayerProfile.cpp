/*
 * Keeps the player's id in the preferences and tells listeners when it changes. Both methods that
 * change it save first and raise the event last, so a listener that calls PlayerId gets the new
 * state.
 */
#include "libs/installation/PlayerProfile.h"

#include "engine/world/World.h"

namespace Dravo {
namespace {
constexpr const char* PlayerIdKey = "Dravo.Core.PlayerProfile.PlayerId";
const Engine::WorldLocal<Engine::Event<>> changed;
}  // namespace

std::string PlayerProfile::PlayerId() {
    return Engine::World::Current().GetPreferences().GetString(PlayerIdKey);
}

void PlayerProfile::SetPlayerId(const std::string& value) {
    // An unchanged id causes neither a write nor an event.
    if (value.empty() || value == PlayerId()) return;
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    store.SetString(PlayerIdKey, value);
    store.Save();
    PlayerIdChanged().Raise();
}

// Raises the event even if no id was stored.
void PlayerProfile::ForgetPlayerId() {
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    store.Delete(PlayerIdKey);
    store.Save();
    PlayerIdChanged().Raise();
}

Engine::Event<>& PlayerProfile::PlayerIdChanged() {
    return *changed;
}

}  // namespace Dravo
