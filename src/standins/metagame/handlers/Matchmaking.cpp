/*
 * Turns requests for a match into matches, either on a room that the lobby's openRoom callback
 * opens, or against bots that the player's own game simulates. LookForMatch stores a
 * Lobby::Search; StartMatches takes the searches that can meet out of the lobby, TakeTeams divides
 * them, and StartMatch picks the online or the local way. Energy is tracked by owes_fuel for local
 * matches and by the match ids in paid_matches for online ones, so that a repeated request doesn't
 * charge twice. The account record and the lobby both know about a running match, so code that
 * ends one has to update both.
 */
#include <array>
#include <functional>
#include <set>

#include "data/MissingEntry.h"
#include "data/economy/EnergyData.h"
#include "data/economy/InstantRespawnData.h"
#include "data/economy/PurchasableData.h"
#include "data/match/GamemodesData.h"
#include "data/progress/MatchResultsData.h"
#include "data/progress/RankData.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Uuid.h"
#include "match/control/records/MatchPay.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/consume_energy.pb.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/instant_respawn.pb.h"
#include "protocol/account_match/ips_per_region.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/MatchSettlement.h"
#include "standins/metagame/Pilots.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

// How long a search stays in the lobby before StopWaiting starts a match with whoever is there.
// LookForMatch multiplies it by 1'000'000'000 for the push, while HasWaitedLongEnough uses it as
// it is.
constexpr int64_t SecondsToFindSomebody = 8;

// Each available region gets the same host, the one in the request, so the choice of a region
// doesn't change where the game connects.
protos::GetIPsPerRegionResponse GetIPsPerRegion(Request& request, const protos::Response&) {
    protos::GetIPsPerRegionResponse reply;
    for (auto& region : request.content.featureToggles.regions_available()) {
        Protocol::At(*reply.mutable_ips_per_region(), region).mutable_value()->add_ips(request.host);
    }
    return reply;
}

// The refusal travels as a push. The handlers that use it still answer the request itself with an
// ordinary empty response, unlike those that throw a Refusal.
void RefuseMatch(Request& request, const std::string& playerId, const char* reason) {
    protos::MatchErrorPush push;
    push.set_reason(reason);
    request.Push(playerId, "client.matchmakingHandler.matchError", push);
}

/// Creates a match. If the configuration lacks something that every match needs, logs an error and returns nothing.
std::optional<protos::MatchInfo> TryDescribeMatch(Request& request, const std::string& gameMode,
                                                  std::vector<protos::MatchPlayer> pilots) {
    try {
        protos::MatchInfo match = DescribeMatch(request.content, gameMode, std::move(pilots));
        SuitOpponents(request, match);
        return match;
    } catch (const MissingEntry& missing) {
        // Only a MissingEntry ends up here. Any other exception passes through to the caller.
        Engine::Log(Engine::LogLevel::Error, std::string("[LocalServer] No match can start: ") + missing.what());
        return std::nullopt;
    }
}

/// Charges energy for the player's match against bots, unless that is done already.
void ChargeForLocalMatch(const Request& request, Account& player) {
    // The flag is cleared along with the charge, so of TakeFuelOfThoseInTheAir, LeaveLocalMatch
    // and EndLocalMatch, which can all come here for the same match, only the first one takes
    // energy.
    if (!player.record.owes_fuel()) return;
    player.record.clear_owes_fuel();
    player.ConsumeEnergy(request.content.configs.Energy().ChargesPerMatch());
}

/// True if the player's match against bots has no result, although it lasted long enough to count.
bool HasGivenUp(const ServerContent& content, const localserver::AccountRecord& record) {
    const protos::MatchInfo& match = record.match();
    // The configuration may have changed since the match.
    if (!content.configs.GamemodesData().TryGetGamemode(match.gamemode_key())) return false;
    const bool hasBegun = !record.owes_fuel();  // otherwise, the player closed the game before
    // The time counts from match_began, which StartLocalMatch sets when it assigns the match, so
    // the seconds before take-off are included. With a minimum of 60 and a match assigned at 1000,
    // this is false at 1059 and true at 1060. Both values come from UnixNow(); don't mix them with
    // the SteadyUnixNow() times in the lobby.
    return hasBegun &&
           float(UnixNow() - record.match_began()) >= GamemodeOf(content, match).minimumPlayTimeToScoreInSeconds;
}

/// Ends the player's earlier match against bots. If they have given it up, their next opponents are weaker, as after a
/// defeat.
void LeaveLocalMatch(Request& request, Account& player) {
    // the match wasn't cancelled, so it was played
    if (request.ChangeLobby().localMatches.erase(player.Id()) != 0) ChargeForLocalMatch(request, player);
    // This has to follow the charge above, which clears owes_fuel. A debt that is still open here
    // belongs to a match that the lobby no longer lists, and HasGivenUp doesn't count that as a
    // defeat.
    if (HasGivenUp(request.content, player.record)) RememberResult(player.record.match(), player, false);
    player.record.clear_owes_fuel();
    player.record.clear_match();  // otherwise cancelling the next search would give back this match's energy
}

/// Ends the player's earlier matches and searches.
void LeaveEarlierMatches(Request& request, Account& player) {
    LeaveLocalMatch(request, player);
    request.ChangeLobby().StopSearch(player.Id());
    request.ChangeLobby().GiveUpMatches(player.Id());
}

/// Starts a match against bots, which the player's own game simulates.
void StartLocalMatch(Request& request, const Lobby::Seeker& seeker) {
    Account* player = request.Find(seeker.playerId);
    if (!player) return;
    auto match = TryDescribeMatch(request, seeker.wishes.game_mode(), {DescribePilot(request, *player, seeker.wishes)});
    // Nothing has been stored yet, so a match that can't be described leaves neither a debt nor an
    // entry in the lobby.
    if (!match) return RefuseMatch(request, player->Id(), Codes::Internal);
    protos::MatchLocalPush push;
    *push.mutable_match_info() = std::move(*match);
    push.set_environment_key(push.match_info().environment_key());
    push.set_spawn_points_variant(push.match_info().spawn_points_variant());
    push.set_time_estimate(4'000'000'000);
    // The player is the only pilot passed to DescribeMatch, and this relies on finding them in the
    // result. A pilot whose consume_energy is false owes nothing from the start, which is why
    // CancelMatchmaking looks at both flags before it gives energy back.
    player->record.set_owes_fuel(PilotOf(push.match_info(), player->Id())->consume_energy());
    // Until this moment the match can be dropped for free; afterwards, HasJustBegun reports it and
    // TakeFuelOfThoseInTheAir collects the debt.
    const int64_t begins = SteadyUnixNow() + Match::MatchPay::SecondsToTakeOff;
    // The map has one entry per player, so this replaces an earlier one. LeaveEarlierMatches
    // should have settled that match before.
    request.ChangeLobby().localMatches[player->Id()] = {
        .begins = begins, .overBy = begins + int64_t(GamemodeOf(request.content, push.match_info()).matchDuration)};
    *player->record.mutable_match() = push.match_info();
    // Needed by HasGivenUp, together with the stored match, to tell later whether the player flew
    // long enough for a defeat.
    player->record.set_match_began(UnixNow());
    request.Push(player->Id(), "client.matchmakingHandler.matchLocal", push);
}

/// If nobody else is online, the player gets a match against bots at once.
protos::Response FindMatch(Request& request, const protos::FindMatchArgs& args) {
    // Comes before any change, so a loadout that is too large throws and leaves the player's
    // current search or match alone.
    CheckLoadout(args);
    Account& player = request.Player();
    // The player has cancelled this search before it arrived. They may have begun another one, so don't report an
    // error.
    if (args.game_mode().empty()) return LeaveLocalMatch(request, player), protos::Response();
    // A refusal at this point also leaves the earlier search, match and readiness untouched,
    // because they are only given up further down.
    if (const char* reason = WhyNotToFly(request.content, player, args.game_mode())) {
        return RefuseMatch(request, player.Id(), reason), protos::Response();
    }
    StandDown(request, player.Id());  // the party can't start without this player
    const Lobby& lobby = request.lobby;
    // Waiting makes sense only if somebody else is present and a room can be opened for an online
    // match.
    if (lobby.present.size() >= 2 && lobby.openRoom) {
        LookForMatch(request, {{player.Id(), args}});
    } else {
        // LookForMatch does this for its pilots, but StartLocalMatch doesn't. Without this call,
        // the earlier match would be overwritten before it is charged or counted as a defeat.
        LeaveEarlierMatches(request, player);
        StartLocalMatch(request, {player.Id(), args});
    }
    return {};
}

/// Cancels the search or the match that was found, and gives back its energy.
protos::Response CancelMatchmaking(Request& request, const protos::Response&) {
    Account& player = request.Player();
    StandDown(request, player.Id());
    // StandDown returns early for a player who has no party or isn't ready, so the search of
    // somebody who plays alone has to be stopped here.
    request.ChangeLobby().StopSearch(player.Id());
    const protos::MatchPlayer* pilot = PilotOf(player.record.match(), player.Id());
    // Gives back only what was taken: the pilot had to pay, and the debt is already cleared
    // because the match took off. If owes_fuel is still set, nothing was charged, and dropping the
    // debt below is enough. A negative amount undoes the charge, so ConsumeEnergy(-1) reverses
    // ConsumeEnergy(1).
    if (pilot && pilot->consume_energy() && !player.record.owes_fuel()) {
        player.ConsumeEnergy(-request.content.configs.Energy().ChargesPerMatch());
    }
    // The pilot above points into this match, so it must not be used after this line. With the
    // match gone, a second cancellation gives nothing back and EndLocalMatch turns down a late
    // report.
    player.record.clear_match();
    player.record.clear_owes_fuel();
    request.ChangeLobby().localMatches.erase(player.Id());
    return {};
}

// Takes the price of a respawn from the player whom request.Player() names at that moment. The
// route for local matches uses it directly; AnswerRoom logs the player in first. The product
// depends on the player's tier, and an id that isn't among the purchasables throws before anything
// is paid.
protos::Response InstantRespawn(Request& request, const protos::Response&) {
    const RemoteConfigCollection& configs = request.content.configs;
    const std::string id = configs.InstantRespawn().GetDirectPurchaseIdByTier(request.Player().Tier());
    const Product* product = configs.Purchasables().GetProductById(id);
    if (!product) throw Refusal(Codes::InvalidProduct, "There is no product " + id);
    request.Player().Pay(product->price);
    return {};
}

// Appends a new entry even if the amount is zero, and doesn't add to an earlier one.
void AddMoney(protos::SimpleRewards& rewards, int64_t soft) {
    protos::SimpleReward& reward = *rewards.add_reward_list();
    reward.set_type("currency");
    reward.set_category(CurrencyType::Soft);
    reward.set_amount(soft);
}

/// Gives the rewards for a match against bots. A match counts once, and only if this server assigned it to the player.
protos::EndLocalMatchResponse EndLocalMatch(Request& request, const protos::EndLocalMatchArgs& args) {
    Account& player = request.Player();
    protos::EndLocalMatchResponse reply;
    // Accessing the field marks it as present, so the early returns below send empty rewards
    // rather than none.
    reply.mutable_rewards();
    // The stored match is cleared when it is settled, so a second report of the same match fails
    // at has_match(). The mode must be the assigned one too, because the last lines use the
    // reported mode as a key.
    if (!FindResult(args.result(), player.Id()) || !player.record.has_match() ||
        player.record.match().gamemode_key() != args.result().game_mode()) {
        Engine::Log(Engine::LogLevel::Warning,
                    "[LocalServer] " + player.Id() + " reported a match that this server didn't assign to them");
        return reply;
    }
    const auto report = CheckReport(request.content, player.record, args.result());
    const protos::PlayerEndMatchResult* result = report ? FindResult(*report, player.Id()) : nullptr;
    // This also covers a checked report that no longer has an entry for the player. The stored
    // match stays, so the game can report again later.
    if (!result) {
        Engine::Log(Engine::LogLevel::Warning,
                    "[LocalServer] " + player.Id() + " reported the end of a match that has only just begun");
        return reply;
    }
    request.ChangeLobby().localMatches.erase(player.Id());
    // Collects a debt that is still open, for instance because TakeFuelOfThoseInTheAir hasn't run
    // since take-off. Otherwise owes_fuel is clear and this does nothing.
    ChargeForLocalMatch(request, player);
    // The match moves into a local and leaves the record before the rewards are given, so it can't
    // be settled twice. The result stays valid because it points into the report, not into the
    // record.
    const protos::MatchInfo match = std::move(*player.record.mutable_match());
    player.record.clear_match();
    const protos::EndMatchResponseItem earned = SettleMatch(request, player, match, *report, *result);
    AddMoney(*reply.mutable_rewards(), earned.match_soft_currency_earnings().final_earned_soft_currency());
    if (earned.has_lootbox()) {
        protos::SimpleReward& box = *reply.mutable_rewards()->add_reward_list();
        box.set_type("lootbox");
        box.set_category(earned.lootbox().quality());
        box.set_amount(1);
    }
    Protocol::Merge(earned.extra_rewards(), *reply.mutable_rewards());
    // Read after SettleMatch, so the reply has the index as it stands once the match is settled.
    reply.set_combat_trial_index(Protocol::ValueOf(player.player.combat_trial_save(), args.result().game_mode()));
    return reply;
}

/// Charges energy for a match on a match server, which sends this request. The players' games show the lower energy
/// already.
void ConsumeEnergyOfPlayers(Request& request, const Lobby::Match& match, const std::string& bytes) {
    const auto args = Protocol::Decode<protos::ConsumeEnergyArgs>(bytes);
    // Unreadable bytes are dropped without an error, and nobody is charged.
    if (!args) return;
    for (auto& id : args->player_ids()) {
        Account* player = request.Find(id);
        // The ids come from the room's message, so only players who were invited to this very
        // match can be charged.
        if (!player || !match.invitations.contains(id)) continue;
        auto& paid = *player->record.mutable_paid_matches();
        // The list holds the ids of matches that are already paid, which makes a repeated request
        // free. EndOnlineMatch removes the id when the match is over, and ReturnEnergy when it was
        // called off.
        if (std::ranges::find(paid, match.id) != paid.end()) continue;
        *paid.Add() = match.id;
        player->ConsumeEnergy(request.content.configs.Energy().ChargesPerMatch());
    }
}

/// Updates who is in a match that has begun. Players who aren't there can't join any more.
void UpdatePilots(Request& request, const std::string& matchId, const std::string& present) {
    Lobby& lobby = request.ChangeLobby();
    // at() throws for an unknown id; AnswerRoom has looked the match up before it calls this.
    Lobby::Match& match = lobby.matches.at(matchId);
    match.begun = true;
    std::set<std::string> pilots;
    for (auto& [playerId, invitation] : match.invitations) {
        // The bytes are searched as plain text, so it doesn't matter how the ids are separated. In
        // "a1,b2", both a1 and b2 are found and c3 is not. This needs ids that aren't part of one
        // another.
        if (present.find(playerId) != std::string::npos) pilots.insert(playerId);
    }
    // Replaces the earlier set, so a player who is missing from the latest list counts as gone
    // when EndOnlineMatch settles the match.
    lobby.SetPilots(matchId, std::move(pilots));
    for (auto& [playerId, invitation] : match.invitations) TellPartyOfLooks(request, playerId);
}

/// Returns the report as it counts for a player who left before the match was decided: as a defeat. Otherwise, they
/// could win by what the bot did that took over their jet.
protos::EndMatchArgs CountAsDefeat(protos::EndMatchArgs report, const std::string& playerId) {
    const int team = MatchResultsData(report).GetPlayerTeam(playerId);
    auto& winners = *report.mutable_winners();
    // Only the player's own team loses its place among the winners: with winners 1 and 2 and a
    // player of team 2, just 1 remains. The report is a copy, so teammates who stayed keep their
    // victory.
    winners.erase(std::remove(winners.begin(), winners.end(), team), winners.end());
    for (auto& player : *report.mutable_teams(team)->mutable_players()) {
        // A player can also have won by a condition of their own, apart from their team, so that
        // has to go as well.
        if (player.player_id() == playerId) player.clear_won_with_condition();
    }
    return report;
}

std::string EndOnlineMatch(Request& request, const Lobby::Match& match, const std::string& bytes) {
    const auto report = Protocol::Decode<protos::EndMatchArgs>(bytes);
    protos::EndMatchResponse reply;
    for (auto& pilot : match.info.players()) {
        Account* player = request.Find(pilot.id());
        // Done even if the report is unreadable or lacks this player. Once the id is off the list,
        // ReturnEnergy can't find it any more, so the energy for a match that was played stays
        // spent.
        if (player) EraseIf(*player->record.mutable_paid_matches(), [&](auto& id) { return id == match.id; });
        const protos::PlayerEndMatchResult* result = player && report ? FindResult(*report, pilot.id()) : nullptr;
        if (!result) continue;
        if (result->valid_match()) {
            // The pilots are those whom the room named last, or everybody invited if it never
            // named any. An invited player who isn't among them gets a changed copy of the report,
            // and the result is looked up again in that copy.
            const auto counted = match.pilots.contains(pilot.id()) ? *report : CountAsDefeat(*report, pilot.id());
            *Protocol::At(*reply.mutable_results(), pilot.id()).mutable_value() =
                SettleMatch(request, *player, match.info, counted, *FindResult(counted, pilot.id()));
        } else {
            // The match doesn't count for this player, but the items that they used are gone.
            UseUpItems(*player, *result);
        }
    }
    return Protocol::Encode(reply);
}

/// Two teams. Parties aren't split.
using Teams = std::array<std::vector<Lobby::Seeker>, 2>;

/// Removes a match from the lobby. Returns the invitations that its players had.
Lobby::Invitations ForgetMatch(Request& request, const std::string& matchId) {
    const auto match = request.lobby.matches.find(matchId);
    if (match == request.lobby.matches.end()) return {};
    // Copied, because the original disappears together with the match in the next line, and
    // CallOffMatch still needs to know who was invited.
    Lobby::Invitations invitations = match->second.invitations;
    request.ChangeLobby().ForgetMatch(matchId);
    for (auto& [playerId, invitation] : invitations) TellPartyOfLooks(request, playerId);
    return invitations;
}

/// Takes as many searches from the list as fit into one match, and divides them into teams.
Teams TakeTeams(std::vector<Lobby::Search>& searches) {
    Teams teams;
    for (auto search = searches.begin(); search != searches.end();) {
        // The comparison serves as an index: 1 if the second team is smaller, otherwise 0, also on
        // a tie. If a team holds 4, parties of 3, 2, 1 and 1 go to teams 0, 1, 1 and 0, which
        // makes 4 against 3. The first party always lands in team 0, and StartOnlineMatch relies
        // on that.
        auto& smaller = teams[teams[1].size() < teams[0].size()];
        // A party that is too large for the smaller team wouldn't fit into the other one either,
        // so it stays in the list for the next match. No search may have more pilots than a team
        // holds, or it would never be taken and the loop in StartMatches wouldn't end.
        if (smaller.size() + search->pilots.size() > Lobby::MostPartyMembers) {
            ++search;
        } else {
            std::ranges::move(search->pilots, std::back_inserter(smaller));
            // erase returns the following element, so the iterator must not be advanced as well.
            search = searches.erase(search);
        }
    }
    return teams;
}

// Sends the player's own invitation as the match id, not the bare id that the lobby uses. Port,
// match info and invitations must be filled in before. CallToMatch uses this to send the same
// invitation once more.
void Invite(Request& request, const Lobby::Match& match, const std::string& playerId) {
    protos::MatchFoundPush push;
    push.set_host(request.lobby.HostFor(playerId));
    push.set_port(match.port);
    push.set_match_id(match.invitations.at(playerId));
    *push.mutable_match_info() = match.info;
    request.Push(playerId, "client.matchmakingHandler.matchFound", push);
}

/// Starts a match on a match server. Returns false if that is impossible.
bool StartOnlineMatch(Request& request, const Teams& teams) {
    Lobby& lobby = request.ChangeLobby();
    const std::string matchId = Engine::NewUuid();
    // Filled in as a local and stored in the lobby only at the end, so each early return leaves no
    // half-made match behind and StartMatch can fall back to local matches.
    Lobby::Match match;
    match.id = matchId;
    std::vector<protos::MatchPlayer> pilots;
    for (size_t team = 0; team < teams.size(); ++team) {
        for (auto& seeker : teams[team]) {
            Account* player = request.Find(seeker.playerId);
            if (!player) continue;
            pilots.push_back(DescribePilot(request, *player, seeker.wishes));
            // Team ids start at 1, while the index starts at 0.
            pilots.back().set_team_id(int(team) + 1);
            // The random part, 16 bytes as 32 hex digits, differs between players, so each
            // invitation belongs to one of them.
            match.invitations[player->Id()] = matchId + "/" + Engine::Hex(Engine::RandomBytes(16));
            match.addresses[player->Id()] = lobby.AddressOf(player->Id());
        }
    }
    // Seekers without an account were skipped above, so the list can be empty.
    if (pilots.empty() || !lobby.openRoom) return false;
    // Any seeker's mode would do, because CanMeet only brings together searches for the same one.
    auto info = TryDescribeMatch(request, teams[0].front().wishes.game_mode(), std::move(pilots));
    if (!info) return false;
    match.info = std::move(*info);
    match.port = lobby.openRoom(matchId, match.invitations);
    // Port 0 means that no room was opened. Nobody has been told about the match yet.
    if (match.port == 0) return false;
    for (auto& [playerId, invitation] : match.invitations) {
        // Everybody invited is expected and counts as a pilot until the room reports who is really
        // there.
        lobby.expected[matchId].insert(playerId);
        match.pilots.insert(playerId);
        Invite(request, match, playerId);
    }
    lobby.matches[matchId] = std::move(match);
    return true;
}

void StartMatch(Request& request, const Teams& teams) {
    const bool alone = teams[0].size() + teams[1].size() == 1;
    // One player alone gets no room. If the online match fails, each seeker gets a match against
    // bots instead, members of a party included.
    const bool online = !alone && StartOnlineMatch(request, teams);
    for (auto& team : teams) {
        for (auto& seeker : team) {
            if (!online) StartLocalMatch(request, seeker);
            // Clears the readiness of the whole party, so the calls for its other members find
            // nothing left to do.
            ForgetReadiness(request, seeker.playerId);
        }
    }
}

/// True if the players of these searches can meet.
bool CanMeet(const Lobby::Search& one, const Lobby::Search& other) {
    return one.GameMode() == other.GameMode();
}

/// Starts matches for all players who can meet those of this search.
void StartMatches(Request& request, const Lobby::Search& wanted) {
    // The searches leave the lobby before any match starts, because starting one changes the
    // lobby. The wanted search must not be a reference into that list, since erase_if moves its
    // elements; both callers pass a copy. Among parties of the same size, the one that was listed
    // first keeps its place.
    std::vector<Lobby::Search> searches;
    std::erase_if(request.ChangeLobby().searches, [&](const Lobby::Search& search) {
        if (!CanMeet(search, wanted)) return false;
        searches.push_back(search);
        return true;
    });
    // The largest parties come first, and single players fill the gaps.
    std::ranges::stable_sort(searches, std::greater(), [](auto& search) { return search.pilots.size(); });
    while (!searches.empty()) StartMatch(request, TakeTeams(searches));
}

// True from the take-off until TakeFuelOfThoseInTheAir sets hasBegun, so each match is reported
// until it has been handled and not again.
bool HasJustBegun(const Lobby::LocalMatch& match) {
    return !match.hasBegun && match.begins <= SteadyUnixNow();
}

// A search from second 100 has waited long enough from second 108 on.
bool HasWaitedLongEnough(const Lobby::Search& search) {
    return search.since + SecondsToFindSomebody <= SteadyUnixNow();
}

/// True if there are enough players for a whole match, or if everybody who is online wants to play it or is in another
/// one.
bool IsFull(const Lobby& lobby, const Lobby::Search& wanted) {
    // The wanted search has to be in the lobby already, because its pilots are collected from
    // there too. With three players online, two who search for the same mode start at once if the
    // third is playing; if the third is idle, they wait until the time is up. A single searcher
    // whose companions are all playing doesn't wait either.
    std::set<std::string> pilots;
    for (auto& search : lobby.searches) {
        if (!CanMeet(search, wanted)) continue;
        for (auto& pilot : search.pilots) pilots.insert(pilot.playerId);
    }
    const auto comes = [&](auto& one) { return pilots.contains(one.first) || lobby.IsPlaying(one.first); };
    return pilots.size() >= 2 * Lobby::MostPartyMembers || std::ranges::all_of(lobby.present, comes);
}

}  // namespace

// Returns null if the player may fly, otherwise the code of the reason. An unknown or disabled
// mode is a bad request. The minimum rank itself is enough: with a minimum of 5, index 5 passes
// and index 4 doesn't.
const char* WhyNotToFly(const ServerContent& content, const Account& player, const std::string& gameMode) {
    const Gamemode* mode = content.configs.GamemodesData().TryGetGamemode(gameMode);
    if (!mode || !mode->enabled) return Codes::BadRequest;
    return content.configs.Ranks().GetIndexByXP(player.XP()) < mode->minimumPlayerRank ? Codes::NotEnoughRank : nullptr;
}

// Measures the whole encoded message, not just the weapons in it. Exactly 4000 bytes pass, 4001
// throw. It takes the base class because both a search and a party member's readiness bring a
// loadout.
void CheckLoadout(const Protocol::Message& loadout) {
    constexpr size_t Longest = 4000;  // bytes
    if (loadout.ByteSizeLong() > Longest) throw Refusal(Codes::BadRequest, "The loadout is too large");
}

// Puts one search for all these pilots into the lobby, so that they stay in the same team. It
// stays there until enough players search for the same mode or StopWaiting finds that its time is
// up.
void LookForMatch(Request& request, std::vector<Lobby::Seeker> pilots) {
    protos::MatchAwaitPush push;
    push.set_time_estimate(SecondsToFindSomebody * 1'000'000'000);
    push.set_timeout(push.time_estimate());
    push.set_max_mmr(1e6);
    for (auto& pilot : pilots) {
        Account* player = request.Find(pilot.playerId);
        if (!player) continue;
        // This has to happen before the new search is stored, since it stops the player's
        // searches.
        LeaveEarlierMatches(request, *player);
        // The same push goes to everybody, and only the rating is replaced for each player.
        push.set_mmr(DescribePilot(request, *player, pilot.wishes).mmr());
        request.Push(player->Id(), "client.matchmakingHandler.matchAwait", push);
    }
    // A copy goes into the lobby, because StartMatches removes that one while it still needs this
    // one for comparison.
    const Lobby::Search search{std::move(pilots), SteadyUnixNow()};
    request.ChangeLobby().searches.push_back(search);
    if (IsFull(request.lobby, search)) StartMatches(request, search);
}

// Changes nothing, so it can be asked often. True means that StopWaiting has something to do.
bool HasWaitedLongEnough(const Lobby& lobby) {
    return std::ranges::any_of(lobby.searches, [](auto& search) { return HasWaitedLongEnough(search); });
}

void StopWaiting(Request& request) {
    while (HasWaitedLongEnough(request.lobby)) {
        // Copied for the same reason as in LookForMatch, and looked up anew in each round because
        // StartMatches changes the list. The loop ends because a search can meet itself, so each
        // round removes at least this one.
        const Lobby::Search search =
            *std::ranges::find_if(request.lobby.searches, [](auto& one) { return HasWaitedLongEnough(one); });
        StartMatches(request, search);
    }
}

// Drops a local match that hasn't taken off, along with its debt, so it costs nothing. What counts
// is hasBegun, which TakeFuelOfThoseInTheAir sets; once it is set, the match stays as it is.
void StayOnTheGround(Request& request, Account& player) {
    const auto match = request.lobby.localMatches.find(player.Id());
    if (match == request.lobby.localMatches.end() || match->second.hasBegun) return;
    request.ChangeLobby().localMatches.erase(player.Id());
    player.record.clear_match();
    player.record.clear_owes_fuel();
}

// The check that belongs to TakeFuelOfThoseInTheAir. It changes nothing.
bool HasTakenOff(const Lobby& lobby) {
    return std::ranges::any_of(lobby.localMatches, [](auto& one) { return HasJustBegun(one.second); });
}

void TakeFuelOfThoseInTheAir(Request& request) {
    for (auto& [playerId, match] : request.ChangeLobby().localMatches) {
        if (!HasJustBegun(match)) continue;
        // Set even if the account can't be found; otherwise HasTakenOff would report this match
        // again and again.
        match.hasBegun = true;
        if (Account* player = request.Find(playerId)) ChargeForLocalMatch(request, *player);
    }
}

// Gives back the energy for paid matches that the lobby no longer knows, and takes them off the
// list so that it happens once per match. A match has to be forgotten before this is called, or
// its id is kept.
void ReturnEnergy(const Request& request, Account& player) {
    EraseIf(*player.record.mutable_paid_matches(), [&](const std::string& matchId) {
        if (request.lobby.matches.contains(matchId)) return false;
        player.ConsumeEnergy(-request.content.configs.Energy().ChargesPerMatch());
        return true;
    });
}

void CallOffMatch(Request& request, const std::string& matchId) {
    // ForgetMatch runs first, which ReturnEnergy depends on, and the loop goes over the copy that
    // it returns. An unknown match gives an empty one, so nothing happens.
    for (auto& [playerId, invitation] : ForgetMatch(request, matchId)) {
        if (Account* player = request.Find(playerId)) ReturnEnergy(request, *player);
    }
}

void CallToMatch(Request& request, const std::string& playerId) {
    if (const Lobby::Match* match = request.lobby.MatchThatWaitsFor(playerId)) Invite(request, *match, playerId);
}

// Answers a request that a match's room sends. The method name picks the handler, and a match that
// the lobby doesn't know is refused before that.
std::string AnswerRoom(Request& request, const std::string& matchId, const std::string& method,
                       const std::string& bytes) {
    const auto match = request.lobby.matches.find(matchId);
    if (match == request.lobby.matches.end()) throw Refusal(Codes::BadRequest, "There is no match " + matchId);
    if (method == "begin" || method == "pilots") return UpdatePilots(request, matchId, bytes), std::string();
    if (method == "consumeEnergy") return ConsumeEnergyOfPlayers(request, match->second, bytes), std::string();
    if (method == "instantRespawn") {
        const auto args = Protocol::Decode<protos::InstantRespawnArgs>(bytes);
        Account* player = args ? request.Find(args->player_id()) : nullptr;
        if (!player) throw Refusal(Codes::BadRequest, "Nobody wants to respawn");
        // InstantRespawn charges request.Player(), so the player named by the room has to become
        // that player first.
        request.LogIn(*player);
        InstantRespawn(request, {});
        return {};
    }
    if (method == "endMatch") {
        std::string reply = EndOnlineMatch(request, match->second, bytes);
        // Only after the reply is ready, because this destroys the match that EndOnlineMatch
        // reads.
        ForgetMatch(request, matchId);
        return reply;
    }
    // Any other method name ends here and gets the description of the match with the
    // configuration. This needs at least one document in the content.
    protos::GetMatchInfoResponse reply;
    *reply.mutable_match_info() = match->second.info;
    reply.set_config(request.content.documents[0].data);
    *reply.mutable_client_config() = request.content.clientConfig;
    return Protocol::Encode(reply);
}

void AddMatchmakingRoutes(Routes& routes) {
    routes.Add("matchmakingHandler.getIPsPerRegion", GetIPsPerRegion);
    routes.Add("matchmakingHandler.findMatch", FindMatch);
    // Both routes share a handler, so a request for a local match can also lead to an online one
    // if others are present.
    routes.Add("matchmakingHandler.findLocalMatch", FindMatch);
    routes.Add("matchmakingHandler.cancelMatchmaking", CancelMatchmaking);
    routes.Add("localMatchHandler.instantRespawn", InstantRespawn);
    routes.Add("localMatchHandler.endLocalMatch", EndLocalMatch);
}

}  // namespace Stratolance::Local
