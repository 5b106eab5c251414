#pragma once

#include "match/server/room/MatchServer.h"

namespace Stratolance::Match {

/// Stands in for the metagame where a developer has none: describes matches for the players who are there, charges
/// nobody, and writes the results into the log.
class LocalMetagame {
public:
    /// What the match leaves open is filled in: the game mode, the map and the players, who then are those in the room,
    /// with bots.
    LocalMetagame(MatchServer& room, protos::MatchInfo match) : room(room), match(std::move(match)) {}

    /// A NQuenza::CallHandler.
    Engine::Task<std::string> Answer(std::string route, std::string bytes);

private:
    Engine::Task<std::string> DescribeNextMatch();

    MatchServer& room;
    protos::MatchInfo match;
};

}  // namespace Stratolance::Match
