#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <random>
#include <string>

#include "engine/base/Time.h"
#include "standins/limits/ServerLimits.h"

namespace Engine {
class ServerIdentity;
struct HttpAnswer;
struct HttpCall;
}  // namespace Engine

namespace Stratolance {

struct LocalServerOptions {
    /// The folder content/ of the game.
    std::filesystem::path content;
    /// Where the accounts are kept; empty forgets them at the end.
    std::filesystem::path database;
    /// Where games find it, its chat and its match rooms. Other machines reach it with an identity only.
    std::string address = "127.0.0.1";
    std::shared_ptr<const Engine::ServerIdentity> identity;
    /// 0 takes a free one.
    uint16_t port = 0;
    /// Of the chat, and of the service that knows what was said there before.
    uint16_t chatPort = 0, chatHistoryPort = 0;
    /// Answers players who need help or want to read the news, on a port of its own that they are told. Called on the
    /// server's thread. Without it nobody listens there.
    uint16_t helpPort = 0;
    std::function<Engine::HttpAnswer(const Engine::HttpCall& call)> help = {};
    /// Players get there what costs money elsewhere, for nothing.
    bool takesNoMoney = false;
    /// Where stores of this machine report what was paid, over HTTP, and "name:password" with which they may. Without
    /// one there is a new one each time.
    uint16_t purchasePort = 0;
    std::string purchaseKey;
    /// Which of its economies it runs: "new-economy", or the one without a name.
    std::string profile;
    /// How many seconds a match waits for players who are missing: the first one on a map takes old machines so long to
    /// load.
    float matchPatience = 30;
    ServerLimits limits;
    /// Names accounts and addresses that may not come in, see Local::ShutOut. It is read anew when it changes.
    std::filesystem::path shutOut;
    /// How long a request waits for another program that keeps the database.
    std::chrono::milliseconds databasePatience{5000};
    /// Of its random numbers.
    uint64_t seed = std::random_device()();
    /// New accounts begin the introduction; otherwise they have it behind them.
    bool introducesNewPlayers = false;
    /// Everybody may change his account as he likes, and play as anybody else.
    bool forTesters = false;
    std::function<Engine::DateTime()> clock = &Engine::DateTime::SystemNow;
};

/// A small metagame server for one player or a few friends, running on a thread and in a world of its own from its
/// making to its end. Nothing of it is left then but the database.
class LocalServer {
public:
    /// Throws when the address or the database can't be used.
    explicit LocalServer(LocalServerOptions options);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    const std::string& Address() const { return options.address; }
    uint16_t Port() const { return port; }
    std::string PurchaseUrl() const { return "http://127.0.0.1:" + std::to_string(purchasePort); }
    const std::string& PurchaseKey() const { return options.purchaseKey; }

    struct Login {
        std::string playerId, token;
    };
    /// For the only player of this server, whose game has lost its login: the given one if it is right, otherwise a new
    /// one for who played last. Empty when nobody has.
    Login FindLogin(const Login& known);

private:
    class Thread;

    LocalServerOptions options;
    uint16_t port = 0, purchasePort = 0;
    std::unique_ptr<Thread> thread;
};

}  // namespace Stratolance
