#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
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

/// Tells a player something without being asked; nothing happens when he isn't there.
using PushToPlayer =
    std::function<void(const std::string& playerId, const std::string& route, const Protocol::Message& message)>;

/// The room is named as in the chat's topics; the message lacks what all have.
using SayInChat = std::function<void(const std::string& room, const Engine::Json& message)>;
/// Moves what was said in a room of the chat to a new one.
using RenameChatRoom = std::function<void(const std::string& room, const std::string& newName)>;

struct LoadedAccount {
    std::unique_ptr<Account> account;
    std::string stored;  // as it was
};
/// By the players' ids.
using LoadedAccounts = std::map<std::string, LoadedAccount>;

/// All that is read and changed while one request is answered. Everything is kept, and every push sent, once it has
/// been answered; after a Refusal nothing is.
class Request {
public:
    /// Those who were there in the last request often ask again; their accounts needn't be decoded then.
    Request(const ServerContent& content, Database& database, Lobby& lobby, Budget& budget, const ShutOut& shutOut,
            LoadedAccounts last)
        : content(content), database(database), lobby(lobby), budget(budget), shutOut(shutOut), last(std::move(last)) {}
    Request(const Request&) = delete;
    Request& operator=(const Request&) = delete;

    const ServerContent& content;
    Database& database;
    /// Not undone by a refusal: check first.
    Lobby& lobby;
    /// Nor is this.
    Budget& budget;
    const ShutOut& shutOut;

    /// Who asks. Refuses those who haven't logged in.
    Account& Player() {
        if (!player) throw Refusal(Codes::NotLoggedIn, "Nobody has logged in");
        return *player;
    }
    bool HasPlayer() const { return player; }
    /// From now on, and for the connection's later requests.
    void LogIn(Account& account);
    /// Null for nobody, and for one whose record is damaged; it stays as it is.
    Account* Find(const std::string& playerId);
    Account& Add(localserver::AccountRecord record);
    /// All that were found or added.
    std::vector<std::string> AccountsInUse() const;

    void Push(const std::string& playerId, std::string route, const Protocol::Message& message);
    /// Before a player changes what others see at once. Refuses one who would keep their games busy without end.
    void PayForNews();
    /// Tells a room of the chat what a player did, perhaps to another one. The role is a localization key. Does nothing
    /// beyond ServerLimits::chatNews.
    void SayInChat(std::string room, ChatMessageType news, const Account& actor, const Account* target = nullptr,
                   const std::string& targetRole = {});
    /// Moves what was said in a room of the chat, before anything is said in the new one.
    void RenameChatRoom(std::string room, std::string newName);
    /// The reply brings a token, so it isn't kept for when the player asks again.
    bool hasSecretReply = false;
    /// From where a client asks.
    std::string address;

    // Places among all players

    void SetScore(const std::string& board, const std::string& id, int64_t value);

    /// Writes the accounts that have changed.
    void Save();
    void SendPushes(const PushToPlayer& send) const;
    void SendChat(const Local::SayInChat& say, const Local::RenameChatRoom& rename) const;
    /// For the next request, once all is kept.
    LoadedAccounts TakeAccounts() { return std::move(accounts); }

private:
    struct PushToSend {
        std::string playerId, route;
        std::unique_ptr<Protocol::Message> message;
    };

    Account* player = nullptr;
    LoadedAccounts accounts, last;
    std::deque<PushToSend> pushes;
    std::vector<std::pair<std::string, Engine::Json>> chat;
    std::vector<std::pair<std::string, std::string>> renamedRooms;
};

}  // namespace Stratolance::Local
