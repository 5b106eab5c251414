/*
 * Fills a test account by walking through the server's content and adding to the player and the
 * record behind it. Because the lists come from the configuration, new aircraft, items, paint
 * jobs, decals, lootboxes and contracts are included without a change here. The request must
 * belong to the account's server, as it supplies that content.
 */
#pragma once

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/items/LootboxData.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Request.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {

/// Gives the player at least one of everything that the configuration offers.
inline void GiveEverything(const Request& request, Account& player) {
    const RemoteConfigCollection& configs = request.content.configs;
    player.AddExperience(1'000'000);
    player.player.set_player_soft_currency(1'000'000);
    player.player.set_player_hard_currency(10'000);
    player.AddPassTime(30 * Day);
    player.record.mutable_piggy_bank()->set_points(50);
    for (auto& [id, aircraft] : configs.Aircrafts().Aircrafts()) player.AddAircraft(id);
    for (auto& [id, item] : request.content.collections.consumables.GetAll()) player.AddItems(id, 3);
    for (auto& [id, paint] : configs.PaintJobs().RemoteConfig().patterns) player.AddPaintJob(id, "dart", false);
    // Decals are written directly into the player's data, so all their fields must be set here.
    // The effect time is a duration that counts from the creation time.
    for (auto& [id, decal] : configs.Decals().RemoteConfig().items) {
        protos::Decal& own = *player.player.add_decals();
        own.set_id(id);
        own.set_aircraft_id("dart");
        own.set_selected(true);
        own.set_created_at_unix(UnixNow());
        own.set_effect_time(30 * Day);
    }
    for (auto& [quality, config] : configs.Lootbox().RemoteConfig().qualities) {
        const std::string box(player.AddLootbox(quality).lootbox_id());
        // Starts a delivery only while none is running. The boxes of the other qualities stay in
        // the account undelivered.
        if (!player.IsLootboxDeliveryRunning()) player.StartDelivery(box, DeliveryType::Lootbox, Day);
    }
    for (const ContractOffer& contract : request.content.contracts) {
        protos::ContractStatus status;
        status.set_contract_id(contract.id);
        status.set_level(1);
        status.set_last_claim(UnixNow());
        Protocol::Set(*player.record.mutable_contracts(), contract.id, status);
    }
    OpenPremiumLanes(request.content, player);
}

}  // namespace Stratolance::Local
