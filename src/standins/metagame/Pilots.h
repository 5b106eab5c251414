#pragma once

#include <string>
#include <vector>

#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Local {

class Account;
class Request;
class ServerContent;

/// A player's jet with what he takes along, as far as he has it.
protos::MatchPlayer DescribePilot(Request& request, Account& player, const protos::FindMatchArgs& wishes);

/// A match of that mode on any map. Pilots without a team get one, and bots who suit the first pilot fill it up. How
/// good they are depends on how many battles the least experienced pilot has flown. Throws MissingEntry when the
/// configuration has no map or no bots.
protos::MatchInfo DescribeMatch(const ServerContent& content, const std::string& gamemodeKey,
                                std::vector<protos::MatchPlayer> pilots, int leastBattles);

/// Null when he isn't in the match.
const protos::MatchPlayer* PilotOf(const protos::MatchInfo& match, const std::string& playerId);

}  // namespace Stratolance::Local
