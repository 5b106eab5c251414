#pragma once

#include <cstdint>

namespace Stratolance {

class MetagameArenaCache;
struct ArenaPlayerEntry;

/// Analytics events of the arena screens. `playerPower` is the power of the player's squad as the screen shows it.
struct ArenaReports {
    static void ArenaEntered(const MetagameArenaCache& arena);
    static void ArenaOpponentListDisplayed(const MetagameArenaCache& arena, int64_t playerPower);
    static void ArenaOpponentListRefreshed(const MetagameArenaCache& arena, int64_t playerPower, int64_t costHard);
    /// Reports the opponent whom the player picked from the challenge line-up.
    static void ArenaOpponentSelected(const MetagameArenaCache& arena, int64_t playerPower,
                                      const ArenaPlayerEntry& opponent);
    static void ArenaSquadFormationEntered();
    /// Reports the start of the replay of arena.LastMatch(). Does nothing if there was no match.
    static void ArenaBattleStarted(const MetagameArenaCache& arena);
    /// Reports that the player skipped the rest of the replay. `secondsLeft` is the time that it would still have
    /// taken.
    static void ArenaBattleSkipped(const MetagameArenaCache& arena, float secondsLeft);
};

}  // namespace Stratolance
