/*
 * Answers who is in which party, search or match, and keeps those records consistent when players
 * leave. Parties live in a vector, so the pointers and references handed out here hold only until
 * a party is added or removed. GiveUpMatches merely queues what match servers have to hear, and
 * TellRooms passes it on through the callbacks. GoBackTo undoes changes by replacing the whole
 * lobby, queues included, with an earlier copy.
 */
#include "standins/metagame/Lobby.h"

#include <algorithm>
#include <utility>

#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "standins/metagame/Account.h"

namespace Stratolance::Local {
namespace {

/// Returns a random code without letters and digits that look alike, so that players can read it out to each other.
std::string NewInviteCode() {
    // These are 32 characters, so six of them give 32^6, about a billion codes. All letters are
    // capitals, which is why FindParty can convert its input to upper case.
    constexpr std::string_view Letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    std::string code;
    for (int i = 0; i < 6; ++i)
        code += Letters[size_t(Engine::World::Current().Randoms().Range(0, int(Letters.size())))];
    return code;
}

}  // namespace

std::string Lobby::AddressOf(const std::string& playerId) const {
    const auto known = present.find(playerId);
    return known == present.end() ? std::string() : known->second;
}

bool Lobby::Party::HasSentAway(const std::string& playerId, int64_t createdAt, const std::string& address) const {
    return std::ranges::any_of(sentAway, [&](auto& one) {
        const auto& [removedId, removed] = one;
        // An entry that has run out stays in the map but no longer counts.
        if (removed.until <= SteadyUnixNow()) return false;
        // With `since` at 1000, an account created at 1200 from the same address is kept out too,
        // while one created at 900 may join. An unknown address matches nobody.
        return removedId == playerId || (!address.empty() && removed.address == address && removed.since <= createdAt);
    });
}

std::string Lobby::HostFor(const std::string& playerId) const {
    const auto known = hosts.find(playerId);
    return known == hosts.end() ? std::string() : known->second;
}

const Lobby::Party* Lobby::PartyOf(const std::string& playerId) const {
    const auto party = std::ranges::find_if(parties, [&](const Party& one) {
        return std::ranges::find(one.state.members(), playerId, &protos::PartyMember::player_id) !=
               one.state.members().end();
    });
    return party == parties.end() ? nullptr : &*party;
}
Lobby::Party* Lobby::PartyOf(const std::string& playerId) {
    return const_cast<Party*>(std::as_const(*this).PartyOf(playerId));
}

const Lobby::Party* Lobby::FindParty(const std::string& partyId) const {
    const auto party = std::ranges::find(parties, Engine::ToUpper(partyId), &Party::id);
    return party == parties.end() ? nullptr : &*party;
}
Lobby::Party* Lobby::FindParty(const std::string& partyId) {
    return const_cast<Party*>(std::as_const(*this).FindParty(partyId));
}

Lobby::Party& Lobby::AddParty(protos::Party state) {
    return parties.emplace_back(Party{NewInviteCode(), std::move(state)});
}

void Lobby::LeaveParty(const std::string& playerId) {
    Party* party = PartyOf(playerId);
    if (!party) return;
    auto& members = *party->state.mutable_members();
    members.erase(
        std::remove_if(members.begin(), members.end(), [&](auto& one) { return one.player_id() == playerId; }),
        members.end());
    if (members.empty()) {
        // The distance from the start of the vector is the party's index. `party` is invalid after
        // this.
        parties.erase(parties.begin() + (party - parties.data()));
    } else if (party->state.leader_id() == playerId) {
        // Removal keeps the order of the others, so the first in the list takes over.
        party->state.set_leader_id(members[0].player_id());
    }
}

const Lobby::Match* Lobby::MatchThatWaitsFor(const std::string& playerId) const {
    for (auto& [matchId, players] : expected) {
        const auto match = matches.find(matchId);
        // Being expected isn't enough: the match must still exist and not have begun.
        if (players.contains(playerId) && match != matches.end() && !match->second.begun) return &match->second;
    }
    return nullptr;
}

bool Lobby::IsInMatch(const std::string& playerId) const {
    return std::ranges::any_of(matches, [&](auto& entry) { return entry.second.pilots.contains(playerId); });
}

bool Lobby::IsPlaying(const std::string& playerId) const {
    const auto localMatch = localMatches.find(playerId);
    return IsInMatch(playerId) || (localMatch != localMatches.end() && localMatch->second.overBy > SteadyUnixNow());
}

void Lobby::SetPilots(const std::string& matchId, std::set<std::string> pilots) {
    // Throws std::out_of_range if the match is unknown.
    std::set<std::string>& before = matches.at(matchId).pilots;
    for (auto& [playerId, since] : missing) {
        // Restarts the wait for disconnected players whom the new list drops. Someone missing
        // since 100 whose match ends at 400 counts as missing since 400.
        if (before.contains(playerId) && !pilots.contains(playerId)) since = SteadyUnixNow();
    }
    before = std::move(pilots);
}

void Lobby::StopSearch(const std::string& playerId) {
    // Removes the whole search if one of its pilots matches, so party members stop searching as
    // well.
    std::erase_if(searches, [&](const Search& search) {
        return std::ranges::find(search.pilots, playerId, &Seeker::playerId) != search.pilots.end();
    });
}

void Lobby::GiveUpMatches(const std::string& playerId) {
    for (auto& [matchId, match] : matches) {
        if (match.invitations.contains(playerId)) leavers.emplace_back(matchId, playerId);
    }
    for (auto& [matchId, players] : expected) {
        // The match counts as abandoned only if this call removed its last expected player.
        if (players.erase(playerId) != 0 && players.empty()) abandoned.push_back(matchId);
    }
    std::erase_if(expected, [](auto& entry) { return entry.second.empty(); });
}

void Lobby::ForgetMatch(const std::string& matchId) {
    // Has to come before the match is erased, because SetPilots looks it up and restarts the wait
    // of its missing pilots. `matchId` must not refer to the key inside `matches`, since it is
    // read again after that entry is gone.
    SetPilots(matchId, {});
    matches.erase(matchId);
    expected.erase(matchId);
}

void Lobby::TellRooms() {
    // The list is emptied before the first call, so whatever a callback adds to it waits for the
    // next TellRooms. Without a callback, the entries are dropped.
    for (auto& [matchId, playerId] : std::exchange(leavers, {})) {
        if (leaveRoom) leaveRoom(matchId, playerId);
    }
    for (const std::string& matchId : std::exchange(abandoned, {})) {
        if (closeRoom) closeRoom(matchId);
    }
}

void Lobby::GoBackTo(Lobby before) {
    // Must run before the assignment, which discards the newer matches and with them the ids of
    // the rooms to close.
    for (auto& [matchId, match] : matches) {
        if (closeRoom && !before.matches.contains(matchId)) closeRoom(matchId);
    }
    *this = std::move(before);
}

}  // namespace Stratolance::Local
