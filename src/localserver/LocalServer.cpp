/*
 * Runs a game world, the metagame and a server for it together on one background thread. The
 * constructor starts that thread and waits until it reports a port or an error; the destructor
 * tells it to stop and waits for its end. Requests go through Front to the metagame, which may
 * name another player for the session, and Front keeps the map from players to sessions by which
 * pushes find their way.
 */
#include "localserver/LocalServer.h"

#include <atomic>
#include <chrono>
#include <future>
#include <optional>
#include <thread>

#include "engine/world/World.h"
#include "localserver/Metagame.h"

namespace Stratolance {
namespace {

/// Brings the connections and the metagame together.
class Front : public Quenza::IQuenzaServerHandler {
public:
    explicit Front(const std::filesystem::path& database) : metagame(database) {
        metagame.push = [this](const std::string& playerId, const std::string& route,
                               const Protocol::Message& message) {
            if (auto session = sessions.find(playerId); session != sessions.end())
                session->second->Push(route, message);
        };
    }

    void OnConnected(Quenza::QuenzaSession& session, const Engine::Json&) override { session.data = std::string(); }
    Quenza::QuenzaServerReply OnRequest(Quenza::QuenzaSession& session,
                                        const Quenza::QuenzaServerRequest& request) override {
        std::string playerId = PlayerOf(session);
        auto reply = metagame.Answer(playerId, request);
        if (playerId != PlayerOf(session)) {
            // Forget looks the session up by its old id, so it has to run before the new id is
            // stored.
            Forget(session);
            session.data = playerId;
            // Emptying the older session's data before the kick makes its OnDisconnected miss this
            // entry, which then belongs to the new session.
            Quenza::QuenzaSession*& current = sessions[playerId];
            // A player is in one place at a time.
            if (current) std::exchange(current->data, std::string()), current->Kick();
            current = &session;
        }
        return reply;
    }
    void OnDisconnected(Quenza::QuenzaSession& session) override { Forget(session); }

private:
    static std::string PlayerOf(const Quenza::QuenzaSession& session) {
        return std::any_cast<const std::string&>(session.data);
    }
    void Forget(Quenza::QuenzaSession& session) {
        auto known = sessions.find(PlayerOf(session));
        if (known != sessions.end() && known->second == &session) sessions.erase(known);
    }

    std::map<std::string, Quenza::QuenzaSession*> sessions;  // by player id
    Local::Metagame metagame;
};

}  // namespace

class LocalServer::Thread {
public:
    explicit Thread(LocalServerOptions options) : thread([this, options] { Run(options); }) {}
    ~Thread() {
        stop = true;
        thread.join();
    }

    std::promise<uint16_t> port;

private:
    void Run(const LocalServerOptions& options) {
        // The clock of a world that is stepped by hand needs no time server.
        Engine::World world({.content = options.content, .seed = options.seed});
        world.Time().SetWallClock(&Engine::DateTime::SystemNow);
        std::optional<Front> front;
        // Declared after the front, which it refers to, so that it is destroyed first.
        std::optional<Quenza::QuenzaServer> server;
        try {
            front.emplace(options.database);
            server.emplace(options.address, options.port, *front);
        } catch (...) {
            return port.set_exception(std::current_exception());
        }
        port.set_value(server->Port());
        constexpr std::chrono::milliseconds Frame(2);
        while (!stop) {
            // The step is 0.002 seconds, however long the last frame really took.
            world.RunFrame(std::chrono::duration<double>(Frame).count());
            std::this_thread::sleep_for(Frame);
        }
    }

    std::atomic<bool> stop{false};
    // The last member, so that `stop` and `port` exist before Run uses them.
    std::thread thread;
};

LocalServer::LocalServer(LocalServerOptions chosen)
    : options(std::move(chosen)), thread(std::make_unique<Thread>(options)) {
    // Blocks until Run has set the port. An exception from opening the database or the server is
    // thrown again here, and ~Thread then joins the thread.
    port = thread->port.get_future().get();
}

LocalServer::~LocalServer() = default;

}  // namespace Stratolance
