#pragma once

#include <string>
#include <vector>

#include "match/control/records/MatchData.h"

namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Match {

/// Describes a match in which all other jets are bots that suit the player. Bots without a name in botNames are
/// numbered. Throws MissingEntry if the configuration has no bots or no aircraft.
protos::MatchInfo DescribePractice(RemoteConfigCollection& configs, std::string gamemodeKey, std::string environmentKey,
                                   const protos::MatchPlayer& localPlayer,
                                   const std::vector<std::string>& botNames = {});

}  // namespace Stratolance::Match
