#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/social/ChatMessageType.h"
#include "protocol/Message.h"
#include "standins/limits/Budget.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/Database.h"
#include "standins/metagame/Lobby.h"
#include "standins/metagame/ServerContent.h"
#include "standins/metagame/ShutOut.h"

namespace Stratolance::Local {

/// Sends a message to a player's game. Does nothing if the player isn't connected.
using PushToPlayer =
    std::function<void(const std::string& playerId, const std::string& route, const Protocol::Message& message)>;

/// Posts a message in a chat room. The room's name is the end of its MQTT topic. The chat adds the fields that all
/// messages have, such as id and time.
using SayInChat = std::function<void(const std::string& room, const Engine::Json& message)>;
/// Moves the messages of a chat room to a room with another name.
using RenameChatRoom = std::function<void(const std::string& room, const std::string& newName)>;

struct LoadedAccount {
    std::unique_ptr<Account> account;
    std::string stored;  // the encoded record that is in the database
};
/// Accounts by player id.
using LoadedAccounts = std::map<std::string, LoadedAccount>;

/// Everything that is read and changed while one request is answered. When the handler has returned, the changes are
/// stored, and then the pushes are sent. If the request fails, for example with a Refusal, nothing has changed: neither
/// the database nor what the server keeps in memory.
class Request {
public:
    /// `last` has the accounts of the previous request. Requests of the same players often follow each other, and then
    /// their accounts needn't be decoded again.
    Request(const ServerContent& content, Database& database, Lobby& lobby, Budget& budget, const ShutOut& shutOut,
            LoadedAccounts last)
        : content(content),
          database(database),
          lobby(lobby),
          budget(budget),
          shutOut(shutOut),
          changeableLobby(lobby),
          last(std::move(last)) {}
    /// Undoes all changes in memory, unless Keep was called.
    ~Request();
    Request(const Request&) = delete;
    Request& operator=(const Request&) = delete;

    const ServerContent& content;
    Database& database;
    /// Players who are online.
    const Lobby& lobby;
    /// Usage limits.
    Spending budget;
    const ShutOut& shutOut;

    /// Returns the lobby for changes. Pointers into it stay valid until somebody leaves or creates a party.
    Lobby& ChangeLobby();

    /// Returns the player who sent the request. Throws a Refusal if nobody has logged in.
    Account& Player() {
        if (!player) throw Refusal(Codes::NotLoggedIn, "Nobody has logged in");
        return *player;
    }
    bool HasPlayer() const { return player; }
    /// Makes this account the sender of the request, and of all later ones on the same connection.
    void LogIn(Account& account);
    /// Returns null if there is no such account, or if it can't be decoded. Damaged accounts stay in the database as
    /// they are.
    Account* Find(const std::string& playerId);
    Account& Add(localserver::AccountRecord record);
    /// Returns the ids of all accounts that this request has found or added.
    std::vector<std::string> AccountsInUse() const;

    void Push(const std::string& playerId, std::string route, const Protocol::Message& message);
    /// Call it before each change to a clan or party that its other members are notified of. Throws a Refusal if the
    /// player makes too many such changes.
    void PayForNews();
    /// Posts news in a chat room about what a player (actor) did, perhaps to another player (target). targetRole is the
    /// localization key of the other player's role. Does nothing if there was too much such news, see
    /// ServerLimits::chatNews.
    void SayInChat(std::string room, ChatMessageType news, const Account& actor, const Account* target = nullptr,
                   const std::string& targetRole = {});
    /// Posts news in a chat room that aren't about a player. What the text means depends on the type.
    void SayInChat(std::string room, ChatMessageType news, const std::string& text);
    /// Moves the messages of a chat room to a room with another name. This happens before the messages of SayInChat are
    /// posted.
    void RenameChatRoom(std::string room, std::string newName);
    /// True if the reply contains a login token. Such a reply isn't stored to answer repeated requests.
    bool hasSecretReply = false;
    /// The address from which the client connects.
    std::string address;
    /// The host name or address by which the client reaches this server.
    std::string host;

    // Leaderboards

    void SetScore(const std::string& board, const std::string& id, int64_t value);

    /// Writes changed accounts to the database.
    void Save();
    /// Keeps the changes in memory. Call it once those of the database are committed.
    void Keep();
    void SendPushes(const PushToPlayer& send) const;
    void SendChat(const Local::SayInChat& say, const Local::RenameChatRoom& rename) const;
    /// Returns the loaded accounts for the next request. Call it last.
    LoadedAccounts TakeAccounts() { return std::move(accounts); }

private:
    struct PushToSend {
        std::string playerId, route;
        std::unique_ptr<Protocol::Message> message;
    };

    Lobby& changeableLobby;
    /// The lobby as it was before the first change. Empty without changes.
    std::optional<Lobby> lobbyBefore;
    Account* player = nullptr;
    LoadedAccounts accounts, last;
    std::deque<PushToSend> pushes;
    std::vector<std::pair<std::string, Engine::Json>> chat;
    std::vector<std::pair<std::string, std::string>> renamedRooms;
};

}  // namespace Stratolance::Local
