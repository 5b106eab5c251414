/*
 * Builds snapshots of a player for display from three sources: the local caches, a profile message
 * from the server, and the shorter party message. The values are read once at construction, so a
 * snapshot must be built again to show later changes.
 */
#include "metagame/player/MetagameProfile.h"

#include <algorithm>

#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/profile.pb.h"
#include "protocol/social/party.pb.h"

namespace Stratolance {

MetagameProfile::MetagameProfile(const MetagameCacheCollection& caches)
    : playerId(caches.player->PlayerId()),
      playerName(caches.player->Name()),
      playerFlagId(caches.player->CountryCode()),
      playerXp(caches.player->XP()),
      playerTier(caches.player->Tier()),
      wins(caches.player->Wins()),
      losses(caches.player->Losses()),
      createdAtUnix(caches.player->CreatedAtUnix()),
      aircrafts(caches.aircrafts->OwnedAircrafts().begin(), caches.aircrafts->OwnedAircrafts().end()),
      leagueIndex(caches.player->LeagueIndex()),
      decals(caches.decals->OwnedDecals()),
      paintJobs(caches.paintJobs->OwnedPaintJobs()),
      hasDivAduzPass(caches.player->HasDivAduzPass()),
      divAduzUntil(caches.player->DivAduzPassUntil()),
      serverId(caches.player->GetServerID()) {
    // Without a clan, the member keeps its default value.
    if (caches.clan->HasClan()) clan = caches.clan->PlayerClan();
}

// Doesn't set playerTier or divAduzUntil, which keep their defaults here. Membership is told by
// hasDivAduzPass.
MetagameProfile::MetagameProfile(const protos::Profile& message)
    : playerId(message.player_id()),
      playerName(message.player_name()),
      playerFlagId(message.player_flag_id()),
      playerXp(message.player_xp()),
      wins(message.wins()),
      losses(message.losses()),
      createdAtUnix(message.created_at_unix()),
      aircrafts(message.aircrafts().begin(), message.aircrafts().end()),
      leagueIndex(message.league_index()),
      decals(message.decals().begin(), message.decals().end()),
      paintJobs(message.paint_jobs().begin(), message.paint_jobs().end()),
      hasDivAduzPass(message.has_div_aduz_pass()),
      serverId(message.server_id()) {
    // An unset protobuf submessage reads as a default one with an empty id, so this check covers a
    // missing clan too.
    if (!message.clan().id().empty()) clan = MetagameClan(message.clan());
}

// Puts the largest surplus of wins first: 10 wins and 4 losses (6) come before 30 and 28 (2).
// Aircraft with equal surplus, such as 5 to 3 and 2 to 0, keep their order because the sort is
// stable.
void MetagameProfile::SortAirplanesByWinsLosses() {
    std::stable_sort(aircrafts.begin(), aircrafts.end(), [](const MetagameAircraft& a, const MetagameAircraft& b) {
        return a.wins - a.losses > b.wins - b.losses;
    });
}

Profile::Profile(const protos::PartyProfile& message)
    : name(message.name()),
      aircraftId(message.aircraft_id()),
      clanTag(message.clan_tag()),
      flag(message.flag()),
      xp(message.xp()),
      paintJobId(message.paint_job_id()),
      hasDivAduzPass(message.has_div_aduz_pass()) {
    // Keeps just the ids of the decals, in the order of the message.
    for (auto& decal : message.decals()) decalIds.push_back(decal.id());
}

}  // namespace Stratolance
