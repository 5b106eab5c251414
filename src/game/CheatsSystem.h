#pragma once

namespace Stratolance {

class GameInitializer;

/// Where builds for testers wire their cheats to the game. This build has none, so both do nothing.
class CheatsSystem {
public:
    static void Initialize() {}
    /// At the first connection, when the game's services are there.
    static void SetupCheats(GameInitializer&) {}
};

}  // namespace Stratolance
