/*
 * Answers the chat's questions about players and keeps its messages in the chat table. The
 * beginning of a room's name decides who may enter it and whether its messages are stored.
 * Whatever needs an account or the database runs inside Metagame::Change, which provides the
 * Request; lobby and ban checks outside of it read the metagame's members directly. Keep and
 * Forget go through Store, which stops database errors, while those of the other methods reach the
 * caller.
 */
#include "standins/metagame/ChatGuests.h"

#include "core/utilities/ClanUtils.h"
#include "engine/base/Log.h"
#include "engine/world/World.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Metagame.h"

namespace Stratolance::Local {
namespace {

constexpr std::string_view ClanRoom = "clan/", PartyRoom = "player/";

// The name contains the leader, so it changes when another member takes over. With leader "a" and
// party "p" it is "player/a/party/p". MayEnter compares with the current name and refuses the old
// one.
std::string PartyRoomOf(const Lobby::Party& party) {
    return std::string(PartyRoom) + party.state.leader_id() + "/party/" + party.id;
}

/// "general" is for everybody, "general/7" for the players of server 7, "general/de" and "general/7_de" for those who
/// speak German.
bool IsPublicRoom(const ServerContent& content, std::string_view room) {
    constexpr std::string_view Everybody = "general";
    if (!room.starts_with(Everybody)) return false;
    room.remove_prefix(Everybody.size());
    if (room.empty()) return true;
    // Refuses names such as "generals", which only begin like the public room.
    if (!room.starts_with('/')) return false;
    room.remove_prefix(1);
    const std::string server = std::to_string(ServerId);
    if (room == server) return true;
    // On server 7, "7_de" is cut to "de". "8_de" stays whole and is refused unless the
    // configuration has a language of that name.
    if (room.starts_with(server + "_")) room.remove_prefix(server.size() + 1);
    return std::ranges::find(content.languages, room) != content.languages.end();
}

/// Returns the id of the clan that the room belongs to. Empty if it isn't a clan's room.
std::string ClanOfRoom(const std::string& room) {
    return room.starts_with(ClanRoom) ? room.substr(ClanRoom.size()) : "";
}

}  // namespace

Engine::Json DescribeForChat(Request& request, const Account& player) {
    return {{"publicID", player.Id()},
            {"clanId", player.player.clan_id()},
            {"clanTag", ClanUtils::FormatTag(ClanTagOf(request, player))},
            {"name", player.player.player_name()},
            {"countryCode", player.player.player_flag_id()},
            {"roleKey", nullptr},
            {"xp", player.XP()},
            {"partyID", ""},
            {"hasDivAduzPass", player.HasDivAduzPass()}};
}

// The result stays as constructed, without any fields, if the player is unknown, banned from the
// chat or shut out of the server. A chat ban that ends in this very second no longer counts.
Engine::Json ChatGuests::Describe(const std::string& playerId) {
    Engine::Json described;
    metagame.Change([&](Request& request) {
        const Account* player = request.Find(playerId);
        if (!player || player->player.banned_from_chat_until_unix() > Local::UnixNow()) return;
        if (request.shutOut.BanOf(playerId)) return;
        described = DescribeForChat(request, *player);
        // DescribeForChat leaves this field empty. It stays so for players without a party.
        if (const Lobby::Party* party = request.lobby.PartyOf(playerId)) described["partyID"] = party->id;
    });
    return described;
}

// Only players who are present get in. One without a stored password is refused whatever they
// send, because a missing entry isn't treated as an empty password.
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
    // Anything that is neither a party's nor a clan's room must be a public one, so unknown names
    // are refused.
    if (!room.starts_with(ClanRoom)) return IsPublicRoom(metagame.Content(), room);
    bool isMember = false;
    metagame.Change([&](Request& request) {
        const Account* player = request.Find(playerId);
        // Without the check for an empty id, players without a clan could enter the room "clan/",
        // because its clan id is empty too.
        isMember = player && !player->player.clan_id().empty() && player->player.clan_id() == ClanOfRoom(room);
    });
    return isMember;
}

int64_t ChatGuests::UnixNow() {
    return Local::UnixNow();
}

/// What banned players wrote before the end of their ban is hidden.
bool ChatGuests::Hides(const std::string& playerId, int64_t time) {
    return metagame.shutOut.HasBanAfter(playerId, Engine::DateTime::FromUnixSeconds(time));
}

/// Players can chat even if nothing can be stored, for example because the disk is full.
void ChatGuests::Store(const std::function<void(Request& request)>& change) {
    // Only database errors end here. Other exceptions that the change throws still reach the
    // caller.
    try {
        metagame.Change(change);
    } catch (const DatabaseUnavailable&) {
        // Change has logged it.
    } catch (const DatabaseError& error) {
        Engine::Log(Engine::LogLevel::Error, std::string("A chat message isn't stored: ") + error.what());
    }
}

void ChatGuests::Keep(const std::string& room, const ChatEntry& entry) {
    // Party rooms aren't stored, because parties end with the server.
    if (room.starts_with(PartyRoom)) return;
    Store([&](Request& request) {
        // The row's number isn't given, so SQLite assigns it. Recall sorts by it rather than by
        // the time, which keeps the order of messages from the same second or from before a
        // correction of the clock.
        request.database.Run("INSERT INTO chat(room, at, payload) VALUES(?, ?, ?)", room, entry.timestamp,
                             entry.payload);
    });
}

void ChatGuests::Forget(const std::string& room, const ChatEntry& entry) {
    Store([&](Request& request) {
        // The payload identifies the message, so identical ones in the same room are deleted
        // together. For party rooms this finds nothing, because Keep doesn't store them.
        request.database.Run("DELETE FROM chat WHERE room = ? AND payload = ?", room, entry.payload);
    });
}

std::vector<ChatEntry> ChatGuests::Recall(const std::string& room) {
    std::vector<ChatEntry> entries;
    // A message stays if its author has no account at all: the condition drops only authors whose
    // account exists and lacks a token.
    metagame.Change([&](Request& request) {
        // Earlier versions stored invented messages by simulated players, who have no token.
        auto rows = request.database.Run(
            "SELECT payload, at FROM chat WHERE room = ? AND NOT EXISTS(SELECT 1 FROM account WHERE"
            " id = json_extract(payload, '$.player.publicID') AND token IS NULL) ORDER BY number",
            room);
        while (rows.Next()) entries.push_back({rows.Text(0), rows.Number(1)});
    });
    return entries;
}

}  // namespace Stratolance::Local
