#pragma once

#include <optional>

#include "protocol/account_match/end_match.pb.h"
#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

class Account;
class Request;
class ServerContent;

/// Checks the report of a match against bots, which the player's own game simulated and could falsify. Limits all
/// numbers to what is possible and takes players and equipment from the match itself. Empty if the match can't have
/// ended yet.
std::optional<protos::EndMatchArgs> CheckReport(const ServerContent& content, const localserver::AccountRecord& record,
                                                const protos::EndMatchArgs& told);

/// Removes the items that the player used, by a report that was checked. The missile that every jet has is never used
/// up.
void UseUpItems(Account& player, const protos::PlayerEndMatchResult& result);

/// Gives the player everything that a match brings: experience, rank, money, a lootbox, and progress in quests and
/// events. Also decides how strong their next opponents are. Returns the rewards.
protos::EndMatchResponseItem SettleMatch(Request& request, Account& player, const protos::MatchInfo& match,
                                         const protos::EndMatchArgs& report,
                                         const protos::PlayerEndMatchResult& result);

/// Returns null if the player didn't take part.
const protos::PlayerEndMatchResult* FindResult(const protos::EndMatchArgs& report, const std::string& playerId);

}  // namespace Stratolance::Local
