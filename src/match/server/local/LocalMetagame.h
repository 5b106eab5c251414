#pragma once

#include "match/server/room/MatchServer.h"

namespace Stratolance::Match {

/// Replaces the metagame server for developers who run only a match server. Describes matches for the players in the
/// room, charges nobody, and logs the results.
class LocalMetagame {
public:
    /// match may be incomplete. A missing map or game mode is chosen, and missing players are replaced by those in the
    /// room and by bots.
    LocalMetagame(MatchServer& room, protos::MatchInfo match) : room(room), match(std::move(match)) {}

    /// Answers a call to the metagame. Can be used as a NQuenza::CallHandler.
    Engine::Task<std::string> Answer(std::string route, std::string bytes);

private:
    Engine::Task<std::string> DescribeNextMatch();

    MatchServer& room;
    protos::MatchInfo match;
};

}  // namespace Stratolance::Match
