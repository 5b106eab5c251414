/*
 * Keeps friendships, invitations and blocks as lists of directed bonds and changes them on behalf
 * of the calling player. Answer checks the path, the player and, except for tokens and the
 * listing, the other player, before it hands over to a handler. Accepting an invitation and
 * claiming a token both end in Befriend, which refuses blocked pairs, clears invitations between
 * the two and records a first friendship. Handlers save the state after a change and before they
 * return the answer.
 */
#include "standins/platform/more/LocalFriends.h"

#include <algorithm>

#include "engine/base/Crypto.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;
using Engine::Json;

// Counts entries of all kinds together, not per kind.
constexpr size_t PageSize = 100;

/// Matches a bond from one player to the other, in this direction only.
auto Is(const std::string& from, const std::string& to) {
    // The names are captured by reference, so the strings must outlive the returned predicate.
    return [&from, &to](const auto& bond) { return bond.from == from && bond.to == to; };
}
/// Matches a bond between two players in either direction.
auto Joins(const std::string& one, const std::string& other) {
    return [&one, &other](const auto& bond) { return Is(one, other)(bond) || Is(other, one)(bond); };
}

}  // namespace

std::optional<HttpAnswer> LocalFriends::Answer(const ServiceCall& call) {
    if (!call.Is("api/v1/invites/**") && !call.Is("api/v1/friends/**") && !call.Is("api/v1/blocks/**") &&
        !call.Is("api/v1/relationships")) {
        return std::nullopt;
    }
    const std::string& player = call.player;
    if (player.empty()) return Refuse(401, "wrong player or token");
    if (call.Is("api/v1/relationships")) return Relationships(call);
    // The token routes and the listing name no other player, so they have to come before the check
    // of destinationAccountId.
    if (call.Is("POST api/v1/invites/token")) return MakeToken(player);
    if (call.Is("POST api/v1/invites/token/claim")) return ClaimToken(player, TextOf(call.body, "token"));

    const std::string other = TextOf(call.body, "destinationAccountId");
    if (other.empty() || other == player) return Refuse(400, "no other player");
    if (call.Is("POST api/v1/invites/*")) return Invitations(call.path[3], player, other);
    if (call.Is("POST api/v1/blocks/create")) return Block(player, other);
    if (call.Is("POST api/v1/blocks/destroy")) return Remove(state->blocks, player, other);
    if (call.Is("POST api/v1/friends/destroy")) {
        // A friendship is stored in one direction only, but either friend may end it. This finds
        // out which direction to remove; if there is neither, Remove answers with 404.
        const bool isFirst = std::ranges::any_of(state->friends, Is(player, other));
        return isFirst ? Remove(state->friends, player, other) : Remove(state->friends, other, player);
    }
    return Refuse(404, "no such route");
}

HttpAnswer LocalFriends::Invitations(const std::string& deed, const std::string& player, const std::string& other) {
    // Invitations go from the sender to the invited player. The sender cancels their own, while
    // the invited player rejects one that comes from the other.
    if (deed == "cancel") return Remove(state->invites, player, other);
    if (deed == "reject") return Remove(state->invites, other, player);
    if (deed == "accept") {
        // Befriend stores the bond from the inviter to the player who accepts, so the same
        // direction serves to recognise an invitation and an acceptance that has already
        // succeeded.
        const bool isInvited = std::ranges::any_of(state->invites, Is(other, player));
        // The game sends the request again if the answer was lost.
        if (!isInvited && std::ranges::any_of(state->friends, Is(other, player))) return Befriended(player, other);
        return isInvited ? Befriend(player, other) : Refuse(404, "no such invitation");
    }
    if (deed != "create") return Refuse(404, "no such route");
    if (std::ranges::any_of(state->invites, Is(player, other))) return Reply(Json::object());  // a repeated request
    // An invitation in the opposite direction is no obstacle. Both then exist side by side until
    // one is accepted, and Befriend removes both.
    if (AreApart(player, other) || std::ranges::any_of(state->friends, Joins(player, other))) {
        return Refuse(412, "can't be invited");
    }
    state->invites.push_back({player, other, Engine::DateTime::SystemNow()});
    state.Save();
    return Reply(Json::object());
}

HttpAnswer LocalFriends::MakeToken(const std::string& player) {
    const std::string token = Engine::Hex(Engine::RandomBytes(16));
    state->tokens[token] = player;
    state.Save();
    return Reply({{"token", token}});
}

HttpAnswer LocalFriends::ClaimToken(const std::string& player, const std::string& token) {
    const std::string* found = state->tokens.Find(token);
    if (!found) return Refuse(404, "no such invitation");
    const std::string other = *found;
    if (other == player) return Refuse(400, "one's own invitation");
    HttpAnswer answer = Befriend(player, other);
    // The token is used up only if the friendship came about. After a refusal, for instance
    // because of a block, it stays valid. Befriend has saved already, so the removal needs a save
    // of its own.
    if (answer.status == 200) {
        state->tokens.erase(token);
        state.Save();
    }
    return answer;
}

HttpAnswer LocalFriends::Befriend(const std::string& player, const std::string& other) {
    if (AreApart(player, other) || std::ranges::any_of(state->friends, Joins(player, other))) {
        return Refuse(412, "can't become friends");
    }
    // Comes from the inviter or the maker of the token. The same bond, with the same time, goes
    // into both lists on a first friendship, and Befriended relies on that.
    const Bond bond{other, player, Engine::DateTime::SystemNow()};
    // Has to be determined before the bond is added to the past, or no friendship would ever count
    // as the first.
    const bool isFirstTime = std::ranges::none_of(state->past, Joins(player, other));
    std::erase_if(state->invites, Joins(player, other));
    state->friends.push_back(bond);
    if (isFirstTime) state->past.push_back(bond);
    state.Save();
    return Befriended(player, other);
}

HttpAnswer LocalFriends::Befriended(const std::string& player, const std::string& other) const {
    // Dereferences the result unchecked, so the pair must be in both lists. Befriend ensures this,
    // and entries in the past are never removed.
    const auto since = [&](const Bonds& bonds) { return std::ranges::find_if(bonds, Joins(player, other))->since; };
    // Equal times mean a first friendship. If two players became friends at 10:00, parted and met
    // again at 12:00, the times are 12:00 and 10:00, so the answer is false. A repeated request
    // during the first friendship still gets true.
    return Reply({{"firstTime", since(state->friends) == since(state->past)}});
}

HttpAnswer LocalFriends::Block(const std::string& player, const std::string& other) {
    // Looks in one direction only, so two players can block each other. Each block then has to be
    // lifted separately.
    if (std::ranges::any_of(state->blocks, Is(player, other))) return Refuse(412, "is blocked already");
    // Blocking ends the friendship and any invitations both ways, and lifting the block doesn't
    // bring them back.
    std::erase_if(state->friends, Joins(player, other));
    std::erase_if(state->invites, Joins(player, other));
    state->blocks.push_back({player, other, Engine::DateTime::SystemNow()});
    state.Save();
    return Reply(Json::object());
}

bool LocalFriends::AreApart(const std::string& player, const std::string& other) const {
    return std::ranges::any_of(state->blocks, Joins(player, other));
}

HttpAnswer LocalFriends::Remove(Bonds& bonds, const std::string& from, const std::string& to) {
    // The list has to be one of those in the state, since that is what gets saved.
    if (std::erase_if(bonds, Is(from, to)) == 0) return Refuse(404, "no such friend, invitation or block");
    state.Save();
    return Reply(Json::object());
}

HttpAnswer LocalFriends::Relationships(const ServiceCall& call) const {
    const std::string& player = call.player;
    // All kinds go into one list in a fixed order, so that a single number can serve as the cursor
    // across them.
    std::vector<std::pair<const char*, Json>> all;
    for (const Bond& one : state->friends) {
        if (one.from != player && one.to != player) continue;
        all.emplace_back("friends", Json{{"accountId", one.from == player ? one.to : one.from},
                                         {"since", Engine::ToJson(one.since)}});
    }
    for (const Bond& one : state->invites) {
        if (one.to == player) all.emplace_back("incomingInvites", Json{{"accountId", one.from}});
        if (one.from == player) all.emplace_back("outgoingInvites", Json{{"accountId", one.to}});
    }
    for (const Bond& one : state->blocks) {
        // Shows only blocks that the player made. Blocks by others aren't reported.
        if (one.from != player) continue;
        all.emplace_back("blocks", Json{{"accountId", one.to}, {"since", Engine::ToJson(one.since)}});
    }
    // The cursor is an index into the joined list. With 250 entries, the pages start at 0, 100 and
    // 200, and the last has an empty nextCursor. A cursor past the end gives an empty page.
    const auto begin = size_t(std::clamp<int64_t>(QueryNumber(call.http, "cursor", 0), 0, int64_t(all.size())));
    const size_t end = std::min(begin + PageSize, all.size());
    Json page{{"friends", Json::array()},
              {"incomingInvites", Json::array()},
              {"outgoingInvites", Json::array()},
              {"blocks", Json::array()},
              {"nextCursor", end < all.size() ? std::to_string(end) : ""}};
    for (size_t i = begin; i < end; ++i) page[all[i].first].push_back(all[i].second);
    return Reply(page);
}

}  // namespace Stratolance
