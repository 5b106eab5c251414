#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "localserver/Account.h"
#include "localserver/Database.h"
#include "localserver/Lobby.h"
#include "localserver/ServerContent.h"
#include "protocol/Message.h"

namespace Stratolance::Local {

/// Tells a player something without being asked; nothing happens when he isn't there.
using PushToPlayer =
    std::function<void(const std::string& playerId, const std::string& route, const Protocol::Message& message)>;

/// All that is read and changed while one request is answered. Everything is kept, and every push sent, once it has
/// been answered; after a Refusal nothing is.
class Request {
public:
    Request(const ServerContent& content, Database& database, Lobby& lobby)
        : content(content), database(database), lobby(lobby) {}
    Request(const Request&) = delete;
    Request& operator=(const Request&) = delete;

    const ServerContent& content;
    Database& database;
    /// Not undone by a refusal: check first.
    Lobby& lobby;

    /// Who asks. Refuses those who haven't logged in.
    Account& Player() {
        if (!player) throw Refusal(Codes::NotLoggedIn, "Nobody has logged in");
        return *player;
    }
    bool HasPlayer() const { return player; }
    /// From now on, and for the connection's later requests.
    void LogIn(Account& account) { player = &account; }
    /// Null for nobody.
    Account* Find(const std::string& playerId);
    Account& Add(localserver::AccountRecord record);

    void Push(const std::string& playerId, std::string route, const Protocol::Message& message);
    /// The reply brings a token, so it isn't kept for when the player asks again.
    bool hasSecretReply = false;

    // Places among all players

    void SetScore(const std::string& board, const std::string& id, int64_t value);

    /// Writes the accounts that have changed.
    void Save();
    void SendPushes(const PushToPlayer& send) const;

private:
    struct Loaded {
        std::unique_ptr<Account> account;
        std::string stored;  // as it was
    };
    struct PushToSend {
        std::string playerId, route;
        std::unique_ptr<Protocol::Message> message;
    };

    Account* player = nullptr;
    std::map<std::string, Loaded> accounts;
    std::deque<PushToSend> pushes;
};

}  // namespace Stratolance::Local
