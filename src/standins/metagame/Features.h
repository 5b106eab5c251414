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

/// Functions that the features in handlers/ offer to each other and to the rest of the server.
namespace Stratolance::Local {

class StoredClan;

/// Implements LocalServer::FindLogin.
LocalServer::Login FindLogin(Request& request, const LocalServer::Login& known);

/// Updates one feature's part of an account to the current time: removes what has expired, adds what has arrived, and
/// corrects times that were stored while the player's clock was wrong.
using KeepUpToDate = void(const ServerContent& content, Account& player, const PlayersClock& clock);
KeepUpToDate KeepMembershipAndBoosts, KeepEnergy, KeepFreeItem, KeepDeliveries, KeepDecals, KeepLetters, KeepContracts,
    KeepRewardTracks, KeepPiggyBank;
/// All updates, run before each of a player's requests. Add one for every feature that stores a time in accounts,
/// unless it only compares calendar days. KeepMembershipAndBoosts comes before KeepEnergy, because members have more
/// energy.
constexpr KeepUpToDate* KeptUpToDate[] = {KeepMembershipAndBoosts, KeepEnergy,       KeepFreeItem,
                                          KeepDeliveries,          KeepDecals,       KeepLetters,
                                          KeepContracts,           KeepRewardTracks, KeepPiggyBank};

/// Copies the player's chat ban from the ban list into their account, which tells the game about it. Returns true if
/// the ban has changed.
bool TakeNoteOfChatBan(Request& request, Account& player);

/// Compares the player's rank with the one that they had last, because the experience that ranks need may have changed.
/// Nobody loses a rank: players who have too little experience for theirs get the rest. The rewards of ranks that
/// players rose to are sent to the inbox.
void SettleRank(const ServerContent& content, Account& player);

/// Updates the quest for practice matches. Call it after the player completed a step of the onboarding.
void CountPracticeForQuests(Request& request);
/// Counts a match for the quests of the day on which the player started searching for it, unless the game has fetched
/// newer ones since.
void CountMatchForQuests(Request& request, Account& player, const protos::PlayerEndMatchResult& result, bool won,
                         Engine::DateTime called);

/// Returns why the player can't play a game mode, as an error code. Null if they can.
const char* WhyNotToFly(const ServerContent& content, const Account& player, const std::string& gameMode);
/// Throws a Refusal if the message lists more than an aircraft can carry. Processing a very long list would block the
/// server.
void CheckLoadout(const Protocol::Message& loadout);
/// Starts looking for a match for these players, who stay in one team. The match starts when it is full, or after a few
/// seconds.
void LookForMatch(Request& request, std::vector<Lobby::Seeker> pilots);
/// True if somebody has been looking for a match for so long that it should start now, full or not.
bool HasWaitedLongEnough(const Lobby& lobby);
/// Starts matches for everybody who has been looking for one long enough, even if the teams aren't full.
void StopWaiting(Request& request);
/// Cancels the player's match against bots without charging energy. Does nothing if it has already begun.
void StayOnTheGround(Request& request, Account& player);
/// True if a match against bots has begun for which the player hasn't paid energy yet.
bool HasTakenOff(const Lobby& lobby);
/// Charges energy for matches against bots that have begun. A player who disconnects before that pays only if they
/// report a result later.
void TakeFuelOfThoseInTheAir(Request& request);
/// Gives back the energy that the player paid for matches without a result. Those were called off, or lost with their
/// server.
void ReturnEnergy(const Request& request, Account& player);
void CallOffMatch(Request& request, const std::string& matchId);
/// Sends the player another invitation to the match that still waits for them, after they reconnected.
void CallToMatch(Request& request, const std::string& playerId);
/// Answers a request from a match server about its match. Throws a Refusal if the match or the player is unknown.
std::string AnswerRoom(Request& request, const std::string& matchId, const std::string& method,
                       const std::string& bytes);
/// Marks everybody in the player's party as not ready. Call it when a match starts, so that they confirm again before
/// the next one.
void ForgetReadiness(Request& request, const std::string& playerId);
/// Marks the player as not ready, ends their party's search and notifies the others. Does nothing if the player isn't
/// ready or has no party.
void StandDown(Request& request, const std::string& playerId);
/// Sends the player's current profile to their party, if it has changed.
void TellPartyOfLooks(Request& request, const std::string& playerId);
/// Tells the party that a member's connection has ended. The party keeps their place for a minute, which begins after
/// the online match if the member is in one. Until they are back or their place is given up, the party can't start a
/// match.
void MissInParty(Request& request, const std::string& playerId);
/// Sends the party's state to a member who has reconnected.
void ReturnToParty(Request& request, const std::string& playerId);
/// True if a disconnected party member hasn't come back in time.
bool HasMissedLongEnough(const Lobby& lobby);
/// Removes disconnected players who haven't come back in time from their parties.
void StopMissing(Request& request);
/// Removes a player from their party and notifies the others. `kickedBy` is the leader who removed them, or null if
/// they left by themselves.
void LeavePartyAndTell(Request& request, const std::string& playerId, const Account* kickedBy = nullptr);

/// Remembers when the server first started with a version that knows this function. Cups that began before keep their
/// leaderboards. Call it at every start.
void NoteFirstStart(Request& request);
/// Adds the points that a match brings in the current cup, and returns them.
int CountMatchForCup(Request& request, Account& player, const protos::EndMatchArgs& report,
                     const protos::PlayerEndMatchResult& result, bool won, int64_t experience);

/// Adds the score to the war of the player's clan. Does nothing if there is no war, or if the player joined the clan
/// after it began.
void CountMatchForClanWar(Request& request, const Account& player, int score);
/// Returns the league of clans with this honor.
std::string LeagueOf(const Request& request, int honor);

/// Adds the points and mission progress that a match brings. Missions of the day on which the player started searching
/// for it count, unless the game has fetched newer ones since.
void CountMatchForBattlePasses(const Request& request, Account& player, const protos::PlayerEndMatchResult& result,
                               bool won, Engine::DateTime called, protos::EndMatchResponseItem& earned);
bool HasBattlePassPremium(const Request& request, Account& player, const std::string& productId);
void BuyBattlePassPremium(const Request& request, Account& player, const std::string& productId);
/// Unlocks the premium rewards of all current battle passes.
void OpenPremiumLanes(const ServerContent& content, Account& player);

/// Adds points to the player's arms race for an action such as "match_kill", if the current event counts it.
void CountForArmsRace(Request& request, Account& player, const std::string& action, double amount);
enum class ArmsRaceStep { InnerEvent, OuterEvent };
/// Moves a tester's arms race ahead to the next event.
void GoAheadInArmsRace(Account& player, ArmsRaceStep step);
protos::Rewards RewardOf(const protos::RewardConfig& config);

/// Returns how many more videos the player can watch to open lootboxes sooner. The number is for all lootboxes
/// together, until the next reset.
int VideosLeftForLootboxes(const Request& request, const Account& player);

/// Starts a track of daily rewards. `firstReward` is the Unix time from which the first one can be collected.
void StartRewardTrack(const Request& request, Account& player, const std::string& trackId,
                      int64_t firstReward = UnixNow());

/// Records a payment that a store reported. The game claims the product later; subscriptions are delivered at once.
/// Does nothing if the transaction is known. Throws a Refusal for an unknown player or product.
void AddPurchase(Request& request, const std::string& playerId, const std::string& sku,
                 const std::string& transactionId);

/// Returns the best players of a leaderboard, and the player's own place.
protos::PlayerLeaderboard DescribeBoard(Request& request, const std::string& board);
/// Updates the player's scores on the permanent leaderboards: experience and aircraft power.
void UpdateStandings(Request& request, const Account& player);
/// Removes the player from their country's leaderboard. Call it before the country changes.
void LeaveStandings(Request& request, const Account& player);
void CountMatchForLeague(Request& request, const Account& player, int score);
/// Returns the number of divisions over all leagues.
int DivisionCount(const LeaguesData& leagues);
/// Promotes or demotes the player if a league period has ended since the last call.
void SettleLeague(Request& request, Account& player);

/// Returns an empty text if the player has no clan.
std::string ClanTagOf(Request& request, const Account& player);
/// Removes the player from their clan and tells the others. Does nothing if they have none.
void LeaveClanAndTell(Request& request, Account& player);
/// Gives the player's clan another owner if its owner can't lead it, see StoredClan::AppointOwner.
void KeepClanLed(Request& request, const Account& player);
/// Sends the player their clan's state, or an empty clan if they have none. They may have been accepted or removed
/// while they weren't connected.
void TellOfClan(Request& request, const std::string& playerId);

void AddPiggyBankPoints(const Request& request, Account& player, int points);
/// Pays out the bank and starts the next one. Returns what the player got.
protos::Rewards OpenPiggyBank(const Request& request, Account& player);

// These functions send unclaimed rewards of ended events to the players' inboxes.

void SettleBattlePasses(Request& request);
void SettleArena(Request& request);
void SettleArmsRace(Request& request);
void SettleCup(Request& request);
void SettleClanWars(Request& request);
/// Call it before a member leaves the clan or is removed. The caller has to save the clan.
void SettleClanWarsOfLeaver(Request& request, StoredClan& clan, Account& player);
/// Ends a running war with the current scores, and sends everybody the lootboxes that they haven't claimed. Call it
/// before the clan is deleted.
void EndClanWars(Request& request, StoredClan& clan);

/// Sends a message with rewards to the player's inbox. The rewards can be claimed for `patience` seconds. Title and
/// text are localization keys, which accounts store. So inboxWelcomeTitle, inboxWelcomeText, inboxSaucersTitle and
/// inboxSaucersText have to stay for earlier messages, although no code sends them any more.
void SendToInbox(Account& player, const std::string& titleKey, const std::string& textKey,
                 const protos::Rewards& rewards, int64_t patience = 30 * Day);

/// Returns the products that the player can buy now.
protos::v1::StoreContent DescribeStore(const Request& request, const Account& player);

}  // namespace Stratolance::Local
