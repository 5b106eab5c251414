#pragma once

namespace Stratolance {

class GameInitializer;

/// Entry points for test builds to connect their cheats to the game. This build has no cheats, so both functions do
/// nothing.
class CheatsSystem {
public:
    static void Initialize() {}
    /// Called at the first connection, when the game's services exist.
    static void SetupCheats(GameInitializer&) {}
};

}  // namespace Stratolance
