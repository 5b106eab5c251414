#pragma once

#include <functional>
#include <string_view>

#include "protocol/account_match/end_match.pb.h"

namespace Stratolance {

/// Reads data from the report of a match. The report must outlive this object.
class MatchResultsData {
public:
    explicit MatchResultsData(const protos::EndMatchArgs& report);

    /// Calls the action for each player, one team after the other.
    void ForEachPlayerResult(const std::function<void(const protos::PlayerEndMatchResult&, int team)>& action) const;
    /// Returns -1 if the player is in no team.
    int GetPlayerTeam(std::string_view playerId) const;
    /// Returns the result of the player with the first kill of the match. The result is empty if there were no kills.
    const protos::PlayerEndMatchResult& FirstKillPlayerResult() const { return *firstKillPlayerResult; }

private:
    const protos::PlayerEndMatchResult& GetFirstKillPlayer() const;

    const protos::EndMatchArgs& report;
    const protos::PlayerEndMatchResult* firstKillPlayerResult;
};

}  // namespace Stratolance
