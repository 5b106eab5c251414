#include "standins/metagame/Lobby.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/world/World.h"

namespace Stratolance::Local {
namespace {

protos::PartyMember* FindPartyMember(protos::Party& party, const std::string& playerId) {
    for (auto& member : *party.mutable_members()) {
        if (member.player_id() == playerId) return &member;
    }
    return nullptr;
}

/// Returns a random code without letters and digits that look alike, so that players can read it out to each other.
std::string NewInviteCode() {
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

std::string Lobby::HostFor(const std::string& playerId) const {
    const auto known = hosts.find(playerId);
    return known == hosts.end() ? std::string() : known->second;
}

Lobby::Party* Lobby::PartyOf(const std::string& playerId) {
    for (Party& party : parties) {
        if (FindPartyMember(party.state, playerId)) return &party;
    }
    return nullptr;
}

Lobby::Party* Lobby::FindParty(const std::string& partyId) {
    for (Party& party : parties) {
        if (party.id == Engine::ToUpper(partyId)) return &party;
    }
    return nullptr;
}

Lobby::Party& Lobby::AddParty(protos::Party state) {
    return parties.emplace_back(Party{NewInviteCode(), std::move(state)});
}

void Lobby::ChangeCode(Party& party) {
    party.id = NewInviteCode();
}

void Lobby::LeaveParty(const std::string& playerId) {
    Party* party = PartyOf(playerId);
    if (!party) return;
    auto& members = *party->state.mutable_members();
    members.erase(
        std::remove_if(members.begin(), members.end(), [&](auto& one) { return one.player_id() == playerId; }),
        members.end());
    if (members.empty()) {
        parties.erase(parties.begin() + (party - parties.data()));
    } else if (party->state.leader_id() == playerId) {
        party->state.set_leader_id(members[0].player_id());
    }
}

bool Lobby::IsInBattle(const std::string& playerId) const {
    return std::ranges::any_of(matches, [&](auto& entry) { return entry.second.pilots.contains(playerId); });
}

const Lobby::Match* Lobby::MatchThatWaitsFor(const std::string& playerId) const {
    for (auto& [matchId, players] : expected) {
        const auto match = matches.find(matchId);
        if (players.contains(playerId) && match != matches.end() && !match->second.begun) return &match->second;
    }
    return nullptr;
}

void Lobby::StopSearch(const std::string& playerId) {
    std::erase_if(searches, [&](const Search& search) {
        return std::ranges::find(search.pilots, playerId, &Seeker::playerId) != search.pilots.end();
    });
}

void Lobby::GiveUpMatches(const std::string& playerId) {
    if (leaveRooms) leaveRooms(playerId);
    for (auto& [matchId, match] : matches) match.pilots.erase(playerId);
    std::vector<std::string> abandoned;
    for (auto& [matchId, players] : expected) {
        if (players.erase(playerId) != 0 && players.empty()) abandoned.push_back(matchId);
    }
    for (const std::string& matchId : abandoned) {
        expected.erase(matchId);
        if (closeRoom) closeRoom(matchId);
    }
}

void Lobby::ForgetMatch(const std::string& matchId) {
    matches.erase(matchId);
    expected.erase(matchId);
}

}  // namespace Stratolance::Local
