#pragma once

#include "protocol/account_match/end_match.pb.h"

namespace Stratolance::Local {

class Account;
class Request;

/// Credits a player with his match as its report tells it: experience, rank, money, a box, quests and all else that
/// matches move. Returns what it brought.
protos::EndMatchResponseItem SettleMatch(Request& request, Account& player, const protos::EndMatchArgs& report,
                                         const protos::PlayerEndMatchResult& result);

/// Null when the player didn't take part.
const protos::PlayerEndMatchResult* FindResult(const protos::EndMatchArgs& report, const std::string& playerId);

}  // namespace Stratolance::Local
