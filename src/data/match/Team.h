#pragma once

namespace Stratolance {

/// Team of a player or an object in a match.
enum class Team {
    None,
    TeamId1,
    TeamId2,
    TeamId3,
    TeamId4,
    TeamId5,
    TeamId6,
    // Names of the teams in payload matches.
    Attacker = TeamId1,
    Defender = TeamId2
};

}  // namespace Stratolance
