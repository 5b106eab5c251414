/*
 * Keeps the player's id in the preferences of the current world and raises an event when it
 * changes.
 */
#include "libs/modules/PlayerProfile.h"

#include "engine/world/World.h"

namespace Dravo {
namespace {
constexpr const char* Key = "Dravo.Core.PlayerProfile.PlayerId";
const Engine::WorldLocal<Engine::Event<>> changed;
}  // namespace

std::string PlayerProfile::PlayerId() {
    return Engine::World::Current().GetPreferences().GetString(Key);
}

void PlayerProfile::SetPlayerId(const std::string& value) {
    // Empty and unchanged ids are ignored, so handlers run only when there is a different id to
    // read.
    if (value.empty() || value == PlayerId()) return;
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    store.SetString(Key, value);
    store.Save();
    PlayerIdChanged().Raise();
}

Engine::Event<>& PlayerProfile::PlayerIdChanged() {
    return *changed;
}

}  // namespace Dravo
