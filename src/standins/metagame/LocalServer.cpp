#include "standins/metagame/LocalServer.h"

#include <atomic>
#include <chrono>
#include <future>
#include <optional>
#include <thread>

#include "data/social/ChatData.h"
#include "engine/base/Crypto.h"
#include "engine/net/HttpListener.h"
#include "engine/world/World.h"
#include "standins/chat/LocalChat.h"
#include "standins/metagame/ChatGuests.h"
#include "standins/metagame/MatchRoom.h"
#include "standins/metagame/Metagame.h"
#include "standins/metagame/PurchaseReports.h"

namespace Stratolance {
namespace {

LocalChat::Options ChatOptions(const LocalServerOptions& options, const Local::ServerContent& content) {
    const ChatData& rules = content.configs.ChatData();
    return {.address = options.address,
            .port = options.chatPort,
            .historyPort = options.chatHistoryPort,
            .prefix = rules.Prefix(),
            .longestText = size_t(rules.MaxNumberOfCharacters()),
            .smallTalk = content.smallTalk};
}

/// Brings connections, match rooms and the metagame together.
class Front : public Quenza::IQuenzaServerHandler {
public:
    Front(const LocalServerOptions& options, Engine::World& world)
        : world(world),
          content(options.content),
          metagame(options.database, options.profile),
          guests(metagame),
          chat(ChatOptions(options, metagame.Content()), guests) {
        if (options.introducesNewPlayers) metagame.IntroduceNewPlayers();
        metagame.push = [this](const std::string& playerId, const std::string& route,
                               const Protocol::Message& message) {
            if (auto session = sessions.find(playerId); session != sessions.end())
                session->second->Push(route, message);
        };
        metagame.PointToChat(options.address, chat.Port(), chat.HistoryUrl());
        metagame.say = [this](const std::string& room, const Engine::Json& message) { chat.Announce(room, message); };
        metagame.lobby.openRoom = [this](const std::string& matchId) { return OpenRoom(matchId); };
    }

    void OnConnected(Quenza::QuenzaSession& session, const Engine::Json&) override { session.data = std::string(); }
    Quenza::QuenzaServerReply OnRequest(Quenza::QuenzaSession& session,
                                        const Quenza::QuenzaServerRequest& request) override {
        const std::string before = PlayerOf(session);
        std::string playerId = before;
        auto reply = metagame.Answer(playerId, request);
        if (playerId != before) Welcome(session, playerId);
        return reply;
    }
    void OnDisconnected(Quenza::QuenzaSession& session) override {
        const std::string playerId = PlayerOf(session);
        auto known = sessions.find(playerId);
        if (known == sessions.end() || known->second != &session) return;
        sessions.erase(known);
        metagame.Leave(playerId);
    }
    Local::Metagame& GetMetagame() { return metagame; }
    void Update() {
        metagame.Update();
        chat.Update();
        std::erase_if(rooms, [](auto& room) { return room->Done(); });
    }

private:
    static std::string PlayerOf(const Quenza::QuenzaSession& session) {
        return std::any_cast<const std::string&>(session.data);
    }
    /// A player is in one place at a time.
    void Welcome(Quenza::QuenzaSession& session, const std::string& playerId) {
        std::erase_if(sessions, [&](auto& known) { return known.second == &session; });
        session.data = playerId;
        Quenza::QuenzaSession* before = std::exchange(sessions[playerId], &session);
        if (before) before->Kick();
    }

    int OpenRoom(const std::string& matchId) {
        auto ask = [this, matchId](const std::string& method, const std::string& bytes) {
            auto answer = std::make_shared<std::promise<std::string>>();
            world.Post([this, matchId, method, bytes, answer] {
                try {
                    answer->set_value(metagame.AnswerRoom(matchId, method, bytes));
                } catch (...) {
                    answer->set_exception(std::current_exception());
                }
            });
            return answer->get_future();
        };
        rooms.push_back(std::make_unique<Local::MatchRoom>(content, ask));
        return rooms.back()->Port();
    }

    Engine::World& world;
    std::filesystem::path content;
    std::map<std::string, Quenza::QuenzaSession*> sessions;  // by player id
    Local::Metagame metagame;
    Local::ChatGuests guests;
    LocalChat chat;
    std::vector<std::unique_ptr<Local::MatchRoom>> rooms;
};

}  // namespace

class LocalServer::Thread {
public:
    explicit Thread(LocalServerOptions options) : thread([this, options] { Run(options); }) {}
    ~Thread() {
        stop = true;
        thread.join();
    }

    struct Ports {
        uint16_t games, purchases;
    };
    std::promise<Ports> ports;

private:
    void Run(const LocalServerOptions& options) {
        // The clock of a world that is stepped by hand needs no time server.
        Engine::World world({.content = options.content, .seed = options.seed});
        world.Time().SetWallClock(options.clock);
        std::optional<Front> front;
        std::optional<Quenza::QuenzaServer> server;
        std::optional<Engine::HttpListener> purchases;
        try {
            front.emplace(options, world);
            server.emplace(options.address, options.port, *front);
            purchases.emplace(options.address, options.purchasePort, [&](const Engine::HttpCall& call) {
                return Local::TakePurchaseReport(front->GetMetagame(), options.purchaseKey, call);
            });
        } catch (...) {
            return ports.set_exception(std::current_exception());
        }
        ports.set_value({server->Port(), purchases->Port()});
        constexpr std::chrono::milliseconds Frame(2);
        while (!stop) {
            world.RunFrame(std::chrono::duration<double>(Frame).count());
            front->Update();
            std::this_thread::sleep_for(Frame);
        }
    }

    std::atomic<bool> stop{false};
    std::thread thread;
};

LocalServer::LocalServer(LocalServerOptions chosen) : options(std::move(chosen)) {
    if (options.purchaseKey.empty()) options.purchaseKey = "store:" + Engine::Hex(Engine::RandomBytes(16));
    thread = std::make_unique<Thread>(options);
    const Thread::Ports ports = thread->ports.get_future().get();
    port = ports.games;
    purchasePort = ports.purchases;
}

LocalServer::~LocalServer() = default;

}  // namespace Stratolance
