#pragma once

#include "match/control/rules/MatchReferee.h"

namespace Stratolance {
class AircraftData;
}

namespace Stratolance::Match {

/// Creates the result of a match.
struct MatchResultBuilder {
    /// Returns the player's id. Bots get one from their jet index, such as "bot-2".
    static std::string GetPlayerIdByJetIndex(const protos::MatchInfo& matchInfo, int jetIndex);
    static bool GetIsBotByJetIndex(const protos::MatchInfo& matchInfo, int jetIndex);

    /// In the result, each team's players are in the order of their jets.
    static MatchResult CreateMatchResult(const protos::MatchInfo& matchInfo, const AircraftData& aircrafts,
                                         MatchReferee& referee, const std::vector<Team>& winningTeams,
                                         const MatchReferee::Jets& jets);
    // The equipment and the public information of a player
    static PlayerLoadOut LoadOutOf(const protos::MatchPlayer& player);
    static PlayerDisplayInfo DisplayInfoOf(const protos::MatchPlayer& player);
    /// Describes a kill. Call it right after the target was destroyed.
    static KillLog CreateKillLog(const protos::MatchInfo& matchInfo, const DamageSource& source,
                                 const JetSystemsController& target);
};

}  // namespace Stratolance::Match
