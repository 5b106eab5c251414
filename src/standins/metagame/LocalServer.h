#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "standins/limits/ServerLimits.h"

namespace Engine {
class ServerIdentity;
struct HttpAnswer;
struct HttpCall;
}  // namespace Engine

namespace Stratolance {

struct LocalServerOptions {
    /// The game's content/ folder.
    std::filesystem::path content;
    /// File with the accounts. If empty, they are kept in memory only.
    std::filesystem::path database;
    /// True if a damaged file is renamed and replaced by an empty one. Otherwise the server doesn't start with it.
    bool replacesDamagedDatabase = true;
    /// IP address to listen on; "0.0.0.0" for all addresses of this computer. To serve other computers, set `identity`
    /// too, which encrypts the connections.
    std::string address = "127.0.0.1";
    std::shared_ptr<const Engine::ServerIdentity> identity;
    /// Host names and addresses by which games reach the server. A game finds the chat, its matches and everything else
    /// by the same one as the server itself. Games that don't say which one they use get the first.
    std::vector<std::string> hosts{"127.0.0.1"};
    /// Port to which the games connect. For this and all other ports, 0 selects a free one. Matches use the UDP ports
    /// from this one on, one for each match.
    uint16_t port = 0;
    /// If not empty, games have to send this "password" in the handshake. Keeps out other users of this computer, who
    /// can reach the port, too.
    std::string password;
    /// Ports of the chat and of its message history.
    uint16_t chatPort = 0, chatHistoryPort = 0;
    /// `help` answers requests for help and news, which arrive on `helpPort`. It is called on the server's thread. If
    /// it is empty, the port isn't opened.
    uint16_t helpPort = 0;
    std::function<Engine::HttpAnswer(const Engine::HttpCall& call)> help = {};
    /// True if players get for free what would cost real money elsewhere.
    bool takesNoMoney = false;
    /// Port where stores on this computer report payments over HTTP, and the "name:password" that they need. If the key
    /// is empty, a random one is created.
    uint16_t purchasePort = 0;
    std::string purchaseKey;
    /// Name of the economy to use: "new-economy", or empty for the classic one.
    std::string profile;
    /// Number of seconds for which a match waits for missing players. Slow computers take long to load a map for the
    /// first time.
    float matchPatience = 30;
    ServerLimits limits;
    /// File that lists banned accounts and addresses, see Local::ShutOut. It is read again when it changes.
    std::filesystem::path shutOut;
    /// How long a request waits if another program has locked the database.
    std::chrono::milliseconds databasePatience{5000};
    /// Seed of the server's random numbers.
    uint64_t seed = std::random_device()();
    /// True if new players start with the onboarding. Otherwise they have already completed it.
    bool introducesNewPlayers = false;
    /// True if every player can change their own account, and log in as any other player.
    bool forTesters = false;
    /// True if the server only tells games that it is under maintenance. It then doesn't open the accounts, so they can
    /// be replaced meanwhile.
    bool isUnderMaintenance = false;
    std::function<Engine::DateTime()> clock = &Engine::DateTime::SystemNow;
};

/// A small metagame server for one player or a few friends. It runs on its own thread, with its own Engine::World,
/// until it is destroyed.
class LocalServer {
public:
    /// Returns when the server is ready. Throws if a port or the database can't be used.
    explicit LocalServer(LocalServerOptions options);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    const std::string& Address() const { return options.address; }
    uint16_t Port() const { return port; }
    const std::string& Password() const { return options.password; }
    std::string PurchaseUrl() const { return "http://127.0.0.1:" + std::to_string(purchasePort); }
    const std::string& PurchaseKey() const { return options.purchaseKey; }

    struct Login {
        std::string playerId, token;
    };
    /// Finds the login of the only player on this computer, if their game has lost it. Returns the given login if it is
    /// valid, otherwise a new login for the account that played last. Empty if there is no such account.
    Login FindLogin(const Login& known);

private:
    class Thread;

    LocalServerOptions options;
    uint16_t port = 0, purchasePort = 0;
    std::unique_ptr<Thread> thread;
};

}  // namespace Stratolance
