/*
 * Sells decals and paint jobs and puts them on the selected aircraft. A decal is bought into the
 * inventory, and its time starts when SelectDecal takes it out and adds an entry to the player's
 * decals, which can then move between aircraft. A paint job belongs to one aircraft and is added
 * to the player directly, without the inventory. KeepDecals brings the stored decals in line with
 * the clock and the configured limit, and leaves one entry per id, as SelectDecal expects.
 */
#include <map>
#include <set>

#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/game/DivAduzData.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/purchase_decal.pb.h"
#include "protocol/economy/purchase_paint_job.pb.h"
#include "protocol/economy/select_decal.pb.h"
#include "protocol/economy/select_paint_job.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// Takes the price for the player's tier.
void PayCosmetic(Request& request, const CosmeticConfig& cosmetic) {
    Account& player = request.Player();
    if (!cosmetic.IsPurchaseable()) throw Refusal(Codes::InvalidProduct, cosmetic.id + " is not for sale");
    const PurchaseInfo& price = cosmetic.purchaseInfo;
    // A price in a generic currency is charged by that currency's id, and any other by its type.
    // The amount depends on the tier in both cases.
    const auto* shards = price.HasGenericCurrencyCost();
    player.Debit(shards ? shards->currencyId : price.Type(), price.Value(player.Tier()));
}

void RequireStars(Request& request, const CosmeticConfig& cosmetic) {
    // Without the new economy, no stars are needed. Having exactly the required number is enough.
    if (request.content.configs.IsNewEconomyOn() &&
        request.Player().SelectedAircraft().star_fragments() < cosmetic.requiredStarFragmentsToEquip) {
        throw Refusal(Codes::BadRequest, "The aircraft has too few stars for " + cosmetic.id);
    }
}

const DecalConfig& DecalOf(const Request& request, const std::string& id) {
    if (auto decal = request.content.configs.Decals().GetById(id)) return *decal;
    throw Refusal(Codes::InvalidProduct, "There is no decal " + id);
}
const PaintJobConfig& PaintJobOf(const Request& request, const std::string& id) {
    if (auto paintJob = request.content.configs.PaintJobs().GetById(id)) return *paintJob;
    throw Refusal(Codes::InvalidProduct, "There is no paint job " + id);
}

protos::Response PurchaseDecal(Request& request, const protos::PurchaseDecalArgs& args) {
    Account& player = request.Player();
    const DecalConfig& decal = DecalOf(request, args.decal_id());
    PayCosmetic(request, decal);
    CountForArmsRace(request, player, "purchase_decal", double(decal.purchaseInfo.Value(player.Tier())));
    player.AddItems(args.decal_id(), 1);
    return {};
}

/// Puts a decal on the selected aircraft. If the decal was used before and still lasts, it is moved; otherwise a new
/// one is taken from the inventory.
protos::Response SelectDecal(Request& request, const protos::SelectDecalArgs& args) {
    Account& player = request.Player();
    const DecalConfig& config = DecalOf(request, args.decal_id());
    RequireStars(request, config);
    const std::string aircraftId = player.SelectedAircraft().aircraft_id();
    auto& decals = *player.player.mutable_decals();
    // Leaves out the requested decal, so that selecting one that is already worn doesn't fail on a
    // full aircraft. With a limit of 3, two others leave room and three don't.
    const auto worn = std::ranges::count_if(
        decals, [&](auto& one) { return one.selected() && one.aircraft_id() == aircraftId && one.id() != config.id; });
    if (worn >= request.content.configs.Decals().MaxEquipped()) {
        throw Refusal(Codes::BadRequest, "The aircraft has no room for a decal");
    }
    auto decal = std::ranges::find_if(decals, [&](auto& one) { return one.id() == config.id; });
    if (decal == decals.end()) {
        // Comes after the checks for stars and room, so a request refused there uses up no decal.
        player.UseItems(config.id, 1);
        const float factor =
            player.HasDivAduzPass()
                ? request.content.configs.DivAduz().GetByTier(player.Tier()).modifiers.decalDurationMultiplier
                : 1;
        protos::Decal& added = *decals.Add();
        added.set_id(config.id);
        added.set_created_at_unix(UnixNow());
        // The time is in seconds: 86400 with a multiplier of 1.5 gives 129600, which the next line
        // counts as 36 hours. The division there drops a part of an hour.
        added.set_effect_time(int64_t(float(config.effectTime) * factor));
        CountForArmsRace(request, player, "equip_decal", double(added.effect_time() / 3600));
        // The search ended at end() and Add has changed the list since, so the iterator must be
        // set to the new entry before the lines below use it.
        decal = std::prev(decals.end());
    }
    // The creation time and the duration aren't touched here, so a decal that is moved doesn't
    // start afresh.
    decal->set_selected(true);
    decal->set_aircraft_id(aircraftId);
    decal->set_updated_at_unix(UnixNow());
    return {};
}

// The entry stays in the list with its creation time and duration, so SelectDecal can put it on
// again without taking another one from the inventory.
void TakeOff(protos::Decal& decal) {
    decal.set_selected(false);
    decal.clear_aircraft_id();
    decal.set_updated_at_unix(UnixNow());
}

// Takes the decal off whichever aircraft wears it. An id that isn't in the list changes nothing
// and is no error.
protos::Response DeselectDecal(Request& request, const protos::SelectDecalArgs& args) {
    for (auto& decal : *request.Player().player.mutable_decals()) {
        if (decal.id() == args.decal_id()) TakeOff(decal);
    }
    return {};
}

/// Returns a paint job of the selected aircraft. Null if the player doesn't have it.
protos::PaintJob* OwnedPaintJob(Account& player, const std::string& id) {
    for (auto& paintJob : *player.player.mutable_paint_jobs()) {
        if (paintJob.id() == id && paintJob.aircraft_id() == player.SelectedAircraft().aircraft_id()) return &paintJob;
    }
    return nullptr;
}

protos::PurchasePaintJobResponse PurchasePaintJob(Request& request, const protos::PurchasePaintJobArgs& args) {
    Account& player = request.Player();
    const std::string aircraftId = player.SelectedAircraft().aircraft_id();
    const SkinConfig* skin = request.content.configs.PaintJobs().GetSkinById(args.paint_job_id());
    // Only skins are tied to an aircraft by the configuration. For other paint jobs the lookup
    // gives null, and they are bought for the aircraft that is selected now.
    if (skin && skin->aircraft != aircraftId) throw Refusal(Codes::InvalidProduct, "It is for another aircraft");
    if (OwnedPaintJob(player, args.paint_job_id())) throw Refusal(Codes::BadRequest, "The player has that paint job");
    const PaintJobConfig& paintJob = PaintJobOf(request, args.paint_job_id());
    PayCosmetic(request, paintJob);
    // Unlike for decals, the player's tier doesn't count.
    CountForArmsRace(request, player, "purchase_paint_job", double(paintJob.purchaseInfo.Cost()));
    player.AddPaintJob(args.paint_job_id(), aircraftId, true);
    protos::PurchasePaintJobResponse reply;
    *reply.mutable_paint_job() = *OwnedPaintJob(player, args.paint_job_id());
    return reply;
}

protos::Response SelectPaintJob(Request& request, const protos::SelectPaintJobArgs& args) {
    Account& player = request.Player();
    // Has to come before AddPaintJob, the call that also delivers purchases, or the player would
    // get the paint job for free.
    if (!OwnedPaintJob(player, args.paint_job_id())) throw Refusal(Codes::BadRequest, "The player lacks the paint job");
    RequireStars(request, PaintJobOf(request, args.paint_job_id()));
    player.AddPaintJob(args.paint_job_id(), player.SelectedAircraft().aircraft_id(), true);
    return {};
}

// The requested id doesn't matter: every paint job of the selected aircraft is unselected, and
// other aircraft keep theirs.
protos::Response UnselectPaintJob(Request& request, const protos::SelectPaintJobArgs&) {
    Account& player = request.Player();
    for (auto& paintJob : *player.player.mutable_paint_jobs()) {
        if (paintJob.aircraft_id() == player.SelectedAircraft().aircraft_id()) paintJob.set_selected(false);
    }
    return {};
}

}  // namespace

void KeepDecals(const ServerContent& content, Account& player, const PlayersClock& clock) {
    auto& decals = *player.player.mutable_decals();
    for (auto& decal : decals) {
        const int64_t began = decal.created_at_unix();
        // Owed time moves the start forward. If 600 seconds are owed, a start of 1000 becomes
        // 1600, and the decal lasts 10 minutes longer. This is done before SortOut, which needs
        // the new times to tell which decals have run out.
        decal.set_created_at_unix(clock.NotAhead(began + clock.OwedSince(began)));
    }
    SortOut(decals, *player.record.mutable_attic()->mutable_decals(), &Account::HasRunOut);
    // While restored decals were missing, the player may have used others in their place.
    std::set<std::string> ids;
    // The first entry with an id stays and later ones go. Duplicates must be gone before the count
    // below, where they would take up room.
    EraseIf(decals, [&](const protos::Decal& decal) { return !ids.insert(decal.id()).second; });
    // Aircraft may also wear too many because the server's operator has lowered the limit. Those decals stay owned.
    std::map<std::string, int> worn;
    for (auto& decal : decals) {
        // Decals earlier in the list have precedence: with a limit of 3, the fourth selected one
        // on an aircraft is taken off.
        if (decal.selected() && ++worn[decal.aircraft_id()] > content.configs.Decals().MaxEquipped()) TakeOff(decal);
    }
}

void AddCosmeticRoutes(Routes& routes) {
    routes.Add("purchaseHandler.purchaseDecal", PurchaseDecal);
    routes.Add("decalHandler.selectDecal", SelectDecal);
    routes.Add("decalHandler.deselectDecal", DeselectDecal);
    routes.Add("purchaseHandler.purchasePaintJob", PurchasePaintJob);
    routes.Add("paintJobHandler.select", SelectPaintJob);
    routes.Add("paintJobHandler.unselect", UnselectPaintJob);
}

}  // namespace Stratolance::Local
