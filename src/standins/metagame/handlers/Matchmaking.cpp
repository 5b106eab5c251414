#include "data/economy/EnergyData.h"
#include "data/economy/InstantRespawnData.h"
#include "data/economy/PurchasableData.h"
#include "data/match/GamemodesData.h"
#include "data/progress/RankData.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Uuid.h"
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

constexpr int64_t SecondsToFindSomebody = 8;

protos::GetIPsPerRegionResponse GetIPsPerRegion(Request& request, const protos::Response&) {
    protos::GetIPsPerRegionResponse reply;
    for (auto& region : request.content.featureToggles.regions_available()) {
        Protocol::At(*reply.mutable_ips_per_region(), region).mutable_value()->add_ips(request.lobby.host);
    }
    return reply;
}

void RefuseMatch(Request& request, const char* reason) {
    protos::MatchErrorPush push;
    push.set_reason(reason);
    request.Push(request.Player().Id(), "client.matchmakingHandler.matchError", push);
}

/// Against bots, simulated by the player's own game.
void StartLocalMatch(Request& request, const Lobby::Seeker& seeker) {
    Account* player = request.Find(seeker.playerId);
    if (!player) return;
    protos::MatchLocalPush push;
    *push.mutable_match_info() =
        DescribeMatch(request.content, seeker.wishes.game_mode(), {DescribePilot(request, *player, seeker.wishes)});
    push.set_environment_key(push.match_info().environment_key());
    push.set_spawn_points_variant(push.match_info().spawn_points_variant());
    push.set_time_estimate(4'000'000'000);
    if (PilotOf(push.match_info(), player->Id())->consume_energy()) {
        player->ConsumeEnergy(request.content.configs.Energy().ChargesPerMatch());
    }
    *player->record.mutable_match() = push.match_info();
    player->record.set_match_began(UnixNow());
    request.Push(player->Id(), "client.matchmakingHandler.matchLocal", push);
}

/// Players who are alone here don't wait; others get a few seconds to find each other.
protos::Response FindMatch(Request& request, const protos::FindMatchArgs& args) {
    Account& player = request.Player();
    const RemoteConfigCollection& configs = request.content.configs;
    const Gamemode* mode = configs.GamemodesData().TryGetGamemode(args.game_mode());
    if (!mode || !mode->enabled) return RefuseMatch(request, Codes::BadRequest), protos::Response();
    if (configs.Ranks().GetIndexByXP(player.XP()) < mode->minimumPlayerRank) {
        return RefuseMatch(request, Codes::NotEnoughRank), protos::Response();
    }
    Lobby& lobby = request.lobby;
    lobby.TakeSeeker(player.Id());
    lobby.GiveUpMatches(player.Id());
    player.record.clear_match();  // one that he left: giving up this search mustn't pay for it
    const Lobby::Seeker seeker{player.Id(), args, UnixNow()};
    if (lobby.present.size() < 2 || !lobby.openRoom || args.has_trial_index()) {
        StartLocalMatch(request, seeker);
        return {};
    }
    for (auto& other : lobby.seekers) {
        if (other.wishes.game_mode() != args.game_mode()) continue;
        StartOnlineMatch(request, {*lobby.TakeSeeker(std::string(other.playerId)), seeker});
        return {};
    }
    lobby.seekers.push_back(seeker);
    protos::MatchAwaitPush push;
    push.set_time_estimate(SecondsToFindSomebody * 1'000'000'000);
    push.set_timeout(push.time_estimate());
    push.set_mmr(DescribePilot(request, player, args).mmr());
    push.set_max_mmr(1e6);
    request.Push(player.Id(), "client.matchmakingHandler.matchAwait", push);
    return {};
}

/// What the match would have cost comes back.
protos::Response CancelMatchmaking(Request& request, const protos::Response&) {
    Account& player = request.Player();
    request.lobby.TakeSeeker(player.Id());
    const protos::MatchPlayer* pilot = PilotOf(player.record.match(), player.Id());
    if (pilot && pilot->consume_energy()) {
        player.ConsumeEnergy(-request.content.configs.Energy().ChargesPerMatch());
    }
    player.record.clear_match();
    return {};
}

protos::Response InstantRespawn(Request& request, const protos::Response&) {
    const RemoteConfigCollection& configs = request.content.configs;
    const std::string id = configs.InstantRespawn().GetDirectPurchaseIdByTier(request.Player().Tier());
    const Product* product = configs.Purchasables().GetProductById(id);
    if (!product) throw Refusal(Codes::InvalidProduct, "There is no product " + id);
    request.Player().Pay(product->price);
    return {};
}

void AddMoney(protos::SimpleRewards& rewards, int64_t soft) {
    protos::SimpleReward& reward = *rewards.add_reward_list();
    reward.set_type("currency");
    reward.set_category(CurrencyType::Soft);
    reward.set_amount(soft);
}

/// A match counts once, and only one that the player was given.
protos::EndLocalMatchResponse EndLocalMatch(Request& request, const protos::EndLocalMatchArgs& args) {
    Account& player = request.Player();
    protos::EndLocalMatchResponse reply;
    reply.mutable_rewards();
    const protos::PlayerEndMatchResult* result = FindResult(args.result(), player.Id());
    if (!result || !player.record.has_match() || player.record.match().gamemode_key() != args.result().game_mode()) {
        Engine::Log(Engine::LogLevel::Warning,
                    "[LocalServer] " + player.Id() + " reported a match that he didn't have");
        return reply;
    }
    const auto checked = CheckResult(request.content, player.record, args.result(), *result);
    if (!checked) {
        Engine::Log(Engine::LogLevel::Warning, "[LocalServer] " + player.Id() + " reported a match that just began");
        return reply;
    }
    player.record.clear_match();
    const protos::EndMatchResponseItem earned = SettleMatch(request, player, args.result(), *checked);
    AddMoney(*reply.mutable_rewards(), earned.match_soft_currency_earnings().final_earned_soft_currency());
    if (earned.has_lootbox()) {
        protos::SimpleReward& box = *reply.mutable_rewards()->add_reward_list();
        box.set_type("lootbox");
        box.set_category(earned.lootbox().quality());
        box.set_amount(1);
    }
    Protocol::Merge(earned.extra_rewards(), *reply.mutable_rewards());
    reply.set_combat_trial_index(Protocol::ValueOf(player.player.combat_trial_save(), args.result().game_mode()));
    return reply;
}

/// A match server asks; its players were charged by their games as well.
std::string ConsumeEnergyOfPlayers(Request& request, const std::string& bytes) {
    const auto args = Protocol::Decode<protos::ConsumeEnergyArgs>(bytes);
    if (!args) return {};
    for (auto& id : args->player_ids()) {
        if (Account* player = request.Find(id))
            player->ConsumeEnergy(request.content.configs.Energy().ChargesPerMatch());
    }
    return {};
}

std::string EndOnlineMatch(Request& request, const protos::MatchInfo& match, const std::string& bytes) {
    const auto report = Protocol::Decode<protos::EndMatchArgs>(bytes);
    protos::EndMatchResponse reply;
    for (auto& pilot : match.players()) {
        Account* player = request.Find(pilot.id());
        const protos::PlayerEndMatchResult* result = player && report ? FindResult(*report, pilot.id()) : nullptr;
        if (!result || !result->valid_match()) continue;
        *Protocol::At(*reply.mutable_results(), pilot.id()).mutable_value() =
            SettleMatch(request, *player, *report, *result);
    }
    return Protocol::Encode(reply);
}

}  // namespace

void StartOnlineMatch(Request& request, const std::vector<Lobby::Seeker>& seekers) {
    const std::string matchId = Engine::NewUuid();
    Lobby::Invitations invitations;
    for (auto& seeker : seekers) {
        request.lobby.GiveUpMatches(seeker.playerId);
        invitations[seeker.playerId] = matchId + "/" + Engine::Hex(Engine::RandomBytes(16));
    }
    const int port = request.lobby.openRoom ? request.lobby.openRoom(matchId, invitations) : 0;
    if (port == 0) {
        for (auto& seeker : seekers) StartLocalMatch(request, seeker);
        return;
    }
    std::vector<protos::MatchPlayer> pilots;
    const bool areParty = request.lobby.PartyOf(seekers[0].playerId) != nullptr;
    for (auto& seeker : seekers) {
        Account* player = request.Find(seeker.playerId);
        if (!player) continue;
        pilots.push_back(DescribePilot(request, *player, seeker.wishes));
        if (areParty) pilots.back().set_team_id(1);
    }
    protos::MatchFoundPush push;
    push.set_host(request.lobby.host);
    push.set_port(port);
    *push.mutable_match_info() = DescribeMatch(request.content, seekers[0].wishes.game_mode(), std::move(pilots));
    request.lobby.matches[matchId] = push.match_info();
    for (auto& seeker : seekers) request.lobby.expected[matchId].insert(seeker.playerId);
    // Games expect a match only while they wait for one, and party members haven't been told yet.
    protos::MatchAwaitPush waiting;
    for (auto& seeker : seekers) {
        push.set_match_id(invitations[seeker.playerId]);
        request.Push(seeker.playerId, "client.matchmakingHandler.matchAwait", waiting);
        request.Push(seeker.playerId, "client.matchmakingHandler.matchFound", push);
    }
}

bool HasWaitedLongEnough(const Lobby::Seeker& seeker) {
    return seeker.since + SecondsToFindSomebody <= UnixNow();
}

bool HasWaitedLongEnough(const Lobby& lobby) {
    return std::ranges::any_of(lobby.seekers, [](auto& seeker) { return HasWaitedLongEnough(seeker); });
}

void StopWaiting(Request& request) {
    auto& seekers = request.lobby.seekers;
    for (size_t i = 0; i < seekers.size();) {
        if (!HasWaitedLongEnough(seekers[i])) {
            ++i;
        } else {
            StartLocalMatch(request, *request.lobby.TakeSeeker(std::string(seekers[i].playerId)));
        }
    }
}

std::string AnswerRoom(Request& request, const std::string& matchId, const std::string& method,
                       const std::string& bytes) {
    const auto match = request.lobby.matches.find(matchId);
    if (match == request.lobby.matches.end()) throw Refusal(Codes::BadRequest, "There is no match " + matchId);
    if (method == "consumeEnergy") return ConsumeEnergyOfPlayers(request, bytes);
    if (method == "instantRespawn") {
        const auto args = Protocol::Decode<protos::InstantRespawnArgs>(bytes);
        Account* player = args ? request.Find(args->player_id()) : nullptr;
        if (!player) throw Refusal(Codes::BadRequest, "Nobody wants to respawn");
        request.LogIn(*player);
        InstantRespawn(request, {});
        return {};
    }
    if (method == "endMatch") {
        std::string reply = EndOnlineMatch(request, match->second, bytes);
        request.lobby.ForgetMatch(matchId);
        return reply;
    }
    protos::GetMatchInfoResponse reply;
    *reply.mutable_match_info() = match->second;
    reply.set_config(request.content.documents[0].data);
    *reply.mutable_client_config() = request.content.clientConfig;
    return Protocol::Encode(reply);
}

void AddMatchmakingRoutes(Routes& routes) {
    routes.Add("matchmakingHandler.getIPsPerRegion", GetIPsPerRegion);
    routes.Add("matchmakingHandler.findMatch", FindMatch);
    routes.Add("matchmakingHandler.findLocalMatch", FindMatch);
    routes.Add("matchmakingHandler.cancelMatchmaking", CancelMatchmaking);
    routes.Add("localMatchHandler.instantRespawn", InstantRespawn);
    routes.Add("localMatchHandler.endLocalMatch", EndLocalMatch);
}

}  // namespace Stratolance::Local
