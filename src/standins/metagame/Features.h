#pragma once

#include "protocol/account_match/end_match.pb.h"
#include "protocol/platform/store/store_content.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "standins/metagame/LocalServer.h"
#include "standins/metagame/PlayersClock.h"
#include "standins/metagame/Request.h"

namespace Stratolance {
class LeaguesData;
}

/// What features, each in its file in handlers/, do for others.
namespace Stratolance::Local {

class StoredClan;

/// See LocalServer.
LocalServer::Login FindLogin(Request& request, const LocalServer::Login& known);

/// What time does to a feature's records: before each of a player's requests it drops what is over, brings what has
/// come, and mends its times after a wrong clock.
using KeepUpToDate = void(const ServerContent& content, Account& player, const PlayersClock& clock);
KeepUpToDate KeepMembershipAndBoosts, KeepEnergy, KeepFreeItem, KeepDeliveries, KeepDecals, KeepLetters, KeepContracts,
    KeepRewardTracks, KeepPiggyBank;
/// Whoever puts a time into an account adds a row, unless a day of the calendar decides. Members have more energy.
constexpr KeepUpToDate* KeptUpToDate[] = {KeepMembershipAndBoosts, KeepEnergy,       KeepFreeItem,
                                          KeepDeliveries,          KeepDecals,       KeepLetters,
                                          KeepContracts,           KeepRewardTracks, KeepPiggyBank};

/// So that his game shows it. True when it is another one than before.
bool TakeNoteOfChatBan(Request& request, Account& player);

/// After a step of the introduction.
void CountPracticeForQuests(Request& request);
void CountMatchForQuests(Request& request, Account& player, const protos::PlayerEndMatchResult& result, bool won);

/// The error's code for a mode that is not for the player; null for others.
const char* WhyNotToFly(const ServerContent& content, const Account& player, const std::string& gameMode);
/// Throws a Refusal if the message names more than an aircraft can carry. A long list would keep the server busy.
void CheckLoadout(const Protocol::Message& loadout);
/// For these players together. Others have a few seconds to join in.
void LookForMatch(Request& request, std::vector<Lobby::Seeker> pilots);
/// Somebody has looked for others long enough.
bool HasWaitedLongEnough(const Lobby& lobby);
/// Lets those who did fly, with whoever has come.
void StopWaiting(Request& request);
/// He changes his mind before he flies at home.
void StayOnTheGround(Request& request, Account& player);
/// Somebody who flies at home must be in the air by now.
bool HasTakenOff(const Lobby& lobby);
/// Who is gone before that pays nothing, unless he reports the match after all.
void TakeFuelOfThoseInTheAir(Request& request);
/// For matches that are over without a result: they were called off, or ended with the server that held them.
void ReturnEnergy(const Request& request, Account& player);
void CallOffMatch(Request& request, const std::string& matchId);
/// Tells a player who comes back of one that still waits for him.
void CallToMatch(Request& request, const std::string& playerId);
/// How it ended, to a player who may have missed that.
void TellLastMatch(Request& request, const std::string& playerId);
/// What a match server asks about its match.
std::string AnswerRoom(Request& request, const std::string& matchId, const std::string& method,
                       const std::string& bytes);
/// After a match its party's members choose anew.
void ForgetReadiness(Request& request, const std::string& playerId);
/// When the others of his party see something else of him than is true now.
void TellPartyOfLooks(Request& request, const std::string& playerId);
/// He may come back: his party keeps his place for a while, but doesn't fly with him.
void MissInParty(Request& request, const std::string& playerId);
/// Tells a player who comes back of his party.
void ReturnToParty(Request& request, const std::string& playerId);
/// Those who stayed away leave their parties.
bool HasMissedLongEnough(const Lobby& lobby);
void StopMissing(Request& request);
/// Of himself, unless another one sends him away.
void LeavePartyAndTell(Request& request, const std::string& playerId, const Account* kickedBy = nullptr);

/// The player's points.
int CountMatchForCup(Request& request, Account& player, const protos::EndMatchArgs& report,
                     const protos::PlayerEndMatchResult& result, bool won, int64_t experience);

/// While the player's clan is at war.
void CountMatchForClanWar(Request& request, const Account& player, int score);
/// Those of the last days, for clans of neighbours.
void FightOldWars(Request& request, const std::vector<std::string>& clanIds);

void CountMatchForBattlePasses(const Request& request, Account& player, const protos::PlayerEndMatchResult& result,
                               bool won, protos::EndMatchResponseItem& earned);
bool HasBattlePassPremium(const Request& request, Account& player, const std::string& productId);
void BuyBattlePassPremium(const Request& request, Account& player, const std::string& productId);
/// Of all passes that run now.
void OpenPremiumLanes(const ServerContent& content, Account& player);

/// Points for an action while it counts, such as "match_kill".
void CountForArmsRace(Request& request, Account& player, const std::string& action, double amount);
enum class ArmsRaceStep { InnerEvent, OuterEvent };
/// For a tester, to whom the next event comes already.
void GoAheadInArmsRace(Account& player, ArmsRaceStep step);
protos::Rewards RewardOf(const protos::RewardConfig& config);

/// All boxes together, until the count begins again.
int VideosLeftForLootboxes(const Request& request, const Account& player);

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

// What seasons that are over have left the player lies in the inbox afterwards.

void SettleBattlePasses(Request& request);
void SettleArena(Request& request);
void SettleArmsRace(Request& request);
void SettleCup(Request& request);
void SettleClanWars(Request& request);
/// Before he leaves it, or is sent away. The caller saves the clan.
void SettleClanWarsOfLeaver(Request& request, StoredClan& clan, Account& player);

/// The texts are keys. The player claims the rewards within so many seconds.
void SendToInbox(Account& player, const std::string& titleKey, const std::string& textKey,
                 const protos::Rewards& rewards, int64_t patience = 30 * Day);

/// What is sold to the player now.
protos::v1::StoreContent DescribeStore(const Request& request, const Account& player);

}  // namespace Stratolance::Local
