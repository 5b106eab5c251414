#pragma once

#include <string>
#include <vector>

#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance {
struct Gamemode;
}

namespace Stratolance::Local {

class Account;
class Request;
class ServerContent;

/// Describes the player's aircraft and equipment for a match. Missiles and countermeasures that the player asks for but
/// doesn't own are left out. Enhancements stay in the list with the amount 0.
protos::MatchPlayer DescribePilot(Request& request, Account& player, const protos::FindMatchArgs& wishes);

/// Creates a match on a random map. Pilots without a team get one, and bots fill the free places. The bots' aircraft
/// and the strength of the ships suit the experience of the first of the given pilots. The match lists the pilots in
/// random order. Throws MissingEntry if the configuration has no map or no bots.
protos::MatchInfo DescribeMatch(const ServerContent& content, const std::string& gamemodeKey,
                                std::vector<protos::MatchPlayer> pilots);

/// Returns the rules of a match: those of its game mode, with the changes that the match's description contains. Throws
/// MissingEntry if the configuration has no such mode.
Gamemode GamemodeOf(const ServerContent& content, const protos::MatchInfo& match);

/// Makes the bots that players fight as strong as suits these players, by their earlier results in battles of the same
/// kind. In free for all, they suit the weakest player. Bots that have a player in their team don't change. In payload,
/// the cargo planes also suit their attackers.
void SuitOpponents(Request& request, protos::MatchInfo& match);

/// Makes the player's opponents stronger after a victory, and weaker after a defeat, in later battles of the same kind.
void RememberResult(const protos::MatchInfo& match, Account& player, bool won);

/// Returns null if the player isn't in the match.
const protos::MatchPlayer* PilotOf(const protos::MatchInfo& match, const std::string& playerId);

}  // namespace Stratolance::Local
