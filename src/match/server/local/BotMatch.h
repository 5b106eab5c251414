#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "match/control/records/MatchResult.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Engine {
class World;
}

namespace Stratolance::Match {

/// Throws std::invalid_argument if the match names a game mode or a map that doesn't exist, with a list of the known
/// ones.
void CheckMatch(const protos::MatchInfo& match);

/// Describes a match with the game mode's number of jets. The given players fly the first ones, bots the others.
protos::MatchInfo DescribeMatch(const RemoteConfigCollection& configs, std::string gamemodeKey,
                                std::string environmentKey, const std::vector<std::string>& playerIds = {});

/// A match between bots, with the game's own configuration. Used for balancing and benchmarks. As in a room, the bots
/// fly for some seconds before the match begins. Needs a world of its own, which only advances during Step and Play.
/// Throws std::invalid_argument if the game mode or map is unknown, with a list of the known ones.
class BotMatch {
public:
    /// equip can change the match's description, such as who flies which aircraft.
    BotMatch(const std::string& gamemodeKey, const std::string& environmentKey,
             const std::function<void(protos::MatchInfo& match)>& equip = {});

    /// Runs one tick.
    void Step();
    /// Empty until the match has ended.
    const std::optional<MatchResult>& Result() const { return result; }
    /// Runs the match to its end.
    const MatchResult& Play();

    RemoteConfigCollection configs;
    GameCollections collections{configs};

private:
    Engine::World& world;
    std::optional<MatchResult> result;
};

}  // namespace Stratolance::Match
