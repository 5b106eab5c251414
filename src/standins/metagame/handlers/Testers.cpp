// Functions that let testers change their own account. Only a server for testers has them.
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "engine/base/Uuid.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/change_hard_currency.pb.h"
#include "protocol/account_match/change_soft_currency.pb.h"
#include "protocol/account_match/change_xp.pb.h"
#include "protocol/account_match/set_ace_club_expiration.pb.h"
#include "protocol/account_match/switch_account.pb.h"
#include "protocol/economy/increment_consumable.pb.h"
#include "protocol/economy/new_economy.pb.h"
#include "protocol/platform/store/subscription_cheats_handler.pb.h"
#include "protocol/social/change_clan_league.pb.h"
#include "protocol/social/change_clan_score.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

using Nothing = protos::Response;

// Credits the difference, so that setting a balance takes the same path as earning or spending:
// from 500 to 200 it credits -300.
void SetBalance(Account& player, const char* currency, int64_t value) {
    player.Credit(currency, value - player.Balance(currency));
}

Nothing UnlockAircraft(Request& request, const Nothing&) {
    for (const Aircraft* aircraft : request.content.configs.Aircrafts().GetAllAircrafts()) {
        request.Player().AddAircraft(aircraft->id);
    }
    return {};
}

// Covers only aircraft that the player owns now. After getting another aircraft, call it again to
// add the paint jobs for that one.
Nothing UnlockPaintJobs(Request& request, const Nothing&) {
    Account& player = request.Player();
    const PaintJobs& looks = request.content.configs.PaintJobs().PaintJobs();
    for (const std::string& aircraft : player.OwnedAircrafts()) {
        // Patterns fit any aircraft, so each owned one gets them all: 2 aircraft and 10 patterns
        // make 20 calls. A skin belongs to one aircraft and is added only there.
        for (auto& [id, pattern] : looks.patterns) player.AddPaintJob(id, aircraft, false);
        for (auto& [id, skin] : looks.skins) {
            if (skin.aircraft == aircraft) player.AddPaintJob(id, aircraft, false);
        }
    }
    return {};
}

// Adds one of each decal per call, without checking what the player has.
Nothing UnlockDecals(Request& request, const Nothing&) {
    for (auto& [id, decal] : request.content.configs.Decals().Decals().items) request.Player().AddItems(id, 1);
    return {};
}

// Aircraft must come first, because UnlockPaintJobs goes through the aircraft the player owns.
Nothing UnlockAll(Request& request, const Nothing& nothing) {
    UnlockAircraft(request, nothing);
    UnlockPaintJobs(request, nothing);
    return UnlockDecals(request, nothing);
}

// Factor and length are template arguments, so each combination is a plain function that can be
// added as a route.
template <int Factor, int Minutes>
Nothing MultiplyRewards(Request& request, const Nothing&) {
    protos::RewardsMultiplier& multiplier = *request.Player().player.mutable_rewards_multiplier();
    // Replaces the factor for the time still left too: doubling during a triple period lowers it
    // to 2.
    multiplier.set_multiplier(Factor);
    // Extends a running period, or starts from now if it is over. With 2 minutes left, 5 more end
    // 7 minutes from now.
    multiplier.set_active_until_unix(std::max(multiplier.active_until_unix(), UnixNow()) + Minutes * 60);
    return {};
}

// A positive Change adds energy: it is passed on with its sign reversed, so 1 consumes -1.
template <int Change>
Nothing ChangeEnergy(Request& request, const Nothing&) {
    request.Player().ConsumeEnergy(-Change);
    return {};
}

// Adds to unlimited time that is still running, as MultiplyRewards does; an expired end counts
// from now.
template <int Minutes>
Nothing AddUnlimitedEnergy(Request& request, const Nothing&) {
    protos::Energy& energy = *request.Player().player.mutable_player_energy();
    energy.set_unlimited_energy_until_unix(std::max(energy.unlimited_energy_until_unix(), UnixNow()) + Minutes * 60);
    return {};
}

// Loads the clan, applies the change, saves it and then informs the members. Save comes before the
// push, so that the members hear of a state that is already stored.
template <class Args, class Change>
Nothing ChangeOwnClan(Request& request, const Args& args, Change change) {
    StoredClan clan(request, args.clan_id());
    // An unknown clan and a clan of other players get the same refusal. The clan is tested first,
    // because members can be searched only in one that was found.
    if (!clan || !clan.FindMember(request.Player().Id()))
        throw Refusal(Codes::BadRequest, "The player isn't a member of the clan");
    change(clan.Clan());
    clan.Save();
    clan.PushToMembers({});
    return {};
}

void AddPlayerTests(Routes& routes) {
    // The plus sign turns a lambda without captures into a function pointer, the same kind of
    // handler as the named functions below.
    routes.Add(
        "playerCheatsHandler.giveGenericCurrency",
        +[](Request& request, const protos::PurchaseGenericCurrencyInfo& args) {
            // The message describes a purchase, but its cost is what the player receives here.
            request.Player().Credit(args.currency_id(), args.cost());
            return Nothing();
        });
    routes.Add(
        "playerCheatsHandler.changeXP", +[](Request& request, const protos::ChangeXPArgs& args) {
            // The request holds the wanted total, so the difference is added: from 300 to 1000 it
            // adds 700. The rank is remembered afterwards, when the new total is in place.
            request.Player().AddExperience(args.xp() - request.Player().XP());
            request.Player().RememberRank();
            return Nothing();
        });
    routes.Add(
        "playerCheatsHandler.setDivAduzExpiration", +[](Request& request, const protos::SetDivAduzExpiration& args) {
            // Sets the end as given, so it can shorten the pass as well as prolong it.
            request.Player().player.set_div_aduz_pass_until(args.expiration_date());
            return Nothing();
        });
    routes.Add(
        "playerCheatsHandler.changeHardCurrency", +[](Request& request, const protos::ChangeHardCurrencyArgs& args) {
            SetBalance(request.Player(), CurrencyType::Hard, args.hard_currency());
            return Nothing();
        });
    routes.Add(
        "playerCheatsHandler.changeSoftCurrency", +[](Request& request, const protos::ChangeSoftCurrencyArgs& args) {
            SetBalance(request.Player(), CurrencyType::Soft, args.soft_currency());
            return Nothing();
        });
    routes.Add(
        "playerCheatsHandler.preSwitchAccountStep", +[](Request& request, const protos::SwitchAccountArgs& args) {
            // Checked first, so that no device is added for an account that doesn't exist.
            if (!request.Find(args.player_id())) throw Refusal(Codes::BadRequest, "There is no such player");
            protos::SwitchAccountResponse reply;
            // The token belongs to the account named in the request, not to the player who asks.
            reply.set_token(AddDevice(request, args.player_id()));
            // Marks the reply as secret, since it carries the token of another account.
            request.hasSecretReply = true;
            return reply;
        });
    routes.Add("playerCheatsHandler.unlockAll", UnlockAll);
    routes.Add("playerCheatsHandler.addRewardsMultiplierDoubleFor5Minutes", MultiplyRewards<2, 5>);
    routes.Add("playerCheatsHandler.addRewardsMultiplierDoubleFor1Hour", MultiplyRewards<2, 60>);
    routes.Add("playerCheatsHandler.addRewardsMultiplierTripleFor1Hour", MultiplyRewards<3, 60>);
}

void AddEnergyTests(Routes& routes) {
    routes.Add(
        "energyCheatsHandler.refill", +[](Request& request, const Nothing&) {
            request.Player().RefillEnergy();
            return Nothing();
        });
    routes.Add(
        "energyCheatsHandler.empty", +[](Request& request, const Nothing&) {
            // Consumes exactly the charges that are there. A period of unlimited energy isn't
            // ended by this.
            request.Player().ConsumeEnergy(int(request.Player().player.player_energy().charges()));
            return Nothing();
        });
    routes.Add("energyCheatsHandler.increaseEnergy", ChangeEnergy<1>);
    routes.Add("energyCheatsHandler.decreaseEnergy", ChangeEnergy<-1>);
    routes.Add("energyCheatsHandler.addUnlimitedEnergy5Minutes", AddUnlimitedEnergy<5>);
    routes.Add("energyCheatsHandler.addUnlimitedEnergy1Hour", AddUnlimitedEnergy<60>);
    routes.Add("energyCheatsHandler.addUnlimitedEnergy4Hours", AddUnlimitedEnergy<240>);
}

/// Returns the SKU of a purchase. Throws a Refusal if it isn't one of the player's.
template <class Args>
std::string SkuOf(Request& request, const Args& args) {
    // Both id and player must match, so an order of another player looks like one that doesn't
    // exist. The type of the product isn't checked.
    auto rows = request.database.Run("SELECT sku FROM purchase WHERE id = ? AND player = ?", args.transaction_id(),
                                     request.Player().Id());
    if (!rows.Next()) throw Refusal(Codes::BadRequest, "The player has no subscription " + args.transaction_id());
    return rows.Text(0);
}

// Books another payment for the same SKU. It needs a new transaction id, because AddPurchase
// ignores one that it knows. Renewing and restoring are therefore the same step, and both raise
// the number of renewals.
template <class Args>
Nothing Prolong(Request& request, const Args& args) {
    AddPurchase(request, request.Player().Id(), SkuOf(request, args), Engine::NewUuid());
    return {};
}

/// Adds routes that change subscriptions without a payment. Normally the phone's store reports those.
void AddSubscriptionTests(Routes& routes) {
    routes.Add(
        "storeHandler.subscribe", +[](Request& request, const protos::v1::SubscribeCheatArg& args) {
            // The new id takes the place of the store's transaction id, which must not be empty.
            // The product's type decides what follows: a SKU that isn't a subscription becomes an
            // order to claim.
            AddPurchase(request, request.Player().Id(), args.sku(), Engine::NewUuid());
            return Nothing();
        });
    routes.Add("storeHandler.renewSubscription", Prolong<protos::v1::RenewSubscriptionCheatArg>);
    routes.Add("storeHandler.restoreSubscription", Prolong<protos::v1::RestoreSubscriptionCheatArgs>);
    routes.Add(
        "storeHandler.cancelSubscription", +[](Request& request, const protos::v1::EndSubscriptionCheatArgs& args) {
            // Called only for its check; the SKU itself isn't needed.
            SkuOf(request, args);
            // Ends the pass at the current second. The purchase row stays, so restoreSubscription
            // can still find the SKU.
            request.Player().player.set_div_aduz_pass_until(UnixNow());
            return Nothing();
        });
}

// Both routes set the value as given instead of adding to it, and leave the membership check,
// saving and the push to ChangeOwnClan.
void AddStandingTests(Routes& routes) {
    routes.Add(
        "clanCheatsHandler.changeScore", +[](Request& request, const protos::ChangeClanScoreArgs& args) {
            return ChangeOwnClan(request, args, [&](protos::Clan& clan) { clan.set_score(args.score()); });
        });
    routes.Add(
        "clanCheatsHandler.changeLeague", +[](Request& request, const protos::ChangeClanLeagueArgs& args) {
            return ChangeOwnClan(request, args, [&](protos::Clan& clan) { clan.set_league(args.league()); });
        });
}

}  // namespace

// Adds the groups above and those of other features, then single routes that need no group.
void AddTesterRoutes(Routes& routes) {
    AddPlayerTests(routes);
    AddEnergyTests(routes);
    AddSubscriptionTests(routes);
    AddStandingTests(routes);
    AddClanWarTests(routes);
    AddQuestTests(routes);
    AddLeagueTests(routes);
    AddPiggyBankTests(routes);
    routes.Add(
        "armsRaceCheatsHandler.migrateFromEvent", +[](Request& request, const Nothing&) {
            // Removes all arms race data from the player's record, while the two routes below keep
            // the record and pass a step to GoAheadInArmsRace.
            request.Player().record.clear_arms_race();
            return Nothing();
        });
    routes.Add(
        "armsRaceCheatsHandler.migrateToNextInnerEvent", +[](Request& request, const Nothing&) {
            GoAheadInArmsRace(request.Player(), ArmsRaceStep::InnerEvent);
            return Nothing();
        });
    routes.Add(
        "armsRaceCheatsHandler.migrateToNextOuterEvent", +[](Request& request, const Nothing&) {
            GoAheadInArmsRace(request.Player(), ArmsRaceStep::OuterEvent);
            return Nothing();
        });
    // The same functions that unlockAll runs together, each with a route of its own.
    routes.Add("aircraftCheatsHandler.unlockAllAircrafts", UnlockAircraft);
    routes.Add("paintJobCheatsHandler.unlockAllPaintJobs", UnlockPaintJobs);
    routes.Add("decalCheatsHandler.unlockAllDecals", UnlockDecals);
    routes.Add(
        "consumableCheatsHandler.incrementConsumable",
        +[](Request& request, const protos::IncrementConsumableArgs& args) {
            // Adds to what the player has; the amount is passed on as it came.
            request.Player().AddItems(args.consumable().item_id(), args.consumable().amount());
            return Nothing();
        });
}

}  // namespace Stratolance::Local
