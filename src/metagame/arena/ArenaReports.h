#pragma once

#include <cstdint>

namespace Stratolance {

class MetagameArenaCache;
struct ArenaPlayerEntry;

/// What the arena's screens report about themselves. The power is that of the player's squad as they show it.
struct ArenaReports {
    static void ArenaEntered(const MetagameArenaCache& arena);
    static void ArenaOpponentListDisplayed(const MetagameArenaCache& arena, int64_t playerPower);
    static void ArenaOpponentListRefreshed(const MetagameArenaCache& arena, int64_t playerPower, int64_t costHard);
    /// One of the line-up.
    static void ArenaOpponentSelected(const MetagameArenaCache& arena, int64_t playerPower,
                                      const ArenaPlayerEntry& opponent);
    static void ArenaSquadFormationEntered();
    /// The last battle is shown.
    static void ArenaBattleStarted(const MetagameArenaCache& arena);
    /// So many seconds before its end.
    static void ArenaBattleSkipped(const MetagameArenaCache& arena, float secondsLeft);
};

}  // namespace Stratolance
