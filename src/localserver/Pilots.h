#pragma once

#include <string>
#include <vector>

#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Local {

class Account;
class ServerContent;

/// A player's jet with what he takes along, as far as he has it.
protos::MatchPlayer DescribePilot(const ServerContent& content, Account& player, const protos::FindMatchArgs& wishes);

/// A match of that mode on any map. Bots who suit the first player fill it up.
protos::MatchInfo DescribeMatch(const ServerContent& content, const std::string& gamemodeKey,
                                std::vector<protos::MatchPlayer> pilots);

}  // namespace Stratolance::Local
