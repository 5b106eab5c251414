#pragma once

namespace Stratolance {

/// The side of a match for which somebody or something fights.
enum class Team {
    None,
    TeamId1,
    TeamId2,
    TeamId3,
    TeamId4,
    TeamId5,
    TeamId6,
    // In payload matches
    Attacker = TeamId1,
    Defender = TeamId2
};

}  // namespace Stratolance
