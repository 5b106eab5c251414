#pragma once

#include <string>

#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

enum class MatchType : int32_t {
    /// Practice, without any server.
    Offline = 0,
    /// Assigned by the metagame server, but run by the player's game, which reports the result.
    OnlineLocal = 1,
    /// Run by a match server.
    OnlineRemote = 2,
};

enum class MatchStatus { Preparing, Ongoing, Done };

/// Describes the current match. The application uses the same object for all matches; each match sets the fields that
/// its type needs.
struct MatchData {
    MatchType matchType = MatchType::Offline;
    protos::MatchInfo matchInfo;
    /// Id of the match. If the match server requires invitations, this is the player's invitation instead (see
    /// Invitation).
    std::string matchId;
    /// Address of the match server.
    std::string host;
    int32_t port = 0;
    /// Id that all analytics events of this match contain.
    std::string analyticsInteractionId;
};

}  // namespace Stratolance::Match
