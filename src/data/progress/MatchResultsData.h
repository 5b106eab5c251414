#pragma once

#include <functional>
#include <string_view>

#include "protocol/account_match/end_match.pb.h"

namespace Stratolance {

/// Answers questions about the report of a match, which must outlive it.
class MatchResultsData {
public:
    explicit MatchResultsData(const protos::EndMatchArgs& report);

    /// Team by team.
    void ForEachPlayerResult(const std::function<void(const protos::PlayerEndMatchResult&, int team)>& action) const;
    /// -1 for a player of no team.
    int GetPlayerTeam(std::string_view playerId) const;
    /// Who made the match's first kill; an empty result when nobody did.
    const protos::PlayerEndMatchResult& FirstKillPlayerResult() const { return *firstKillPlayerResult; }

private:
    const protos::PlayerEndMatchResult& GetFirstKillPlayer() const;

    const protos::EndMatchArgs& report;
    const protos::PlayerEndMatchResult* firstKillPlayerResult;
};

}  // namespace Stratolance
