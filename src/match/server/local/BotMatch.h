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

/// Six jets for a game mode on a map: these people, and bots in all other places.
protos::MatchInfo DescribeMatch(const RemoteConfigCollection& configs, std::string gamemodeKey,
                                std::string environmentKey, const std::vector<std::string>& playerIds = {});

/// A match of bots alone, with the game's own configuration, as the only thing in a world that is stepped by hand. For
/// balancing the game and for measuring. For an unknown mode or map it throws std::invalid_argument with those that
/// there are.
class BotMatch {
public:
    /// The last argument may change who flies what.
    BotMatch(const std::string& gamemodeKey, const std::string& environmentKey,
             const std::function<void(protos::MatchInfo& match)>& equip = {});

    /// One tick.
    void Step();
    /// None before the end.
    const std::optional<MatchResult>& Result() const { return result; }
    /// To the end.
    const MatchResult& Play();

    RemoteConfigCollection configs;
    GameCollections collections{configs};

private:
    Engine::World& world;
    std::optional<MatchResult> result;
};

}  // namespace Stratolance::Match
