#pragma once

#include "localserver/Request.h"
#include "protocol/account_match/end_match.pb.h"
#include "protocol/social/leaderboard.pb.h"

/// What features, each in its file in handlers/, do for others.
namespace Stratolance::Local {

void CountMatchForQuests(Request& request, Account& player, const protos::PlayerEndMatchResult& result, bool won);

/// The player's points.
int CountMatchForCup(Request& request, const Account& player, const std::string& gamemode,
                     const protos::PlayerEndMatchResult& result, bool won);

/// The player's place on the board of a ranking and the best ones.
protos::PlayerLeaderboard DescribeBoard(Request& request, const std::string& board);
/// On the boards that never end.
void UpdateStandings(Request& request, const Account& player);
/// Before he changes his country.
void LeaveStandings(Request& request, const Account& player);
void CountMatchForLeague(Request& request, const Account& player, int score);
/// Moves the player to another league if a period has ended since.
void SettleLeague(Request& request, Account& player);

/// Empty for a player without a clan.
std::string ClanTagOf(Request& request, const Account& player);

void AddPiggyBankPoints(const Request& request, Account& player, int points);
/// Gives the player what is in it, and the next one.
protos::Rewards OpenPiggyBank(const Request& request, Account& player);

/// The texts are keys. The player claims the rewards.
void SendToInbox(Account& player, const std::string& titleKey, const std::string& textKey,
                 const protos::Rewards& rewards);

}  // namespace Stratolance::Local
