#pragma once

#include "match/control/rules/MatchReferee.h"

namespace Stratolance {
class AircraftData;
}

namespace Stratolance::Match {

/// Writes down how a match ended, for whoever ran it.
struct MatchResultBuilder {
    /// Bots are called after their jet.
    static std::string GetPlayerIdByJetIndex(const protos::MatchInfo& matchInfo, int jetIndex);
    static bool GetIsBotByJetIndex(const protos::MatchInfo& matchInfo, int jetIndex);

    /// Lists the players of each team in the order of jets.
    static MatchResult CreateMatchResult(const protos::MatchInfo& matchInfo, const AircraftData& aircrafts,
                                         MatchReferee& referee, const std::vector<Team>& winningTeams,
                                         const MatchReferee::Jets& jets);
    // How results show a pilot of the match
    static PlayerLoadOut LoadOutOf(const protos::MatchPlayer& player);
    static PlayerDisplayInfo DisplayInfoOf(const protos::MatchPlayer& player);
    /// For a jet that was destroyed just now.
    static KillLog CreateKillLog(const protos::MatchInfo& matchInfo, const DamageSource& source,
                                 const JetSystemsController& target);
};

}  // namespace Stratolance::Match
