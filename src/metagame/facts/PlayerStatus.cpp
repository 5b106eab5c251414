/*
 * Collects the player's progress, balances, aircraft, inventory and clan from the caches into one
 * analytics event and sends it. ReportPlayerStatus fills in the event, and calls AddClanStatus for
 * players in a clan, which adds to the same event. Values that don't exist are mostly replaced by
 * a fixed one, such as "none" or 0, whereas the fields about a clan or its war are left out.
 */
#include "metagame/facts/PlayerStatus.h"

#include <algorithm>

#include "analytics/AnalyticsEvent.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "engine/base/EnumNames.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {

std::string GetInventoryAnalytics(const MetagameCacheCollection& caches) {
    Engine::OrderedMap<std::string, double> amounts;
    for (auto& [id, amount] : caches.consumables->Inventory()) {
        // Consumables that have been used up stay out of the list. With 3 of one, 0 of another and
        // one paint job, the result has two entries, with the amounts 3 and 1.
        if (amount != 0) amounts[id] = amount;
    }
    // Adds instead of assigning, so a paint job that is listed twice counts as 2.
    for (const MetagamePaintJob& paintJob : caches.paintJobs->OwnedPaintJobs()) amounts[paintJob.id] += 1;
    return AnalyticsEvent::ListOf(amounts);
}

// Requires that the player has a clan: the caller checks HasClan. The fields are added in stages,
// and the function returns early when there is no war or it hasn't begun.
static void AddClanStatus(AnalyticsEvent& event, const MetagameCacheCollection& caches) {
    const MetagameClan& clan = caches.clan->PlayerClan();
    event("ClanId", clan.id)("ClanTag", clan.tag)("ClanLeague", clan.league)("ClanHonorPoints", clan.score);
    event("ClanMembershipCount", clan.membershipCount)("IsOwner", clan.isOwnerPlayer);
    const MetagameClanWar* war = caches.clanWars->CurrentWar();
    if (!war) return;
    event("ClanWarStatus", Engine::EnumName(war->status));
    // Relies on the order of the enum: statuses declared before Ongoing report nothing but the
    // status itself.
    if (war->status < ClanWarStatus::Ongoing) return;
    const auto own = std::ranges::find_if(
        war->contributions, [&](auto& player) { return std::string_view(player.id()) == caches.player->PlayerId(); });
    event("ClanWarId", war->opponent.id)("PlayerClanScore", war->score);
    // A member without a contribution isn't in the list and is reported with 0.
    event("PlayerContribution", own == war->contributions.end() ? 0 : own->score());
    event("OpponentClanId", war->opponent.id)("OpponentClanTag", war->opponent.tag);
    event("OpponentClanScore", war->opponentScore)("OpponentClanHonor", war->opponent.honor);
    event("OpponentClanMemberCount", war->opponent.members);
}

void ReportPlayerStatus(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs) {
    const MetagamePlayerCache& player = *caches.player;
    AnalyticsEvent event("PlayerStatus");
    event("PlayerId", player.PlayerId())("HardBalance", player.HardCurrency())("SoftBalance", player.SoftCurrency());
    event("XpPoints", player.XP())("RankId", player.Rank() ? player.Rank()->id : "");
    event("LeagueIndex", player.LeagueIndex())("NumberOfMatches", player.TotalBattles());
    event("Fuel", caches.energy->Charges())("AmountOfAircrafts", caches.aircrafts->OwnedAircrafts().size());
    // Without a selected aircraft the event has none of the "CurrentAircraft" fields.
    if (const MetagameAircraft* aircraft = caches.aircrafts->SelectedAircraft()) {
        const MetagamePaintJob* paintJob = caches.paintJobs->GetSelectedPaintJobForAircraft(aircraft->aircraftId);
        // The tier comes from the configuration, which may not know the aircraft. It is then
        // reported as 0.
        const Aircraft* model = configs.Aircrafts().GetAircraftById(aircraft->aircraftId);
        event("CurrentAircraft", aircraft->aircraftId)("CurrentAircraftUpgrades", aircraft->UpgradesToString());
        event("CurrentAircraftPaintJob", paintJob ? paintJob->id : "none")("CurrentAircraftTier",
                                                                           model ? model->tier : 0);
    }
    event("MaxAircraftTier", player.Tier())("PlayerHasClan", caches.clan->HasClan());
    event("DivAduzActive", player.HasDivAduzPass())("DivAduzPassRenews", player.DivAduzPassRenews());
    const auto left = int64_t((player.DivAduzPassUntil() - AppDateTime::UtcNow()).TotalSeconds());
    // Sent as text because the field must also hold "NA". With a pass that ends in 90 seconds it
    // is "90". Without a pass the computed difference has no meaning and is dropped.
    event("DivAduzTimeLeftInSeconds", player.HasDivAduzPass() ? std::to_string(left) : "NA");
    event("Inventory", GetInventoryAnalytics(caches));
    if (caches.clan->HasClan()) AddClanStatus(event, caches);
    // Must stay last, after the clan's fields have been added.
    event.Send();
}

}  // namespace Stratolance
