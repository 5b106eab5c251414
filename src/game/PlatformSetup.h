#pragma once

#include <string>

#include "engine/world/Task.h"
#include "platform/Runtime/API/PlayerInfoFromProvider.h"

namespace Harrowen::Platform {
class HarrowenPlatform;
}

namespace Stratolance {

/// The game's one instance of the maker's platform. Nothing waits for it, and no failure of it keeps the game from
/// starting. Main thread only.
class PlatformSetup {
public:
    /// Null before the first build and when none succeeded.
    static Harrowen::Platform::HarrowenPlatform* Instance();
    /// For the account of this installation. An instance that is there ends first.
    static void InitializePlatform();
    /// The player as the metagame server knows him: another account than before means another instance.
    static void SetPlayerId(const std::string& playerId);

    /// Signs the player in to the games service of his phone, as far as there is one.
    static Engine::Task<Harrowen::Platform::ProviderLogin> LoginWithGooglePlayGames();

    /// Tells the analytics what the device knows of the player's age. Once for each start.
    static void RequestAgeAssurance();
};

}  // namespace Stratolance
