#pragma once

#include "protocol/account_match/end_match.pb.h"
#include "protocol/platform/store/store_content.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "standins/metagame/LocalServer.h"
#include "standins/metagame/Request.h"

namespace Stratolance {
class LeaguesData;
}

/// What features, each in its file in handlers/, do for others.
namespace Stratolance::Local {

/// See LocalServer.
LocalServer::Login FindLogin(Request& request, const LocalServer::Login& known);

/// After a step of the introduction.
void CountPracticeForQuests(Request& request);
void CountMatchForQuests(Request& request, Account& player, const protos::PlayerEndMatchResult& result, bool won);

/// On a match server, for these players and bots.
void StartOnlineMatch(Request& request, const std::vector<Lobby::Seeker>& seekers);
/// Somebody has looked for others long enough.
bool HasWaitedLongEnough(const Lobby::Seeker& seeker);
bool HasWaitedLongEnough(const Lobby& lobby);
/// Gives those who did a match of their own.
void StopWaiting(Request& request);
/// What a match server asks about its match.
std::string AnswerRoom(Request& request, const std::string& matchId, const std::string& method,
                       const std::string& bytes);
/// Of himself, unless another one sends him away.
void LeavePartyAndTell(Request& request, const std::string& playerId, const Account* kickedBy = nullptr);

/// The player's points.
int CountMatchForCup(Request& request, const Account& player, const std::string& gamemode,
                     const protos::PlayerEndMatchResult& result, bool won);

/// While the player's clan is at war.
void CountMatchForClanWar(Request& request, const Account& player, int score);
/// Those of the last days, for a clan of neighbours.
void FightOldWars(Request& request, const std::string& clanId);

void CountMatchForBattlePasses(const Request& request, Account& player, const protos::PlayerEndMatchResult& result,
                               bool won, protos::EndMatchResponseItem& earned);
void BuyBattlePassPremium(const Request& request, Account& player, const std::string& productId);

/// Points for an action while it counts, such as "match_kill".
void CountForArmsRace(Request& request, Account& player, const std::string& action, double amount);
protos::Rewards RewardOf(const protos::RewardConfig& config);

/// From its first day, which can be had now unless the track begins again.
void StartRewardTrack(const Request& request, Account& player, const std::string& trackId);

/// Takes note of what the billing was paid for. The player claims it; subscriptions run at once.
void AddPurchase(Request& request, const std::string& playerId, const std::string& sku,
                 const std::string& transactionId);

/// The player's place on the board of a ranking and the best ones.
protos::PlayerLeaderboard DescribeBoard(Request& request, const std::string& board);
/// On the boards that never end.
void UpdateStandings(Request& request, const Account& player);
/// Before he changes his country.
void LeaveStandings(Request& request, const Account& player);
void CountMatchForLeague(Request& request, const Account& player, int score);
/// Of all leagues.
int DivisionCount(const LeaguesData& leagues);
/// Moves the player to another league if a period has ended since.
void SettleLeague(Request& request, Account& player);

/// Empty for a player without a clan.
std::string ClanTagOf(Request& request, const Account& player);

void AddPiggyBankPoints(const Request& request, Account& player, int points);
/// Gives the player what is in it, and the next one.
protos::Rewards OpenPiggyBank(const Request& request, Account& player);

/// The texts are keys. The player claims the rewards within so many seconds.
void SendToInbox(Account& player, const std::string& titleKey, const std::string& textKey,
                 const protos::Rewards& rewards, int64_t patience = 30 * 24 * 3600);

/// What is sold to the player now.
protos::v1::StoreContent DescribeStore(const Request& request, const Account& player);

}  // namespace Stratolance::Local
