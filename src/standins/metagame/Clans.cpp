/*
 * Loads a clan's record for a request, changes it in memory and writes it back in Save, together
 * with its score on the honor board. Membership is recorded twice, in the clan's list and as the
 * clan id in the player's account, so joining and leaving must change both. Roles are indices into
 * the configured list; loading a clan by its id adapts them before anything compares them with
 * OwnerRole(). Names and experience come from the accounts whenever DescribeFor prepares the clan
 * for a player.
 */
#include "standins/metagame/Clans.h"

#include "data/social/ClanData.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Log.h"
#include "protocol/social/get_clan.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/NeighbourClans.h"
#include "standins/metagame/Neighbours.h"

namespace Stratolance::Local {

StoredClan::StoredClan(Request& request, const std::string& id) : request(request) {
    auto rows = request.database.Run("SELECT record FROM clan WHERE id = ?", id);
    if (rows.Next() && !Protocol::Decode(rows.Text(0), record))
        Engine::Log(Engine::LogLevel::Error, "The clan " + id + " can't be read. It stays as it is.");
    AdaptRoles();
}

void StoredClan::AdaptRoles() {
    // has_clan comes first because Clan() would create an empty clan in the record. Without
    // members there would be no owner to write to below.
    if (!record.has_clan() || Clan().members().empty()) return;
    // The owner must be found before the loop lowers the roles, since that can make the highest
    // ones equal. If OwnerRole() is 3, the roles 4, 2, 4 become 3, 2, 2: the first of the highest
    // wins.
    const auto owner = std::ranges::max_element(*Clan().mutable_members(), {}, &protos::ClanMember::role_index);
    for (auto& member : *Clan().mutable_members()) {
        member.set_role_index(std::min(member.role_index(), OwnerRole() - 1));
    }
    owner->set_role_index(OwnerRole());
}

int StoredClan::OwnerRole() const {
    // At least 1, even if fewer than two roles are configured, so that the limit for other
    // members, OwnerRole() - 1, doesn't fall below 0.
    return std::max(int(request.content.configs.Clans().Roles().size()) - 1, 1);
}

protos::ClanMember* StoredClan::FindMember(const std::string& playerId) {
    for (auto& member : *Clan().mutable_members()) {
        if (member.player_id() == playerId) return &member;
    }
    return nullptr;
}

int64_t StoredClan::EligibleUntil() const {
    const ClanWarEligibility& rule = request.content.configs.ClanWars().RemoteConfig().eligibility;
    std::vector<int64_t> seen;
    for (auto& member : record.clan().members()) {
        const Account* player = request.Find(member.player_id());
        // Simulated players never log in. They count as active.
        if (player) seen.push_back(player->record.last_seen() > 0 ? player->record.last_seen() : UnixNow());
    }
    const size_t needed = size_t(std::max(rule.minActiveMembers, 1));
    // Members without an account aren't counted. The result 0 is long past, so the clan isn't
    // eligible.
    if (seen.size() < needed) return 0;
    // Sorted from the latest login on, the last member who is needed sets the end. With logins on
    // days 10, 9, 7 and 3, three members needed and 5 days allowed, the clan is eligible until day
    // 12.
    std::ranges::sort(seen, std::greater<>());
    return seen[needed - 1] + rule.membersLastLoginDays * Day;
}

bool StoredClan::HasApplied(const std::string& playerId) const {
    return std::ranges::any_of(record.clan().members_applications(),
                               [&](auto& one) { return one.player_id() == playerId; });
}

void StoredClan::AddMember(Account& player, int role) {
    protos::ClanMember& member = *Clan().add_members();
    member.set_player_id(player.Id());
    member.set_role_index(role);
    member.set_joined_at_unix(UnixNow());
    Withdraw(player.Id());
    for (const std::string& id : ClansThatKnow(request, player.Id())) {
        StoredClan other(request, id);
        // The list may include this clan, because it is searched in its saved state. That second
        // copy lacks the changes made here, so it must be neither saved nor pushed. Other clans
        // are saved only if they really had an application; this one is left for the caller to
        // save.
        if (id == Clan().id() || !other.Withdraw(player.Id())) continue;
        other.Save();
        other.PushToMembers({});
    }
    player.player.set_clan_id(Clan().id());
}

bool StoredClan::Withdraw(const std::string& playerId) {
    // Must be asked before the removal, which doesn't tell whether it found anything.
    const bool hasApplied = HasApplied(playerId);
    EraseIf(*Clan().mutable_members_applications(), [&](auto& one) { return one.player_id() == playerId; });
    return hasApplied;
}

void StoredClan::RemoveMember(const std::string& playerId) {
    EraseIf(*Clan().mutable_members(), [&](auto& one) { return one.player_id() == playerId; });
    if (Account* player = request.Find(playerId)) player->player.clear_clan_id();
    // Comes after the removal, so that a leaving owner can't be chosen again. If nobody is left,
    // there is no heir and nothing more happens.
    AppointOwner();
}

bool StoredClan::CanLead(const protos::ClanMember& member) const {
    const std::string id(member.player_id());
    // A member whose account isn't found can't lead either.
    return request.Find(id) && !Neighbours::IsNeighbour(request, id) && !request.shutOut.IsBannedForGood(id);
}

const protos::ClanMember* StoredClan::Owner() const {
    const auto& members = record.clan().members();
    const auto owner = std::ranges::find(members, OwnerRole(), &protos::ClanMember::role_index);
    return owner == members.end() ? nullptr : &*owner;
}

bool StoredClan::IsLedByNeighbour() const {
    const protos::ClanMember* owner = Owner();
    return owner && Neighbours::IsNeighbour(request, owner->player_id());
}

bool StoredClan::AppointOwner() {
    auto& members = *Clan().mutable_members();
    const int before = members.size();
    // Clears the clan id of disabled accounts in the same pass, so that both sides agree. Members
    // whose account isn't found stay in the list.
    EraseIf(members, [&](auto& one) {
        Account* player = request.Find(one.player_id());
        if (!player || !player->record.disabled()) return false;
        player->player.clear_clan_id();
        return true;
    });
    const bool hasChanged = members.size() < before;
    if (IsNeighbourClan(Clan().id()) && IsLedByNeighbour()) {
        const int enough = request.content.configs.ClanWars().RemoteConfig().eligibility.minActiveMembers;
        const auto players = std::ranges::count_if(members, [&](auto& one) { return CanLead(one); });
        // If 10 active members are required, a neighbour stays the owner while 9 members can lead,
        // and is replaced once there are 10. A configured 0 counts as 1, so there is always
        // somebody to take over.
        if (players < std::max(enough, 1)) return hasChanged;
    }
    // Compares from left to right: being able to lead outweighs any role, then the higher role
    // wins, and a login within the last 7 days only decides between equal roles. The second value
    // matters only if nobody can lead; then real players come before neighbours.
    const auto heir = std::ranges::max_element(members, {}, [&](auto& one) {
        const Account* player = request.Find(one.player_id());
        const bool isActive = player && player->record.last_seen() + 7 * Day > UnixNow();
        return std::tuple(CanLead(one), !Neighbours::IsNeighbour(request, one.player_id()), one.role_index(), isActive);
    });
    if (heir == members.end() || heir->role_index() == OwnerRole()) return hasChanged;
    // For a moment the heir is above the old owner, so that AdaptRoles picks them. If OwnerRole()
    // is 3, the heir goes from 4 to 3 and the old owner from 3 to 2.
    heir->set_role_index(OwnerRole() + 1);
    AdaptRoles();
    return true;
}

bool StoredClan::HasOnlyNeighbours() const {
    // Also true for an empty list, so IsAbandoned counts a players' clan without members as
    // abandoned.
    return std::ranges::all_of(record.clan().members(),
                               [&](auto& one) { return Neighbours::IsNeighbour(request, one.player_id()); });
}

bool StoredClan::IsAbandoned() const {
    return !IsNeighbourClan(record.clan().id()) && HasOnlyNeighbours();
}

void StoredClan::Save() {
    if (Clan().members().empty()) {
        request.database.Run("DELETE FROM clan WHERE id = ?", Clan().id());
        // Without this, the deleted clan would keep its place on the honor board.
        request.database.Run("DELETE FROM score WHERE board = ? AND id = ?", Boards::Honor, Clan().id());
        return;
    }
    request.database.Run("INSERT INTO clan(id, record) VALUES(?, ?) ON CONFLICT DO UPDATE SET record = excluded.record",
                         Clan().id(), Protocol::Encode(record));
    request.SetScore(Boards::Honor, Clan().id(), Clan().score());
}

protos::Clan StoredClan::DescribeFor(const std::string& playerId) const {
    // A copy, so that what is filled in for one viewer doesn't get into the stored record.
    protos::Clan clan = record.clan();
    clan.set_membership_count(clan.members_size());
    clan.set_eligible_until(EligibleUntil());
    for (auto& member : *clan.mutable_members()) {
        if (member.player_id() == playerId) {
            clan.set_has_clan(true);
            clan.set_is_owner_player(member.role_index() == OwnerRole());
        }
        if (const Account* player = request.Find(member.player_id())) {
            member.set_name(player->player.player_name());
            member.set_flag_id(player->player.player_flag_id());
            member.set_xp(player->XP());
        }
    }
    for (auto& application : *clan.mutable_members_applications()) {
        if (const Account* player = request.Find(application.player_id())) {
            application.set_name(player->player.player_name());
            application.set_flag_id(player->player.player_flag_id());
            application.set_xp(player->XP());
        }
    }
    // Must follow the loop above, which fills in the current experience. Higher roles come first,
    // then more experience: role 2 with 900 is listed before role 2 with 400, but after role 3
    // with 100.
    std::ranges::stable_sort(*clan.mutable_members(), std::greater<>(),
                             [](auto& member) { return std::pair(member.role_index(), member.xp()); });
    return clan;
}

void StoredClan::WriteTo(Account& player, const std::string& textKey) const {
    const std::string name(record.clan().name());
    SendToInbox(player, name, textKey, {});
    // Relies on SendToInbox having added the new letter at the end of the list.
    auto& letter = *player.record.mutable_inbox()->mutable_inboxes()->rbegin();
    Protocol::Set(*letter.mutable_metadata(), "reason", name);
}

void StoredClan::PushToMembers(const std::string& except) const {
    for (auto& member : record.clan().members()) {
        if (member.player_id() == except) continue;
        // Each member needs their own message, because the marks for the own clan and its owner
        // depend on who receives it.
        protos::GetClanResponse push;
        *push.mutable_clan() = DescribeFor(member.player_id());
        request.Push(member.player_id(), "client.clanHandler.clanStatusUpdate", push);
    }
}

std::vector<std::string> ClansThatKnow(Request& request, const std::string& playerId) {
    std::vector<std::string> ids;
    // Searches the encoded records for the id as text, wherever it occurs. Changes that haven't
    // been saved yet aren't found, and callers must check what the player has to do with each
    // clan.
    auto rows = request.database.Run("SELECT id FROM clan WHERE instr(record, ?)", playerId);
    while (rows.Next()) ids.push_back(rows.Text(0));
    return ids;
}

protos::Clan ClanOf(Request& request, const Account& player) {
    if (player.player.clan_id().empty()) return {};
    const StoredClan clan(request, player.player.clan_id());
    // The account may still name a clan that is gone or can't be read. The player then counts as
    // having none.
    return clan ? clan.DescribeFor(player.Id()) : protos::Clan();
}

}  // namespace Stratolance::Local
