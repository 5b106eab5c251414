/*
 * Keeps parties together until they fly: it creates, joins and leaves them, and starts the search
 * once all members are ready. The state lives in Lobby::Party, and after a change TellParty sends
 * the whole of it to the members, so their games don't have to combine partial updates. Readiness
 * belongs to one mode and one set of members, so a change of either clears it and stops the
 * search. Functions look parties up again after calls that change the lobby, and copy what they
 * need beforehand.
 */
#include "data/match/GamemodesData.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/create_party.pb.h"
#include "protocol/social/join_party.pb.h"
#include "protocol/social/kick_party_member.pb.h"
#include "protocol/social/set_game_mode.pb.h"
#include "protocol/social/set_ready_data.pb.h"
#include "protocol/social/update_party.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

// Counts from the time stored in Lobby::missing, after which a player who hasn't returned leaves
// the party.
constexpr int64_t SecondsToComeBack = 60;
constexpr const char* UpdatePartyRoute = "client.partyHandler.updateParty";

// Builds the member anew from the account and leaves ready_data unset. Code that replaces a member
// has to copy the readiness over if it should survive, as TellPartyOfLooks does.
protos::PartyMember DescribeMember(Request& request, Account& player) {
    protos::PartyMember member;
    member.set_player_id(player.Id());
    protos::PartyProfile& profile = *member.mutable_profile();
    const protos::Aircraft& aircraft = player.SelectedAircraft();
    profile.set_name(player.player.player_name());
    profile.set_flag(player.player.player_flag_id());
    profile.set_xp(player.XP());
    profile.set_clan_tag(ClanTagOf(request, player));
    profile.set_has_div_aduz_pass(player.HasDivAduzPass());
    profile.set_aircraft_id(aircraft.aircraft_id());
    for (auto& paintJob : player.player.paint_jobs()) {
        // Each aircraft can have a selected paint job, so only the one for the selected aircraft
        // counts. If there is none, the field stays unset.
        if (paintJob.selected() && paintJob.aircraft_id() == aircraft.aircraft_id())
            profile.set_paint_job_id(paintJob.id());
    }
    for (auto& decal : player.player.decals()) {
        if (!decal.selected() || decal.aircraft_id() != aircraft.aircraft_id()) continue;
        auto& shown = *profile.add_decals();
        shown.set_id(decal.id());
        // The party gets the moment when the decal ends, not its duration: created at 1000 with an
        // effect time of 3600 gives 4600.
        shown.set_expires_at(decal.created_at_unix() + decal.effect_time());
    }
    return member;
}

// Sends the complete state to all members but exceptId. Pass an empty id to tell everybody.
void TellParty(Request& request, const Lobby::Party& party, const std::string& exceptId) {
    protos::UpdatePartyPush push;
    push.set_party_id(party.id);
    *push.mutable_party() = party.state;
    for (auto& member : party.state.members()) {
        if (member.player_id() != exceptId) request.Push(member.player_id(), UpdatePartyRoute, push);
    }
}

/// Returns the name of the party's chat room.
std::string ChatRoomOf(const Lobby::Party& party) {
    // The leader's id is part of the name, so a new leader means a new name, and LeavePartyAndTell
    // has to rename the room.
    return "player/" + party.state.leader_id() + "/party/" + party.id;
}

// The reference points into the lobby, so don't keep it across a call that can change the party.
const Lobby::Party& OwnParty(Request& request) {
    if (auto party = request.lobby.PartyOf(request.Player().Id())) return *party;
    throw Refusal(Codes::BadRequest, "The player has no party");
}

/// Throws a Refusal if the mode is unknown, because the members' games couldn't show it. It is empty until the leader
/// has chosen one.
void RequireMode(const Request& request, const std::string& gameMode) {
    if (gameMode.empty() || request.content.configs.GamemodesData().TryGetGamemode(gameMode)) return;
    throw Refusal(Codes::BadRequest, "There is no such game mode");
}

// All refusals come before the first change, so a player whose request fails keeps their old party
// and search.
protos::CreatePartyResponse CreateParty(Request& request, const protos::CreatePartyArgs& args) {
    constexpr size_t LongestRegion = 20;
    Account& player = request.Player();
    RequireMode(request, args.game_mode());
    if (args.region().size() > LongestRegion) throw Refusal(Codes::BadRequest, "There is no such region");
    // LeavePartyAndTell stops a search too, but only for somebody who has a party.
    request.ChangeLobby().StopSearch(player.Id());
    LeavePartyAndTell(request, player.Id());
    protos::Party state;
    state.set_game_mode(args.game_mode());
    state.set_region(args.region());
    state.set_leader_id(player.Id());
    *state.add_members() = DescribeMember(request, player);
    // The lobby gives the party its id, so the reply is built from the stored party and not from
    // the state that was moved into it.
    const Lobby::Party& party = request.ChangeLobby().AddParty(std::move(state));
    protos::CreatePartyResponse reply;
    reply.set_party_id(party.id);
    *reply.mutable_party() = party.state;
    return reply;
}

protos::JoinPartyResponse JoinParty(Request& request, const protos::JoinPartyArgs& args) {
    Account& player = request.Player();
    protos::JoinPartyResponse reply;
    const Lobby::Party* known = request.lobby.FindParty(args.party_id());
    if (!known) throw Refusal(Codes::BadRequest, "There is no party " + std::string(args.party_id()));
    if (known->HasSentAway(player.Id(), player.CreatedAtUnix(), request.address))
        throw Refusal(Codes::BadRequest, "The leader has removed the player from the party");
    // Somebody who is already in this party, perhaps because their game asks again, just gets the
    // current state. That works even if the party is full, and the others hear nothing.
    if (known != request.lobby.PartyOf(player.Id())) {
        if (known->state.members_size() >= Lobby::MostPartyMembers)
            throw Refusal(Codes::BadRequest, "The party is full");
        // Placed after the refusals, so only a request that really changes the party gets here.
        request.PayForNews();
        // The player will play with this party, so they stop looking for other players.
        Lobby& lobby = request.ChangeLobby();
        lobby.StopSearch(player.Id());
        LeavePartyAndTell(request, player.Id());
        // Looked up again instead of using the earlier pointer, because leaving the old party has
        // changed the lobby in between.
        Lobby::Party& party = *lobby.FindParty(args.party_id());
        // The party stops its search as well, because it would play without the new member.
        lobby.StopSearch(party.state.leader_id());
        *party.state.add_members() = DescribeMember(request, player);
        // A player who has typed the code in small letters has to learn the real one, which names the chat room.
        TellParty(request, party, args.party_id() == party.id ? player.Id() : "");
        request.SayInChat(ChatRoomOf(party), ChatMessageType::PartyMemberJoined, player);
    }
    *reply.mutable_party() = request.lobby.PartyOf(player.Id())->state;
    return reply;
}

protos::Response KickPartyMember(Request& request, const protos::KickPartyMemberArgs& args) {
    constexpr int64_t SecondsToStartWithoutThem = 60;
    if (OwnParty(request).state.leader_id() != request.Player().Id()) {
        throw Refusal(Codes::BadRequest, "Only the leader can remove members");
    }
    // Both sides refer to parties inside the lobby, so comparing addresses is enough. Somebody who
    // has left already, or is in another party, is ignored without an error.
    if (request.lobby.PartyOf(args.member_id()) != &OwnParty(request)) return {};
    // Has to be noted while the player is still a member, because the party is found through them.
    // The two times come from different clocks and can't be compared with each other: since is
    // from UnixNow(), until from SteadyUnixNow().
    request.ChangeLobby().PartyOf(args.member_id())->sentAway[args.member_id()] = {
        .address = request.lobby.AddressOf(args.member_id()),
        .since = UnixNow(),
        .until = SteadyUnixNow() + SecondsToStartWithoutThem};
    LeavePartyAndTell(request, args.member_id(), &request.Player());
    // The removed player is no longer among the members whom TellParty reaches, so they get a push
    // of their own, without a party in it.
    request.Push(args.member_id(), UpdatePartyRoute, protos::UpdatePartyPush());
    return {};
}

// Succeeds without a party too, since there is nothing to leave then.
protos::Response LeaveParty(Request& request, const protos::Response&) {
    LeavePartyAndTell(request, request.Player().Id());
    return {};
}

protos::Response SetGameMode(Request& request, const protos::SetGameModeArgs& args) {
    if (OwnParty(request).state.leader_id() != request.Player().Id()) {
        throw Refusal(Codes::BadRequest, "Only the leader can choose the mode");
    }
    RequireMode(request, args.game_mode());
    request.PayForNews();
    // The running search still has the old mode in it.
    request.ChangeLobby().StopSearch(request.Player().Id());
    Lobby::Party& party = *request.ChangeLobby().PartyOf(request.Player().Id());
    party.state.set_game_mode(args.game_mode());
    // WhyNotToFly checked the members against the old mode, so each has to confirm again and is
    // checked against the new one.
    for (auto& member : *party.state.mutable_members()) member.clear_ready_data();
    TellParty(request, party, {});
    return {};
}

/// Sets or clears the player's readiness. When all members are ready, the search for a match starts. Until then,
/// everybody can change their mind.
protos::Response SetReadyData(Request& request, const protos::SetReadyDataArgs& args) {
    CheckLoadout(args);
    const std::string gameMode(OwnParty(request).state.game_mode());
    // Only somebody who gets ready is checked. Taking readiness back is possible even if the
    // player couldn't fly this mode.
    const char* reason = args.has_ready_data() ? WhyNotToFly(request.content, request.Player(), gameMode) : nullptr;
    if (reason) throw Refusal(reason, "The player can't fly " + gameMode);
    request.PayForNews();
    // Any change by one member ends the search for the whole party. It starts again below if
    // everybody is still ready.
    request.ChangeLobby().StopSearch(request.Player().Id());
    // A match against bots that hasn't taken off is dropped without a charge, as the player is
    // busy with the party again.
    StayOnTheGround(request, request.Player());
    Lobby::Party& party = *request.ChangeLobby().PartyOf(request.Player().Id());
    for (auto& member : *party.state.mutable_members()) {
        if (member.player_id() != request.Player().Id()) continue;
        // The new description has no readiness, so this line alone clears it, and the next one
        // sets it if the player sent any.
        member = DescribeMember(request, request.Player());
        if (args.has_ready_data()) *member.mutable_ready_data() = args.ready_data();
    }
    TellParty(request, party, {});
    // In a party of one, the leader's own readiness is enough to start.
    if (!std::ranges::all_of(party.state.members(), &protos::PartyMember::has_ready_data)) return {};
    std::vector<Lobby::Seeker> pilots;
    for (auto& member : party.state.members()) {
        // The loadout comes from each member's readiness and the mode from the party, so all
        // pilots search for the same one.
        Lobby::Seeker& pilot = pilots.emplace_back(Lobby::Seeker{member.player_id(), {}});
        pilot.wishes.set_game_mode(gameMode);
        *pilot.wishes.mutable_missiles() = member.ready_data().missiles();
        *pilot.wishes.mutable_countermeasures() = member.ready_data().countermeasures();
        *pilot.wishes.mutable_enhancements() = member.ready_data().enhancements();
    }
    LookForMatch(request, std::move(pilots));
    return {};
}

/// Takes an entry of Lobby::missing. Games that lose their connection during a match only connect again after it.
bool HasMissedLongEnough(const Lobby& lobby, const std::string& playerId, int64_t since) {
    // With a loss of connection noted at second 500, this is true from second 560 on, but not
    // while the player is in a match, however long that lasts.
    return since + SecondsToComeBack <= SteadyUnixNow() && !lobby.IsInMatch(playerId);
}

/// Returns the player as their party knows them. Null if they have no party.
const protos::PartyMember* FindMember(const Request& request, const std::string& playerId) {
    const Lobby::Party* party = request.lobby.PartyOf(playerId);
    // The search result is used without a check, which relies on PartyOf returning only a party
    // that lists this player.
    return party ? &*std::ranges::find(party->state.members(), playerId, &protos::PartyMember::player_id) : nullptr;
}
// The player must have a party, because a null from FindMember would be dereferenced. The member
// is looked up only after ChangeLobby(), which is called here for its effect and not for its
// result.
protos::PartyMember& ChangeMember(Request& request, const std::string& playerId) {
    request.ChangeLobby();
    return const_cast<protos::PartyMember&>(*FindMember(request, playerId));
}

}  // namespace

// Clears the readiness of all members, not just this player's. StartMatch calls it for each
// seeker; from the second member of a party on, nobody is ready any more, so no further push is
// sent.
void ForgetReadiness(Request& request, const std::string& playerId) {
    const Lobby::Party* known = request.lobby.PartyOf(playerId);
    if (!known || std::ranges::none_of(known->state.members(), &protos::PartyMember::has_ready_data)) return;
    Lobby::Party& party = *request.ChangeLobby().PartyOf(playerId);
    for (auto& member : *party.state.mutable_members()) member.clear_ready_data();
    TellParty(request, party, {});
}

// Withdraws only this player's readiness and stops the party's search. The others stay ready, so
// the search begins again as soon as this player is.
void StandDown(Request& request, const std::string& playerId) {
    const protos::PartyMember* known = FindMember(request, playerId);
    if (!known || !known->has_ready_data()) return;
    request.ChangeLobby().StopSearch(playerId);
    ChangeMember(request, playerId).clear_ready_data();
    TellParty(request, *request.lobby.PartyOf(playerId), {});
}

void TellPartyOfLooks(Request& request, const std::string& playerId) {
    const protos::PartyMember* known = FindMember(request, playerId);
    Account* player = known ? request.Find(playerId) : nullptr;
    if (!player) return;
    protos::PartyMember member = DescribeMember(request, *player);
    // Without this, a ready member would always seem changed in the comparison below and would
    // lose their readiness.
    if (known->has_ready_data()) *member.mutable_ready_data() = known->ready_data();
    if (Protocol::Encode(member) == Protocol::Encode(*known)) return;
    // Asked only after the comparison, so looks that haven't changed don't get this far. If it
    // says no, the stored member stays as it was, and the next call still finds the difference.
    if (!request.budget.Allows(&ServerLimits::looks, playerId)) return;  // they see it with the next change
    ChangeMember(request, playerId) = std::move(member);
    TellParty(request, *request.lobby.PartyOf(playerId), playerId);
}

// Keeps the player as a member but no longer as ready, so the party can't start without them. They
// must have a party. StopMissing removes them later if they don't return.
void MissInParty(Request& request, const std::string& playerId) {
    ChangeMember(request, playerId).clear_ready_data();
    TellParty(request, *request.lobby.PartyOf(playerId), playerId);
}

void ReturnToParty(Request& request, const std::string& playerId) {
    // Checked first so that the lobby isn't opened for a change when there is nothing to remove.
    if (request.lobby.missing.contains(playerId)) request.ChangeLobby().missing.erase(playerId);
    const Lobby::Party* party = request.lobby.PartyOf(playerId);
    if (!party) return;
    protos::UpdatePartyPush push;
    push.set_party_id(party->id);
    *push.mutable_party() = party->state;
    // Only the returning player gets the state, since nothing has changed for the others.
    request.Push(playerId, UpdatePartyRoute, push);
}

// Changes nothing; true means that StopMissing has an entry to deal with.
bool HasMissedLongEnough(const Lobby& lobby) {
    return std::ranges::any_of(lobby.missing,
                               [&](auto& one) { return HasMissedLongEnough(lobby, one.first, one.second); });
}

void StopMissing(Request& request) {
    // A copy, because the loop erases entries and LeavePartyAndTell changes the lobby as well.
    const auto missing = request.lobby.missing;
    for (auto& [playerId, since] : missing) {
        if (!HasMissedLongEnough(request.lobby, playerId, since)) continue;
        request.ChangeLobby().missing.erase(playerId);
        // The entry goes either way, but a player who is present again keeps their place in the
        // party.
        if (!request.lobby.present.contains(playerId)) LeavePartyAndTell(request, playerId);
    }
}

// Removes the player and lets the remaining members know by push and in the chat. A player without
// a party is no error, so callers needn't check. If kickedBy is set, the chat names that account
// as the one who removed the player.
void LeavePartyAndTell(Request& request, const std::string& playerId, const Account* kickedBy) {
    const Lobby::Party* party = request.lobby.PartyOf(playerId);
    if (!party) return;
    // Copied while the party is intact: it may vanish with its last member, and the room's name
    // changes if the leader is the one who leaves.
    const std::string id = party->id, room = ChatRoomOf(*party);
    Lobby& lobby = request.ChangeLobby();
    lobby.StopSearch(playerId);
    lobby.LeaveParty(playerId);
    Lobby::Party* rest = lobby.FindParty(id);
    // Nobody is left, so there is no room to rename and no one to tell.
    if (!rest) return;
    // Comes before the chat message below, which already goes to the new name.
    request.RenameChatRoom(room, ChatRoomOf(*rest));
    // The others have to confirm that they are ready to play without the player who left.
    for (auto& member : *rest->state.mutable_members()) member.clear_ready_data();
    TellParty(request, *rest, {});
    const Account* player = request.Find(playerId);
    if (kickedBy) {
        request.SayInChat(ChatRoomOf(*rest), ChatMessageType::PartyMemberKicked, *kickedBy, player);
    } else if (player) {
        request.SayInChat(ChatRoomOf(*rest), ChatMessageType::PartyMemberLeft, *player);
    }
}

void AddPartyRoutes(Routes& routes) {
    routes.Add("partyHandler.createParty", CreateParty);
    routes.Add("partyHandler.joinParty", JoinParty);
    routes.Add("partyHandler.kickPartyMember", KickPartyMember);
    routes.Add("partyHandler.leaveParty", LeaveParty);
    routes.Add("partyHandler.setGameMode", SetGameMode);
    routes.Add("partyHandler.setReadyData", SetReadyData);
}

}  // namespace Stratolance::Local
