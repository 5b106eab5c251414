#pragma once

#include "localserver/Request.h"
#include "protocol/account_match/end_match.pb.h"

/// What features, each in its file in handlers/, do for others.
namespace Stratolance::Local {

void CountMatchForQuests(Request& request, Account& player, const protos::PlayerEndMatchResult& result, bool won);

void AddPiggyBankPoints(const Request& request, Account& player, int points);
/// Gives the player what is in it, and the next one.
protos::Rewards OpenPiggyBank(const Request& request, Account& player);

/// The texts are keys. The player claims the rewards.
void SendToInbox(Account& player, const std::string& titleKey, const std::string& textKey,
                 const protos::Rewards& rewards);

}  // namespace Stratolance::Local
