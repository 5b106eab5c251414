/*
 * Gives players matches that run in their own game, and settles them afterwards. FindMatch takes
 * the energy, stores the match in the player's record and pushes it to him. That stored match is
 * the link between the requests: CancelMatchmaking needs it to give energy back, EndLocalMatch
 * needs it to accept a result, and both clear it. The replies to finding a match are empty; the
 * match, or the reason why there is none, arrives as a push.
 */
#include "data/economy/EnergyData.h"
#include "data/economy/InstantRespawnData.h"
#include "data/economy/PurchasableData.h"
#include "data/match/GamemodesData.h"
#include "data/progress/RankData.h"
#include "engine/base/Log.h"
#include "localserver/MatchSettlement.h"
#include "localserver/Pilots.h"
#include "localserver/Routes.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/ips_per_region.pb.h"
#include "protocol/account_match/match_found.pb.h"

namespace Stratolance::Local {
namespace {

protos::GetIPsPerRegionResponse GetIPsPerRegion(Request& request, const protos::Response&) {
    protos::GetIPsPerRegionResponse reply;
    for (auto& region : request.content.featureToggles.regions_available()) {
        // Every region leads to the player's own machine, through the loopback address.
        Protocol::At(*reply.mutable_ips_per_region(), region).mutable_value()->add_ips("127.0.0.1");
    }
    return reply;
}

// Tells the reason by a push and lets the request succeed. Throwing a Refusal instead would drop
// the push, since pushes are sent only after a request has been answered.
void RefuseMatch(Request& request, const char* reason) {
    protos::MatchErrorPush push;
    push.set_reason(reason);
    request.Push(request.Player().Id(), "client.matchmakingHandler.matchError", push);
}

/// Nobody is kept waiting: the player gets a match against bots, which his own game simulates.
protos::Response FindMatch(Request& request, const protos::FindMatchArgs& args) {
    Account& player = request.Player();
    const RemoteConfigCollection& configs = request.content.configs;
    const Gamemode* mode = configs.GamemodesData().TryGetGamemode(args.game_mode());
    // The comma sends the push first and then returns an empty reply.
    if (!mode || !mode->enabled) return RefuseMatch(request, Codes::BadRequest), protos::Response();
    // The minimum itself is enough: if it is 5, index 4 is refused and 5 may play.
    if (configs.Ranks().GetIndexByXP(player.XP()) < mode->minimumPlayerRank) {
        return RefuseMatch(request, Codes::NotEnoughRank), protos::Response();
    }

    protos::MatchLocalPush push;
    *push.mutable_match_info() = DescribeMatch(request.content, args.game_mode(), {DescribePilot(request.content, player, args)});
    push.set_environment_key(push.match_info().environment_key());
    push.set_spawn_points_variant(push.match_info().spawn_points_variant());
    push.set_time_estimate(4'000'000'000);
    // Energy is taken when the match is given, not when it ends. The player is read as players(0)
    // here and in CancelMatchmaking, so DescribeMatch has to keep him in front of the bots.
    if (push.match_info().players(0).consume_energy()) player.ConsumeEnergy(configs.Energy().ChargesPerMatch());
    *player.record.mutable_match() = push.match_info();
    request.Push(player.Id(), "client.matchmakingHandler.matchLocal", push);
    return {};
}

/// What the match would have cost comes back.
protos::Response CancelMatchmaking(Request& request, const protos::Response&) {
    Account& player = request.Player();
    if (player.record.has_match() && player.record.match().players(0).consume_energy()) {
        // A negative amount gives energy back: what cost 1 is returned as -1. Since the match is
        // cleared below, cancelling again returns nothing more.
        player.ConsumeEnergy(-request.content.configs.Energy().ChargesPerMatch());
    }
    player.record.clear_match();
    return {};
}

protos::Response InstantRespawn(Request& request, const protos::Response&) {
    const RemoteConfigCollection& configs = request.content.configs;
    // The price depends on the player's tier. A tier whose product isn't in the configuration is
    // refused before anything is paid.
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
    // Creates the empty rewards, so that the field is set even in the reply to a report that isn't
    // accepted.
    reply.mutable_rewards();
    const protos::PlayerEndMatchResult* result = FindResult(args.result(), player.Id());
    // The report must contain a result for this player, he must hold a match, and the mode must be
    // the same. Otherwise he gets a reply without rewards, not an error.
    if (!result || !player.record.has_match() || player.record.match().gamemode_key() != args.result().game_mode()) {
        Engine::Log(Engine::LogLevel::Warning, "[LocalServer] " + player.Id() + " reported a match that he didn't have");
        return reply;
    }
    // With the match gone, the same report sent again fails the check above and earns nothing.
    player.record.clear_match();
    const protos::EndMatchResponseItem earned = SettleMatch(request, player, args.result(), *result);
    AddMoney(*reply.mutable_rewards(), earned.match_soft_currency_earnings().final_earned_soft_currency());
    if (earned.has_lootbox()) {
        protos::SimpleReward& box = *reply.mutable_rewards()->add_reward_list();
        box.set_type("lootbox");
        box.set_category(earned.lootbox().quality());
        box.set_amount(1);
    }
    Protocol::Merge(earned.extra_rewards(), *reply.mutable_rewards());
    // Read after SettleMatch, so that changes it makes to the player's save are included.
    reply.set_combat_trial_index(Protocol::ValueOf(player.player.combat_trial_save(), args.result().game_mode()));
    return reply;
}

}  // namespace

void AddMatchmakingRoutes(Routes& routes) {
    routes.Add("matchmakingHandler.getIPsPerRegion", GetIPsPerRegion);
    routes.Add("matchmakingHandler.findMatch", FindMatch);
    // Both routes share one handler, so either way the player gets a match that his own game runs.
    routes.Add("matchmakingHandler.findLocalMatch", FindMatch);
    routes.Add("matchmakingHandler.cancelMatchmaking", CancelMatchmaking);
    routes.Add("localMatchHandler.instantRespawn", InstantRespawn);
    routes.Add("localMatchHandler.endLocalMatch", EndLocalMatch);
}

}  // namespace Stratolance::Local
