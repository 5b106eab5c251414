/*
 * Decides which mode and map the next match uses, from three sources: the mode last played on this
 * device, a direct choice, and the mode of the party. Restore, Update and UpdateCache each notify
 * the observers, even if the values stay the same.
 */
#include "metagame/matchmaking/MetagameMatchParamsCache.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/EnvironmentData.h"
#include "protocol/social/party.pb.h"

namespace Stratolance {

void MetagameMatchParamsCache::Restore(bool onboardingCompleted) {
    // A party may already have told its mode.
    if (!gameMode.IsValid()) {
        auto [key, team] = EnvPlayerPrefs::GetLastPlayedGameMode<Team>();
        gameMode = {key, GameMode::Type::Online, team};
    }
    if (onboardingCompleted) {
        if (!gameMode.IsValid()) gameMode = GameMode::Online("payload");
        onEnvironmentsLoaded = configs.EnvironmentData().ExecuteWhenLoaded(
            [this](auto&) { environmentKey = configs.EnvironmentData().GetRandomEnvironmentKey(); });
    }
    NotifyObservers();
}

void MetagameMatchParamsCache::Update(const Stratolance::GameMode& newGameMode, const std::string& newEnvironmentKey) {
    gameMode = newGameMode;
    environmentKey = newEnvironmentKey;
    NotifyObservers();
}

void MetagameMatchParamsCache::UpdateCache(const protos::Party& party) {
    // A mode outside this list is ignored and leaves the earlier choice in place, so gameMode
    // never takes an unknown key from a party.
    for (const char* key : {"payload", "skirmish", "deathmatch", "freeForAll"}) {
        if (party.game_mode() == key) gameMode = GameMode::Online(key);
    }
    NotifyObservers();
}

}  // namespace Stratolance
