#include "standins/metagame/ChatGuests.h"

#include "engine/world/World.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Metagame.h"
#include "standins/metagame/Neighbours.h"

namespace Stratolance::Local {
namespace {

constexpr std::string_view ClanRoom = "clan/", PartyRoom = "player/";

std::string PartyRoomOf(const Lobby::Party& party) {
    return std::string(PartyRoom) + party.state.leader_id() + "/party/" + party.id;
}

/// None for a room that isn't a clan's.
std::string ClanOfRoom(const std::string& room) {
    return room.starts_with(ClanRoom) ? room.substr(ClanRoom.size()) : "";
}

}  // namespace

Engine::Json DescribeForChat(Request& request, const Account& player) {
    const Lobby::Party* party = request.lobby.PartyOf(player.Id());
    return {{"publicID", player.Id()},
            {"clanId", player.player.clan_id()},
            {"clanTag", ClanTagOf(request, player)},
            {"name", player.player.player_name()},
            {"countryCode", player.player.player_flag_id()},
            {"roleKey", nullptr},
            {"xp", player.XP()},
            {"partyID", party ? party->id : ""},
            {"hasDivAduzPass", player.HasDivAduzPass()}};
}

Engine::Json ChatGuests::Describe(const std::string& playerId) {
    Engine::Json described;
    metagame.Change([&](Request& request) {
        const Account* player = request.Find(playerId);
        if (!player || player->player.banned_from_chat_until_unix() > Local::UnixNow()) return;
        described = DescribeForChat(request, *player);
    });
    return described;
}

bool ChatGuests::LetsIn(const std::string& playerId, const std::string& password) {
    const auto& passwords = metagame.lobby.chatPasswords;
    const auto known = passwords.find(playerId);
    return metagame.lobby.present.contains(playerId) && known != passwords.end() && known->second == password;
}

bool ChatGuests::MayEnter(const std::string& playerId, const std::string& room) {
    if (room.starts_with(PartyRoom)) {
        const Lobby::Party* party = metagame.lobby.PartyOf(playerId);
        return party && room == PartyRoomOf(*party);
    }
    if (!room.starts_with(ClanRoom)) return room == "general" || room.starts_with("general/");
    bool isMember = false;
    metagame.Change([&](Request& request) {
        const Account* player = request.Find(playerId);
        isMember = player && !player->player.clan_id().empty() && player->player.clan_id() == ClanOfRoom(room);
    });
    return isMember;
}

Engine::Json ChatGuests::SomebodyIn(const std::string& room) {
    Engine::Json described;
    if (room.starts_with(PartyRoom)) return described;
    metagame.Change([&](Request& request) {
        const std::string clanId = ClanOfRoom(room);
        const std::string anyPurpose = std::to_string(Engine::World::Current().Randoms().Range(0, 1'000'000));
        for (const std::string& id : Neighbours::Choose(request, anyPurpose, clanId.empty() ? 1 : Neighbours::Count)) {
            const Account* player = request.Find(id);
            if (!player || (!clanId.empty() && player->player.clan_id() != clanId)) continue;
            described = DescribeForChat(request, *player);
            return;
        }
    });
    return described;
}

int64_t ChatGuests::UnixNow() {
    return Local::UnixNow();
}

}  // namespace Stratolance::Local
