#pragma once

#include <string>

#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

enum class MatchType : int32_t {
    /// Practice. No server hears of it.
    Offline = 0,
    /// Assigned by the metagame server, run by this game, which reports the result.
    OnlineLocal = 1,
    /// Run by a match server.
    OnlineRemote = 2,
};

enum class MatchStatus { Preparing, Ongoing, Done };

/// Which match is played. The application has one for all matches; each sets the fields that its type needs.
struct MatchData {
    MatchType matchType = MatchType::Offline;
    protos::MatchInfo matchInfo;
    /// From the server, or a new one for matches without match server.
    std::string matchId;
    /// Of the match server.
    std::string host;
    int32_t port = 0;
    /// On all analytics events of this match.
    std::string analyticsInteractionId;
};

}  // namespace Stratolance::Match
