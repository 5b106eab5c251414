/*
 * Keeps clans and their members for several games and answers the requests that read or change
 * them. Answer sorts requests by path; Clans finds the clan and hands it to the method for the
 * deed, which checks the player's rank before it changes anything. Changes end in Done, which
 * saves the shared state, while refusals return through No. A clan's owner is stored only in the
 * clan's owner field and has no Membership, and a Membership of level 0 is an application that is
 * waiting or was denied. Counting, ranking and handing over a clan all rely on this.
 */
#include "standins/platform/more/LocalClans.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;
using Engine::Json;

// The level is the index. Level 0 has an empty name because it belongs to applicants, not members.
constexpr const char* LevelNames[] = {"", "Member", "Officer", "Owner"};
// Higher numbers mean more rights, and Manage compares them directly.
constexpr int Member = 1, Officer = 2, Owner = 3;
// The owner is included in this number.
constexpr int MaxMembers = 50;

HttpAnswer No(int status, const std::string& reason) {
    return {.status = status, .body = Engine::JsonText({{"success", false}, {"reason", reason}})};
}

// Tells the game the rules that Manage applies, so both must be changed together. The offset for
// promotion is 3 - 1 = 2: an officer is only one level above a member, so only the owner can
// promote. With an offset of 1 for removal, an officer can remove members but not other officers.
Json Rules(const std::string& game) {
    return {{"success", true},
            {"publicID", game},
            {"name", game},
            {"maxClansPerPlayer", 1},
            {"maxMembers", MaxMembers},
            {"membershipLevels", {{LevelNames[Member], Member}, {LevelNames[Officer], Officer}}},
            {"minLevelToAcceptApplication", Officer},
            {"minLevelToRemoveMember", Officer},
            {"minLevelOffsetToRemoveMember", 1},
            {"minLevelOffsetToPromoteMember", Owner - Member},
            {"minLevelOffsetToDemoteMember", 1},
            {"metadata", Json::object()}};
}

// A missing member, or one that isn't a boolean, counts as false.
bool IsTrue(const Json& object, const char* member) {
    const auto found = object.find(member);
    return found != object.end() && found->is_boolean() && found->get<bool>();
}

}  // namespace

int LocalClans::Clan::MemberCount() const {
    // The 1 is the owner. With two approved members and one applicant the result is 3.
    return 1 + int(std::ranges::count_if(memberships, [](const Membership& one) { return one.level > 0; }));
}
// Returns 0 for strangers as well as for waiting or denied applicants, so a level above 0 means
// that the player belongs to the clan.
int LocalClans::Clan::LevelOf(const std::string& player) const {
    if (player == owner) return Owner;
    const auto found = std::ranges::find(memberships, player, &Membership::player);
    return found == memberships.end() ? 0 : found->level;
}
// Returns null for the owner too. The pointer is valid only until the list of memberships changes.
LocalClans::Membership* LocalClans::Clan::Find(const std::string& player) {
    const auto found = std::ranges::find(memberships, player, &Membership::player);
    return found == memberships.end() ? nullptr : &*found;
}

std::optional<HttpAnswer> LocalClans::Answer(const ServiceCall& call) {
    // Comes before the check of the player, so recommendations are given without a login.
    if (call.Is("clans/games/*/recommend")) return Recommend(call);
    // Claims share the beginning of these paths but aren't answered here.
    if (!call.Is("games/*/**") || call.Is("games/*/players/*/claims/**")) return std::nullopt;
    if (call.player.empty()) return No(401, "wrong player or token");
    if (call.Is("games/*")) return Reply(Rules(call.path[1]));
    if (call.Is("games/*/players/*")) return Players(call);
    return call.Is("games/*/clans/**") ? Clans(call) : No(404, "no such route");
}

// Saves first, then answers with the given members and "success".
HttpAnswer LocalClans::Done(Json more) const {
    state.Save();
    more["success"] = true;
    return Reply(more);
}

Json LocalClans::PlayerJson(const std::string& id) const {
    // Players who haven't sent a name are shown by their id.
    const std::string* name = state->players.Find(id);
    return {{"publicID", id}, {"name", name ? *name : id}};
}

Json LocalClans::Summary(const Clan& clan) const {
    return {{"publicID", clan.id},
            {"name", clan.name},
            {"metadata", clan.metadata},
            {"membershipCount", clan.MemberCount()},
            {"allowApplication", clan.allowApplication},
            {"autoJoin", clan.autoJoin}};
}

Json LocalClans::Whole(const Clan& clan) const {
    Json whole = Summary(clan);
    Json roster = Json::array(), waiting = Json::array();
    for (const Membership& one : clan.memberships) {
        // Denied applications are left out here; only the player concerned sees them, through
        // Players. The owner is in neither list and gets a member of their own below.
        if (one.isDenied) continue;
        Json player = PlayerJson(one.player);
        // Missing for waiting applicants and for those who joined without approval.
        if (!one.approver.empty()) player["approver"] = PlayerJson(one.approver);
        (one.IsWaiting() ? waiting : roster)
            .push_back({{"level", LevelNames[one.level]}, {"message", one.message}, {"player", player}});
    }
    whole["success"] = true;
    whole["region"] = clan.region;
    whole["description"] = clan.description;
    whole["owner"] = PlayerJson(clan.owner);
    whole["roster"] = roster;
    whole["memberships"] = {{"pendingApplications", waiting}};
    return whole;
}

bool LocalClans::IsMember(const std::string& player, const std::string& clanId) const {
    const Clan* clan = state->clans.Find(clanId);
    return clan && clan->LevelOf(player) > 0;
}

// Owning a clan counts, waiting applications don't. A player can therefore apply to several clans
// at once, and Manage has to ask again when one of them approves.
bool LocalClans::IsInAClan(const std::string& player, const std::string& game) const {
    return std::ranges::any_of(
        state->clans, [&](const auto& entry) { return entry.second.game == game && entry.second.LevelOf(player) > 0; });
}

HttpAnswer LocalClans::Players(const ServiceCall& call) {
    const std::string &game = call.path[1], &id = call.path[3];
    if (call.http.method == "PUT") {
        if (id != call.player) return No(401, "another player");
        // This also makes the player known: until a name was sent, reading the player gives 404.
        state->players[id] = TextOf(call.body, "name");
        return Done();
    }
    if (!state->players.contains(id)) return No(404, "Player was not found with id: " + id);
    Json player = PlayerJson(id);
    Json owned = Json::array(), approved = Json::array(), denied = Json::array(), pending = Json::array();
    Json memberships = Json::array();
    for (auto& [clanId, clan] : state->clans) {
        if (clan.game != game) continue;
        const Json info{{"name", clan.name}, {"publicID", clanId}};
        const bool owns = clan.owner == id;
        // Stands in for the Membership that owners don't have, so that the code below treats all
        // cases alike.
        const Membership ownership{.player = id, .message = "", .approver = "", .level = Owner};
        const Membership* membership = owns ? &ownership : clan.Find(id);
        if (!membership) continue;
        (owns ? owned : membership->level > 0 ? approved : membership->isDenied ? denied : pending).push_back(info);
        memberships.push_back({{"approved", membership->level > 0},
                               {"denied", membership->isDenied},
                               {"clan", Summary(clan)},
                               {"level", LevelNames[membership->level]},
                               {"message", membership->message}});
    }
    player["success"] = true;
    player["clans"] = {{"owned", owned}, {"approved", approved}, {"denied", denied}, {"pendingApplications", pending}};
    player["memberships"] = memberships;
    return Reply(player);
}

HttpAnswer LocalClans::Clans(const ServiceCall& call) {
    const std::vector<std::string>& path = call.path;
    const std::string& method = call.http.method;
    if (call.Is("POST games/*/clans")) return Create(call);
    // A path such as "games/g/clans" has only three parts, and the code below reads the fourth.
    if (path.size() < 4) return No(404, "no such route");
    // Must come before the lookup, which would take "search" for a clan's id.
    if (call.Is("games/*/clans/search")) {
        const std::string_view term = call.http.Query("term");
        if (term.empty()) return No(400, "A search term was not provided to find a clan");
        Json found = Json::array();
        for (const auto& [id, clan] : state->clans) {
            if (clan.game == path[1] && Engine::FindIgnoringCase(clan.name, term) != std::string::npos) {
                found.push_back(Summary(clan));
            }
        }
        return Reply({{"success", true}, {"clans", found}});
    }
    Clan* clan = state->clans.Find(path[3]);
    // A clan of another game is treated as unknown, even if its id is right.
    if (!clan || clan->game != path[1]) return No(404, "Clan was not found with id: " + path[3]);
    if (call.Is("games/*/clans/*")) return method == "PUT" ? Change(*clan, call) : Reply(Whole(*clan));
    if (method != "POST") return No(404, "no such route");
    if (call.Is("games/*/clans/*/leave")) return Leave(*clan, call.player);
    if (call.Is("games/*/clans/*/transfer-ownership")) return TransferOwnership(*clan, call);
    if (call.Is("games/*/clans/*/memberships/application")) return Apply(*clan, call);
    // The last part of the path names the deed, such as "approve". Manage refuses names it doesn't
    // know.
    return Manage(*clan, path.back(), call);
}

HttpAnswer LocalClans::Create(const ServiceCall& call) {
    const std::string id = TextOf(call.body, "publicID");
    // This has to precede the checks below, which would refuse a repeated request because the id
    // is taken and the player already owns a clan.
    if (const Clan* known = state->clans.Find(id)) {
        // The game sends the request again if the answer was lost.
        const bool isRepeated =
            known->owner == call.player && known->game == call.path[1] && known->name == TextOf(call.body, "name");
        if (isRepeated) return Done({{"publicID", id}});
    }
    // Ids are shared by all games, so one that is used in another game is refused too.
    if (id.empty() || state->clans.contains(id)) return No(400, "A clan needs an id of its own");
    if (IsInAClan(call.player, call.path[1])) return No(403, "Player " + call.player + " reached max clans");
    Clan clan;
    clan.id = id;
    clan.game = call.path[1];
    clan.owner = call.player;
    // Change works on a clan that isn't stored yet, so a refusal leaves nothing behind. It saves
    // before the clan is in the state, which is why Done is needed again at the end.
    const HttpAnswer answer = Change(clan, call);
    if (answer.status != 200) return answer;
    state->clans[id] = std::move(clan);
    return Done({{"publicID", id}});
}

HttpAnswer LocalClans::Change(Clan& clan, const ServiceCall& call) {
    if (clan.owner != call.player) return No(403, "Player " + call.player + " doesn't own clan " + clan.id);
    const std::string name = TextOf(call.body, "name");
    if (name.empty()) return No(400, "A clan needs a name");
    // Everything is replaced, not merged: a text missing from the request becomes empty and a
    // missing switch becomes false. The checks come first, so a refused request changes nothing.
    clan.name = name;
    clan.region = TextOf(call.body, "region");
    clan.description = TextOf(call.body, "description");
    clan.metadata = call.body.value("metadata", Json::object());
    clan.allowApplication = IsTrue(call.body, "allowApplication");
    clan.autoJoin = IsTrue(call.body, "autoJoin");
    return Done();
}

HttpAnswer LocalClans::Apply(Clan& clan, const ServiceCall& call) {
    const std::string& player = call.player;
    if (TextOf(call.body, "playerPublicID") != player) return No(401, "another player");
    if (IsInAClan(player, clan.game)) return No(403, "Player " + player + " reached max clans");
    if (!clan.allowApplication) return No(403, "Clan " + clan.id + " takes no applications");
    // A full clan takes no applications either, even if they would only wait.
    if (clan.MemberCount() >= MaxMembers) return No(403, "Clan " + clan.id + " reached max members");
    // Leaves at most one entry per player. A denied player can apply again this way, and a second
    // application replaces the first with its message.
    std::erase_if(clan.memberships, [&player](const Membership& one) { return one.player == player; });
    // New members start at the lowest level, whatever level they request.
    clan.memberships.push_back({player, TextOf(call.body, "message"), "", clan.autoJoin ? Member : 0, false});
    return Done({{"approved", clan.autoJoin}});
}

HttpAnswer LocalClans::Manage(Clan& clan, const std::string& deed, const ServiceCall& call) {
    const std::string& player = call.player;
    const std::string other = TextOf(call.body, "playerPublicID");
    if (TextOf(call.body, "requestorPublicID") != player) return No(401, "another player");
    const auto cannot = [&] { return No(403, "Cannot " + deed + " membership for player " + other); };
    const int rank = clan.LevelOf(player);
    // The owner has no entry, so nobody can remove, promote or demote them: the request ends with
    // 404.
    Membership* membership = clan.Find(other);
    if (!membership) return No(404, "Membership was not found");
    if (deed == "approve" || deed == "deny") {
        if (rank < Officer) return cannot();
        if (!membership->IsWaiting()) {
            return No(409, "Cannot " + deed + " membership that was already approved or denied");
        }
        if (deed == "approve") {
            // Both limits were checked when the player applied, but they may have joined another
            // clan since, or this one may have filled up.
            if (IsInAClan(other, clan.game)) return No(403, "Player " + other + " reached max clans");
            if (clan.MemberCount() >= MaxMembers) return No(403, "Clan " + clan.id + " reached max members");
            membership->level = Member;
            membership->approver = player;
        }
        // A denied application stays in the list at level 0, so the player can see the refusal. It
        // can't be approved later; the player has to apply again.
        membership->isDenied = deed == "deny";
        return Done();
    }
    if (deed == "delete") {
        // Players may always delete their own entry, which is how members leave and applicants
        // withdraw. For others, the first condition keeps a member of level 1 from deleting
        // applications of level 0, and the second keeps officers from removing each other.
        if (other != player && (rank < Officer || rank <= membership->level)) return cannot();
        // The distance from the start of the vector turns the pointer into the iterator that erase
        // needs.
        clan.memberships.erase(clan.memberships.begin() + (membership - clan.memberships.data()));
        return Done();
    }
    if (deed != "promote" && deed != "demote") return No(404, "no such route");
    if (rank != Owner) return No(403, "Player " + player + " doesn't own clan " + clan.id);
    if (membership->level == 0) return No(404, "Membership was not found");
    // There are only two levels below the owner, so promoting always leads to Officer and demoting
    // to Member.
    const int last = deed == "promote" ? Officer : Member;
    if (membership->level == last) {
        return No(409, "Cannot " + deed + " member that is already level " + LevelNames[last]);
    }
    membership->level = last;
    return Done();
}

// Only for owners; other members leave by deleting their membership in Manage. The old owner gets
// no entry, so changing the owner is enough to remove them.
HttpAnswer LocalClans::Leave(Clan& clan, const std::string& player) {
    if (clan.owner != player) return No(403, "Player " + player + " doesn't own clan " + clan.id);
    // The next owner is the member with the highest level, and among equals the one who joined first.
    const auto next = std::ranges::max_element(clan.memberships, {}, &Membership::level);
    // With nobody above level 0 there are at most applicants, who can't inherit the clan. It is
    // deleted together with their applications.
    const bool isDeleted = next == clan.memberships.end() || next->level == 0;
    if (isDeleted) {
        // The id is copied because erasing destroys the clan that holds it. The clan must not be
        // used afterwards.
        state->clans.erase(std::string(clan.id));
    } else {
        // The name has to be taken before the entry is erased. The entry goes because owners have
        // none.
        clan.owner = next->player;
        clan.memberships.erase(next);
    }
    return Done({{"isDeleted", isDeleted}});
}

HttpAnswer LocalClans::TransferOwnership(Clan& clan, const ServiceCall& call) {
    const std::string next = TextOf(call.body, "playerPublicID");
    if (clan.owner != call.player) return No(403, "Player " + call.player + " doesn't own clan " + clan.id);
    Membership* membership = clan.Find(next);
    // The owner has no entry, so handing the clan to oneself ends here as well. The entry found is
    // then reused for the old owner, who becomes an officer, and the number of members stays the
    // same.
    if (!membership || membership->level == 0) return No(404, "Membership was not found");
    *membership = {call.player, "", "", Officer, false};
    clan.owner = next;
    return Done();
}

HttpAnswer LocalClans::Recommend(const ServiceCall& call) const {
    const std::string region = TextOf(call.body, "region");
    const auto size = call.body.find("size");
    // A missing or negative size counts as 0 and gives an empty list.
    const size_t most = size != call.body.end() && size->is_number_unsigned() ? size->get<size_t>() : 0;
    Json clans = Json::array();
    for (const auto& [id, clan] : state->clans) {
        // Clans aren't ranked: the first suitable ones in stored order are taken until there are
        // enough.
        if (clans.size() >= most) break;
        if (clan.game != call.path[2] || !clan.allowApplication || clan.MemberCount() >= MaxMembers) continue;
        if (!region.empty() && clan.region != region) continue;
        Json one = Summary(clan);
        // Unlike in Whole, region and description are objects here, with a flag that tells whether
        // there is any text.
        one["region"] = {{"Valid", !clan.region.empty()}, {"String", clan.region}};
        one["description"] = {{"Valid", !clan.description.empty()}, {"String", clan.description}};
        clans.push_back(one);
    }
    return Reply({{"isNewStrategy", false}, {"strategy", "all"}, {"clans", clans}});
}

}  // namespace Stratolance
