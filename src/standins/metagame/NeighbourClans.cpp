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

/// Returns whether a neighbour can leave their clan for another one. Nobody leaves a clan with real players. If players
/// have left the clan, a running war goes on first, so that they get all lootboxes, and one neighbour stays, because
/// the clan is deleted without members. If it `isUrgent`, that one can leave, too, and neighbour clans lose members.
bool CanLeave(const StoredClan& clan, const std::string& playerId, bool isUrgent) {
    constexpr int SmallestNeighbourClan = 6;
    const auto& members = clan.record.clan().members();
    const auto& wars = clan.record.wars();
    const bool isNeighbourClan = IsNeighbourClan(clan.record.clan().id());
    const bool isAtWar = !wars.empty() && wars[0].end() > UnixNow();
    if (!clan.HasOnlyNeighbours() || (isNeighbourClan ? !isUrgent : isAtWar)) return false;
    const auto place = std::ranges::find(members, playerId, &protos::ClanMember::player_id) - members.begin();
    return place >= (isNeighbourClan ? SmallestNeighbourClan : isUrgent ? 0 : 1);
}

/// Returns the neighbours who would join the clan. Those without a clan come first, and those without whom another clan
/// would be deleted come last. Use `isUrgent` if the clan is too small for wars.
std::vector<std::string> FreeNeighbours(Request& request, const StoredClan& clan, const std::string& occasion,
                                        bool isUrgent) {
    std::vector<std::string> free, members, lastMembers;
    const std::string purpose = std::string(clan.record.clan().id()) + occasion;
    for (const std::string& id : Neighbours::Choose(request, purpose, Neighbours::Count)) {
        const Account* player = request.Find(id);
        if (!player || clan.HasApplied(id)) continue;
        const StoredClan home(request, player->player.clan_id());
        if (!home) {
            free.push_back(id);
        } else if (CanLeave(home, id, isUrgent)) {
            (home.record.clan().members(0).player_id() == id ? lastMembers : members).push_back(id);
        }
    }
    for (auto* more : {&members, &lastMembers}) free.insert(free.end(), more->begin(), more->end());
    return free;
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
        clan.AppointOwner();
        clan.WriteTo(player, "clanWelcome");
        clan.Save();
        clan.PushToMembers(player.Id());
        return true;
    }
    return false;
}

void VisitClan(Request& request, StoredClan& clan, const std::string& occasion) {
    constexpr int SmallClan = 5, LargeClan = 20;
    const protos::Clan& now = clan.Clan();
    const int missing = SmallClan - now.members_size() - now.members_applications_size();
    const int room = std::min(LargeClan, request.content.configs.Clans().MaxMembers()) - now.members_size();
    const auto free = FreeNeighbours(request, clan, occasion, missing > 0);
    for (int i = 0; i < std::min({std::max(missing, 1), room, int(free.size())}); ++i) {
        Account& visitor = *request.Find(free[size_t(i)]);
        if (now.auto_join()) {
            LeaveClanAndTell(request, visitor);
            clan.AddMember(visitor, 0);
        } else if (now.allow_application()) {
            clan.Clan().add_members_applications()->set_player_id(visitor.Id());
        }
    }
}

}  // namespace Stratolance::Local
