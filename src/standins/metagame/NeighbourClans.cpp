#include "standins/metagame/NeighbourClans.h"

#include "data/social/ClanData.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Neighbours.h"

namespace Stratolance::Local {
namespace {

/// Returns the role of the clan's member number `place`, counted from 0: the owner comes first, then three officers.
int RoleOfNeighbour(const StoredClan& clan, int place) {
    if (place == 0) return clan.OwnerRole();
    return std::min(place == 1 ? 2 : place < 4 ? 1 : 0, clan.OwnerRole() - 1);
}

void Found(Request& request, const NeighbourClan& founded) {
    constexpr int64_t LeastAge = 30 * Day;  // old enough to take part in the current war
    localserver::ClanRecord record;
    protos::Clan& clan = *record.mutable_clan();
    clan.set_id(founded.id);
    clan.set_name(founded.name);
    clan.set_tag(founded.tag);
    clan.set_description(founded.description);
    clan.set_auto_join(founded.takesEverybody);
    clan.set_allow_application(true);
    clan.set_language("en");
    clan.set_created_at(UnixNow() - LeastAge - int64_t(founded.honor) * 3600 * 4);
    clan.set_league(LeagueOf(request, founded.honor));
    clan.set_score(founded.honor);

    StoredClan entry(request, std::move(record));
    for (const std::string& id : Neighbours::Choose(request, founded.id, Neighbours::Count)) {
        Account* player = request.Find(id);
        if (entry.Clan().members_size() >= founded.members) break;
        if (!player || !player->player.clan_id().empty()) continue;
        entry.AddMember(*player, RoleOfNeighbour(entry, entry.Clan().members_size()));
        entry.FindMember(id)->set_joined_at_unix(clan.created_at());
    }
    entry.Save();
}

}  // namespace

bool IsNeighbourClan(std::string_view clanId) {
    return std::ranges::any_of(NeighbourClans, [&](auto& one) { return clanId == one.id; });
}

void FoundNeighbourClans(Request& request) {
    for (const NeighbourClan& clan : NeighbourClans) {
        if (!request.database.Run("SELECT 1 FROM clan WHERE id = ?", clan.id).Next()) Found(request, clan);
    }
}

bool AnswerApplications(Request& request, Account& player) {
    if (!player.player.clan_id().empty()) return false;
    for (const std::string& id : ClansThatKnow(request, player.Id())) {
        StoredClan clan(request, id);
        const bool isFull = clan.Clan().members_size() >= request.content.configs.Clans().MaxMembers();
        if (isFull || !clan.HasApplied(player.Id()) || !clan.IsLedByNeighbour()) continue;
        clan.AddMember(player, 0);
        clan.WriteTo(player, "clanWelcome");
        clan.Save();
        return true;
    }
    return false;
}

void VisitClan(Request& request, StoredClan& clan, int count, const std::string& occasion) {
    int visitors = 0;
    for (const std::string& id : Neighbours::Choose(request, clan.Clan().id() + occasion, Neighbours::Count)) {
        Account* player = request.Find(id);
        if (!player || !player->player.clan_id().empty() || clan.HasApplied(id)) continue;
        if (clan.Clan().auto_join()) {
            clan.AddMember(*player, 0);
        } else if (clan.Clan().allow_application()) {
            clan.Clan().add_members_applications()->set_player_id(id);
        }
        if (++visitors == count) return;
    }
}

}  // namespace Stratolance::Local
