#pragma once

#include <string>
#include <vector>

#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Local {

class Account;
class Request;
class ServerContent;

/// Describes the player's aircraft and equipment for a match. Items that the player asks for but doesn't own are left
/// out.
protos::MatchPlayer DescribePilot(Request& request, Account& player, const protos::FindMatchArgs& wishes);

/// Creates a match on a random map. Pilots without a team get one, and bots fill the free places. The bots' aircraft
/// suit the first of the given pilots, and the strength of the ships also the number of players who attack them.
/// Opponents are weaker if leastBattles, the number of battles of the least experienced pilot, is below 30, or if
/// friends fly together. Bots that have a player in their team are never weaker. The match lists the pilots in random
/// order. Throws MissingEntry if the configuration has no map or no bots.
protos::MatchInfo DescribeMatch(const ServerContent& content, const std::string& gamemodeKey,
                                std::vector<protos::MatchPlayer> pilots, int leastBattles);

/// Returns null if the player isn't in the match.
const protos::MatchPlayer* PilotOf(const protos::MatchInfo& match, const std::string& playerId);

}  // namespace Stratolance::Local
