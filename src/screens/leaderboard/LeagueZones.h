#pragma once

#include "metagame/leaderboards/Leaderboard.h"

namespace Stratolance {

struct League;

/// Number of players at the top of a league's board who are promoted, and at its bottom who are demoted, when the
/// period ends. The two zones never overlap.
struct LeagueZones {
    int promoted = 0, demoted = 0;

    LeagueZones() = default;
    /// Computes the zones for the players on the board. maxBracketSize is the number of players that a full board has.
    LeagueZones(const PlayerLeaderboard& board, const League& league, int maxBracketSize);
};

}  // namespace Stratolance
