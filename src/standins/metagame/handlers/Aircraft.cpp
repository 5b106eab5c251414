/*
 * Lets players select and buy aircraft, raise the levels of their parts and add stars. An upgrade
 * is identified by the id that the player sends, and NextUpgrade turns it into the owned aircraft,
 * the part and the level. Depending on the economy, a bought upgrade is applied at once or becomes
 * a pending delivery, which is later claimed or skipped for hard currency. The handlers change the
 * player's data in place, through references that the Find functions return.
 */
#include "data/aircraft/AircraftData.h"
#include "data/economy/StarTierData.h"
#include "data/events/EventsData.h"
#include "data/game/DivAduzData.h"
#include "data/progress/RankData.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/claim_aircraft_upgrade.pb.h"
#include "protocol/economy/purchase_aircraft.pb.h"
#include "protocol/economy/purchase_aircraft_upgrade.pb.h"
#include "protocol/economy/select_aircraft.pb.h"
#include "protocol/economy/upgrade_star_fragments.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

// Looks in the configuration, so it also finds aircraft that the player doesn't own. FindOwned is
// the counterpart for the player's own.
const Aircraft& FindModel(const Request& request, std::string_view id) {
    if (auto model = request.content.configs.Aircrafts().GetAircraftById(id)) return *model;
    throw Refusal(Codes::InvalidProduct, "There is no aircraft " + std::string(id));
}

protos::Aircraft& FindOwned(Request& request, std::string_view id) {
    if (auto aircraft = request.Player().FindAircraft(id)) return *aircraft;
    throw Refusal(Codes::BadRequest, "The player has no aircraft " + std::string(id));
}

protos::Response SelectAircraft(Request& request, const protos::SelectAircraftArgs& args) {
    protos::Aircraft& chosen = FindOwned(request, args.aircraft_id());
    // Compares addresses, so exactly the chosen entry ends up selected and the others lose the
    // mark. FindOwned has thrown by then if the player lacks the aircraft, so the old selection
    // survives a bad request.
    for (auto& aircraft : *request.Player().player.mutable_aircrafts()) aircraft.set_selected(&aircraft == &chosen);
    return {};
}

protos::PurchaseAircraftResponse PurchaseAircraft(Request& request, const protos::PurchaseAircraftArgs& args) {
    Account& player = request.Player();
    const Aircraft& model = FindModel(request, args.aircraft_id());
    if (player.IsOwned(model.id)) throw Refusal(Codes::BadRequest, "The player has that aircraft");
    if (model.IsHidden(player) || model.IsLocked(request.content.configs.Ranks(), player)) {
        throw Refusal(Codes::NotEnoughRank, "The aircraft is locked");
    }
    const PurchaseInfo& price = model.purchaseInfo;
    // Null unless the aircraft is sold for shards. The shards' own currency is debited then, and
    // otherwise the currency of the price.
    const auto* shards = price.HasGenericCurrencyCost();
    player.Debit(shards ? shards->currencyId : price.Type(), price.Cost());
    // Shards count like diamonds.
    CountForArmsRace(request, player,
                     price.Type() == CurrencyType::Soft ? "buy_aircraft_coins" : "buy_aircraft_diamonds",
                     double(price.Cost()));
    protos::PurchaseAircraftResponse reply;
    *reply.mutable_new_aircraft() = player.AddAircraft(model.id);
    return reply;
}

/// An aircraft upgrade, by the id that the player sent. Throws a Refusal if it isn't the next level of its part.
struct NextUpgrade {
    // `info` has to be declared before `aircraft`, because members are initialized in the order of
    // their declaration and FindOwned needs the parsed id.
    NextUpgrade(Request& request, const std::string& id)
        : info(Parse(id)), aircraft(FindOwned(request, info.aircraftId)) {
        const Aircraft& model = FindModel(request, info.aircraftId);
        upgrade = model.GetUpgrade(info.aircraftPart, info.level);
        // Levels can't be skipped or bought twice. If the part is at level 2, only the id of level
        // 3 passes. The handlers build this object anew for each request, so the test also holds
        // when a delivery is claimed.
        if (!upgrade || Protocol::ValueOf(aircraft.upgrades(), info.aircraftPart) != info.level - 1) {
            throw Refusal(Codes::BadRequest, "The upgrade " + id + " isn't the next one");
        }
    }

    /// Returns the price with the discounts of events and the club, which the game has shown to the player.
    PurchaseInfo Price(Request& request) const {
        const RemoteConfigCollection& configs = request.content.configs;
        Account& player = request.Player();
        const auto rush = configs.Events().JetRushConfig(player.Server());
        // Without a running event, a default metadata object stands for no discount.
        const JetRushMetadata event = rush && rush->IsAvailable() ? rush->metadata : JetRushMetadata();
        const double club =
            player.HasDivAduzPass() ? configs.DivAduz().GetByTier(player.Tier()).modifiers.upgradeDurationDiscount : 0;
        return upgrade->purchaseInfo.Discounted(event.costDiscount, event.timeReduction, club);
    }
    // May be const although it raises the level, because `aircraft` is a reference to the player's
    // data and not a part of this object.
    protos::ClaimAircraftUpgradeResponse Raise() const {
        Protocol::Set(*aircraft.mutable_upgrades(), info.aircraftPart, info.level);
        return Levels();
    }
    // Returns the levels of all parts as they are now, whether or not the upgrade has been
    // applied.
    protos::ClaimAircraftUpgradeResponse Levels() const {
        protos::ClaimAircraftUpgradeResponse reply;
        for (auto& part : aircraft.upgrades()) Protocol::Set(*reply.mutable_upgrades(), part.key(), part.value());
        return reply;
    }

    AircraftUpgradeInfo info;
    protos::Aircraft& aircraft;
    // Not null once the constructor is done, because it throws otherwise.
    const AircraftPartUpgrade* upgrade;

private:
    static AircraftUpgradeInfo Parse(const std::string& id) {
        if (auto info = AircraftUpgradeInfo::FromId(id)) return *info;
        throw Refusal(Codes::BadRequest, "There is no upgrade " + id);
    }
};

protos::PendingDelivery& FindUpgradeDelivery(Request& request, const std::string& upgradeId) {
    auto delivery = request.Player().FindDelivery(upgradeId);
    // Deliveries of other kinds share the list, so the type is tested as well as the id.
    if (delivery && delivery->item_type() == DeliveryType::AircraftUpgrade) return *delivery;
    throw Refusal(Codes::BadRequest, "The upgrade " + upgradeId + " isn't being delivered");
}

/// In the new economy, upgrades arrive at once. Otherwise their delivery starts.
protos::ClaimAircraftUpgradeResponse PurchaseUpgrade(Request& request,
                                                     const protos::PurchaseAircraftUpgradeArgs& args) {
    Account& player = request.Player();
    const NextUpgrade next(request, args.upgrade_id());
    // An aircraft can have one upgrade on its way, even if the other one is for a different part.
    // The id of another kind of item may not parse, so `other` can be empty.
    for (auto& delivery : player.player.pending_deliveries()) {
        const auto other = AircraftUpgradeInfo::FromId(delivery.item_id());
        if (delivery.item_type() == DeliveryType::AircraftUpgrade && other &&
            other->aircraftId == next.info.aircraftId) {
            throw Refusal(Codes::BadRequest, "Another upgrade of the aircraft is being delivered");
        }
    }
    const PurchaseInfo price = next.Price(request);
    // A price is either in soft or in hard currency. Soft wins if it isn't 0.
    const int64_t paid = price.soft != 0 ? price.soft : price.hard;
    player.Debit(price.soft != 0 ? CurrencyType::Soft : CurrencyType::Hard, paid);
    // Counts the price before discounts, unlike `paid`.
    CountForArmsRace(request, player, "spend_coins_aircraft_upgrade", double(next.upgrade->purchaseInfo.Cost()));
    const bool isAtOnce = request.content.configs.IsNewEconomyOn();
    protos::ClaimAircraftUpgradeResponse reply = isAtOnce ? next.Raise() : next.Levels();
    reply.mutable_paid()->set_value(paid);
    if (!isAtOnce) {
        // The upgrade's id becomes the id of the delivery, by which claiming and skipping find it
        // again. Until then the level stays as it was, and the reply has the old levels.
        player.StartDelivery(args.upgrade_id(), DeliveryType::AircraftUpgrade, price.deliverTime);
        reply.set_deliver_time(price.deliverTime);
        reply.set_ready_at(UnixNow() + price.deliverTime);
    }
    return reply;
}

protos::ClaimAircraftUpgradeResponse SkipUpgradeDelivery(Request& request,
                                                         const protos::PurchaseAircraftUpgradeArgs& args) {
    Account& player = request.Player();
    const NextUpgrade next(request, args.upgrade_id());
    // The price depends on the seconds left, so it has to be read before EndDelivery. If Debit
    // throws, the delivery goes on.
    const int64_t price = player.SkipPrice(Account::SecondsLeft(FindUpgradeDelivery(request, args.upgrade_id())));
    player.Debit(CurrencyType::Hard, price);
    CountForArmsRace(request, player, "spend_speed_up_upgrade", double(price));
    player.EndDelivery(args.upgrade_id());
    protos::ClaimAircraftUpgradeResponse reply = next.Raise();
    reply.mutable_paid()->set_value(price);
    return reply;
}

protos::ClaimAircraftUpgradeResponse ClaimUpgrade(Request& request, const protos::ClaimAircraftUpgradeArgs& args) {
    const NextUpgrade next(request, args.upgrade_id());
    // NextUpgrade only proves that the level is the next one. That the upgrade was bought follows
    // from its delivery, without which this throws.
    if (!Account::IsReady(FindUpgradeDelivery(request, args.upgrade_id()))) {
        throw Refusal(Codes::BadRequest, "The upgrade is not ready");
    }
    request.Player().EndDelivery(args.upgrade_id());
    return next.Raise();
}

protos::Response UpgradeStars(Request& request, const protos::UpgradeStarFragmentsArgs& args) {
    Account& player = request.Player();
    protos::Aircraft& aircraft = FindOwned(request, args.aircraft_id());
    const auto& tiers = request.content.configs.StarTier().StarTierConfig().tiers;
    const size_t tier = size_t(std::max(aircraft.star_fragments(), 0));
    // The price to leave the present tier, or -1 at the last one. With 5 tiers, an aircraft with 3
    // fragments pays the cost in tiers[3], and one with 4 can't go on.
    const int64_t price = tier + 1 < tiers.size() ? tiers[tier].currencyCostToUnlockNextTier : -1;
    const GenericCurrencyCost* own = FindModel(request, aircraft.aircraft_id()).purchaseInfo.HasGenericCurrencyCost();
    if (price < 0 || !own) throw Refusal(Codes::BadRequest, "The aircraft can't get another star");

    // Takes the aircraft's own shards first. If the price is 50 and the player has 30, these 30 go
    // and generic shards pay the other 20.
    const int64_t fromOwn = std::min(price, player.Balance(own->currencyId));
    player.Debit(own->currencyId, fromOwn);
    if (fromOwn < price) {
        const Shard* shard = request.content.configs.Currencies().TryGetShard(own->currencyId);
        // Generic shards are spent only if the player has agreed to it in the request. Which ones
        // depends on the rarity of the aircraft's shard.
        if (!shard || !args.use_generic_shard()) throw Refusal(Codes::NotEnoughCurrency, "Not enough shards");
        player.Debit(shard->ShardRarityToShardId(), price - fromOwn);
    }
    aircraft.set_star_fragments(aircraft.star_fragments() + 1);
    return {};
}

}  // namespace

void AddAircraftRoutes(Routes& routes) {
    routes.Add("aircraftHandler.selectAircraft", SelectAircraft);
    routes.Add("aircraftHandler.upgradeAircraftStarFragments", UpgradeStars);
    routes.Add("purchaseHandler.purchaseAircraft", PurchaseAircraft);
    routes.Add("purchaseHandler.purchaseAircraftUpgrade", PurchaseUpgrade);
    routes.Add("purchaseHandler.purchaseAircraftUpgradeSkipDeliveryTime", SkipUpgradeDelivery);
    routes.Add("deliveryHandler.claimAircraftUpgrade", ClaimUpgrade);
}

}  // namespace Stratolance::Local
