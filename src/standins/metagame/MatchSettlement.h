#pragma once

#include <optional>

#include "protocol/account_match/end_match.pb.h"
#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

class Account;
class Request;
class ServerContent;

/// What can be true of a report of the match that the player was given to fly at home; his game may say anything. Who
/// took part, and with what, is told as the match has it. Nothing for a match that can't have ended yet.
std::optional<protos::EndMatchArgs> CheckReport(const ServerContent& content, const localserver::AccountRecord& record,
                                                const protos::EndMatchArgs& told);

/// For a match at home that the player has left: what he has used there is gone.
void TakeWhatHeUsed(Account& player, const protos::PlayerEndMatchResult& told);

/// Credits a player with his match as its report tells it: experience, rank, money, a box, quests and all else that
/// matches move. Returns what it brought.
protos::EndMatchResponseItem SettleMatch(Request& request, Account& player, const protos::EndMatchArgs& report,
                                         const protos::PlayerEndMatchResult& result);

/// Null when the player didn't take part.
const protos::PlayerEndMatchResult* FindResult(const protos::EndMatchArgs& report, const std::string& playerId);

}  // namespace Stratolance::Local
