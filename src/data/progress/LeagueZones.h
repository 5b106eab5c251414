#pragma once

namespace Stratolance {

struct League;

/// Number of players at the top of a league's board who are promoted, and at its bottom who are demoted, when the
/// period ends. The two zones never overlap. The game shows them, and the server promotes and demotes by them.
struct LeagueZones {
    int promoted = 0, demoted = 0;

    LeagueZones() = default;
    /// Computes the zones for a board with so many players, of whom `idle` have no points. maxBracketSize is the number
    /// of players that a full board has.
    LeagueZones(int players, int idle, const League& league, int maxBracketSize);
};

}  // namespace Stratolance
