#pragma once

#include "metagame/leaderboards/Leaderboard.h"

namespace Stratolance {

struct League;

/// How many rows of a league's board move up and down when the period ends. They never overlap.
struct LeagueZones {
    int promoted = 0, demoted = 0;

    LeagueZones() = default;
    /// A bracket with fewer players than it could have scales the league's zones down.
    LeagueZones(const PlayerLeaderboard& board, const League& league, int maxBracketSize);
};

}  // namespace Stratolance
