/*
 * Collects the effects of one request until its outcome is known. Accounts are loaded on demand
 * and changed in memory, and Save writes those whose encoded form differs from the stored one. The
 * lobby is changed in place, with a copy for going back: Keep drops the copy, otherwise the
 * destructor restores it. Pushes, chat messages and room renames wait in lists until SendPushes
 * and SendChat go through them.
 */
#include "standins/metagame/Request.h"

#include "engine/base/Log.h"
#include "engine/net/Turns.h"
#include "standins/metagame/ChatGuests.h"

namespace Stratolance::Local {

Request::~Request() {
    if (lobbyBefore) changeableLobby.GoBackTo(std::move(*lobbyBefore));
}

Lobby& Request::ChangeLobby() {
    // Only the first call makes the copy. A later one would save a lobby that this request has
    // already changed.
    if (!lobbyBefore) lobbyBefore = lobby;
    return changeableLobby;
}

void Request::Keep() {
    // This comes before the early return, because a request can use up its budget without changing
    // the lobby.
    budget.Keep();
    if (!lobbyBefore) return;
    lobbyBefore.reset();
    changeableLobby.TellRooms();
}

void Request::LogIn(Account& account) {
    player = &account;
    Engine::Turns::Current()->CountFor(account.Id());
}

Account* Request::Find(const std::string& playerId) {
    auto found = accounts.find(playerId);
    if (found == accounts.end()) {
        auto rows = database.Run("SELECT record FROM account WHERE id = ?", playerId);
        if (!rows.Next()) return nullptr;
        std::string stored = rows.Text(0);
        // The account of the previous request is reused only if the database still has exactly the
        // bytes that it was stored as. Otherwise it is dropped, and the record is decoded again.
        if (auto known = last.extract(playerId); known && known.mapped().stored == stored) {
            return accounts.insert(std::move(known)).position->second.account.get();
        }
        auto record = ReadAccount(stored);
        // A record that contains another id than the one it is stored under counts as unreadable,
        // too.
        if (!record || record->player().player_id() != playerId) {
            Engine::Log(Engine::LogLevel::Error, "The account " + playerId + " can't be read. It stays as it is.");
            return nullptr;
        }
        auto account = std::make_unique<Account>(content, std::move(*record));
        found = accounts.emplace(playerId, LoadedAccount{std::move(account), std::move(stored)}).first;
    }
    return found->second.account.get();
}

Account& Request::Add(localserver::AccountRecord record) {
    auto account = std::make_unique<Account>(content, std::move(record));
    const std::string id = account->Id();
    // The empty stored text makes Save see a difference and write the new account. If the id is
    // already loaded, emplace keeps that account, and the new record is discarded.
    return *accounts.emplace(id, LoadedAccount{std::move(account), {}}).first->second.account;
}

std::vector<std::string> Request::AccountsInUse() const {
    std::vector<std::string> ids;
    for (auto& [id, loaded] : accounts) ids.push_back(id);
    return ids;
}

void Request::Push(const std::string& playerId, std::string route, const Protocol::Message& message) {
    // Keeps a copy, since the message is sent only later, when the caller's own may be gone.
    pushes.push_back({playerId, std::move(route), Protocol::Clone(message)});
}

void Request::PayForNews() {
    if (budget.Allows(&ServerLimits::news, Player().Id())) return;
    throw Refusal(Codes::BadRequest, "The player changes their clan or party too often");
}

void Request::SayInChat(std::string room, ChatMessageType news, const Account& actor, const Account* target,
                        const std::string& targetRole) {
    // The first limit goes by room and by the person concerned, which is the target if there is
    // one. If one player promotes two others, each of them has a separate allowance. News that
    // this limit stops doesn't reach the limit of the whole room.
    const std::string& about = (target ? *target : actor).Id();
    if (!budget.Allows(&ServerLimits::chatNews, room + " " + about)) return;
    if (!budget.Allows(&ServerLimits::chatNewsOfRoom, room)) return;
    Engine::Json message{{"type", int(news)}, {"actor", DescribeForChat(*this, actor)}};
    if (target) message["target"] = DescribeForChat(*this, *target);
    if (target && !targetRole.empty()) message["target"]["roleKey"] = targetRole;
    chat.emplace_back(std::move(room), std::move(message));
}

// There is no person to count by, so only the room's limit applies.
void Request::SayInChat(std::string room, ChatMessageType news, const std::string& text) {
    if (!budget.Allows(&ServerLimits::chatNewsOfRoom, room)) return;
    chat.emplace_back(std::move(room), Engine::Json{{"type", int(news)}, {"message", text}});
}

void Request::RenameChatRoom(std::string room, std::string newName) {
    if (room != newName) renamedRooms.emplace_back(std::move(room), std::move(newName));
}

// Goes to the database at once, unlike changes to accounts, which wait for Save.
void Request::SetScore(const std::string& board, const std::string& id, int64_t value) {
    database.Run("INSERT INTO score(board, id, value) VALUES(?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value",
                 board, id, value);
}

void Request::Save() {
    for (auto& [id, loaded] : accounts) {
        std::string record = Protocol::Encode(loaded.account->record);
        // Accounts that were only read normally encode to the same bytes, and so cost no write.
        if (record == loaded.stored) continue;
        database.Run("INSERT INTO account(id, record) VALUES(?, ?) ON CONFLICT DO UPDATE SET record = excluded.record",
                     id, record);
        // Must match what was just written, because Find compares it with the database when a
        // later request gets this account.
        loaded.stored = std::move(record);
    }
}

void Request::SendPushes(const PushToPlayer& send) const {
    for (auto& push : pushes) send(push.playerId, push.route, *push.message);
}

void Request::SendChat(const Local::SayInChat& say, const Local::RenameChatRoom& rename) const {
    for (auto& [room, newName] : renamedRooms) rename(room, newName);
    for (auto& [room, message] : chat) say(room, message);
}

}  // namespace Stratolance::Local
