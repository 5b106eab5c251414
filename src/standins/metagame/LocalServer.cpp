#include "standins/metagame/LocalServer.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <csignal>
#include <future>
#include <optional>
#include <set>
#include <system_error>
#include <thread>

#include <malloc.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include "data/social/ChatData.h"
#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "engine/net/HttpListener.h"
#include "engine/net/Listen.h"
#include "engine/net/NetworkThread.h"
#include "engine/net/Turns.h"
#include "engine/net/UdpSocket.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "libs/logging/EngineLogger.h"
#include "standins/chat/LocalChat.h"
#include "standins/metagame/ChatGuests.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/MatchRoom.h"
#include "standins/metagame/Metagame.h"
#include "standins/metagame/PurchaseReports.h"
#include "standins/metagame/ServerLog.h"

namespace Stratolance {
namespace {

LocalChat::Options ChatOptions(const LocalServerOptions& options, const Local::ServerContent& content) {
    const ChatData& rules = content.configs.ChatData();
    return {.address = options.address,
            .port = options.chatPort,
            .historyPort = options.chatHistoryPort,
            .identity = options.identity,
            .prefix = rules.Prefix(),
            .longestText = size_t(rules.MaxNumberOfCharacters())};
}

constexpr size_t LongestCallForHelp = 128 << 10;

/// Limits how much each address may send to the help desk, which needs no login. Games retry later.
bool MayWrite(Budget& budget, const Engine::HttpCall& call) {
    if (call.method == "GET") return true;
    if (call.path == "/client") return budget.Allows(&ServerLimits::connectionReports, call.sender);
    return budget.Allows(&ServerLimits::callsForHelp, call.sender) &&
           budget.Allows(&ServerLimits::wordsForHelp, call.sender, double(call.body.size()));
}

Engine::HttpAnswer Help(const LocalServerOptions& options, Local::Metagame& metagame, const Engine::HttpCall& call) {
    constexpr int TooManyRequests = 429;
    if (options.takesNoMoney && call.path == "/iap") return Local::TakeOwnPurchase(metagame, call);
    if (!MayWrite(metagame.budget, call)) return {.status = TooManyRequests, .body = "{}"};
    return options.help(call);
}

/// A job that the server does again and again. After an error it pauses for a second, so that a full disk, for example,
/// doesn't flood the log.
class Chore {
public:
    Chore(const char* name, std::function<void()> work) : name(name), work(std::move(work)) {}

    void Do() {
        constexpr std::chrono::seconds Rest(1);
        if (std::chrono::steady_clock::now() < next) return;
        try {
            work();
        } catch (...) {
            Engine::LogCurrentException(name);
            next = std::chrono::steady_clock::now() + Rest;
        }
    }

private:
    const char* name;
    std::function<void()> work;
    std::chrono::steady_clock::time_point next;
};

/// Lets the server's thread sleep until another thread wakes it.
class WakeEvent {
public:
    WakeEvent() {
        if (file < 0) throw std::system_error(errno, std::generic_category(), "can't make an eventfd");
    }
    ~WakeEvent() { ::close(file); }
    WakeEvent(const WakeEvent&) = delete;
    WakeEvent& operator=(const WakeEvent&) = delete;

    /// Wakes the server's thread. Thread-safe.
    void Signal() const { ::eventfd_write(file, 1); }
    /// Returns when Signal is called or when one of the files is ready, and after 50 ms at the latest: some work is due
    /// at a certain time.
    void Wait(std::vector<pollfd> files) const {
        constexpr int Longest = 50;  // milliseconds
        files.push_back({file, POLLIN, 0});
        ::poll(files.data(), files.size(), Longest);
        eventfd_t ignored;
        ::eventfd_read(file, &ignored);
    }

private:
    const int file = ::eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
};

/// True if no other program uses this UDP port.
bool IsFreeUdpPort(int port) {
    try {
        const Engine::UdpSocket attempt(port);
        return true;
    } catch (const std::system_error&) {
        return false;
    }
}

/// Connects clients, match rooms and the chat with the metagame.
class Front : public Quenza::IQuenzaServerHandler {
public:
    Front(const LocalServerOptions& options, Engine::World& world, const WakeEvent& wakeEvent)
        : world(world),
          wakeEvent(wakeEvent),
          content(options.content),
          matchPatience(options.matchPatience),
          firstMatchPort(options.port),
          hosts(options.hosts),
          password(options.password),
          scheme(options.identity ? "https://" : "http://"),
          metagame(
              options.database, options.profile, options.limits, options.shutOut,
              options.replacesDamagedDatabase ? Local::Database::Damage::StartAnew : Local::Database::Damage::Refuse),
          guests(metagame),
          chat(ChatOptions(options, metagame.Content()), guests, metagame.budget) {
        metagame.LogAccounts();
        metagame.SetPatience(options.databasePatience);
        if (options.introducesNewPlayers) metagame.IntroduceNewPlayers();
        if (options.forTesters) metagame.ServeTesters();
        metagame.push = [this](const std::string& playerId, const std::string& route,
                               const Protocol::Message& message) {
            if (auto session = sessions.find(playerId); session != sessions.end())
                session->second->Push(route, message);
        };
        metagame.PointToChat(chat.Port(), UrlOf(chat.HistoryPort()), options.identity != nullptr);
        metagame.say = [this](const std::string& room, const Engine::Json& message) { chat.Announce(room, message); };
        metagame.renameChatRoom = [this](const std::string& room, const std::string& newName) {
            chat.Rename(room, newName);
        };
        metagame.lobby.openRoom = [this](const std::string& matchId, const Local::Lobby::Invitations& invitations) {
            return OpenRoom(matchId, invitations);
        };
        metagame.lobby.closeRoom = [this](const std::string& matchId) {
            if (auto room = rooms.find(matchId); room != rooms.end()) room->second->GiveUp();
        };
        metagame.lobby.leaveRoom = [this](const std::string& matchId, const std::string& playerId) {
            if (auto room = rooms.find(matchId); room != rooms.end()) room->second->SendAway(playerId);
        };
    }

    void OnConnected(Quenza::QuenzaSession& session, const Engine::Json& handshake) override {
        const auto told = [&](const char* name) {
            const Engine::Json value = handshake.value(name, Engine::Json());
            return value.is_string() ? value.get<std::string>() : std::string();
        };
        const std::string host = told("host");
        // This machine may have got its address in the local network only after the server had started.
        const bool isOwn =
            std::ranges::find(hosts, host) != hosts.end() || (!host.empty() && Engine::OwnAddressTowards(host) == host);
        session.data = Client{.host = isOwn ? host : hosts.front()};
        // Compares hashes, so that the time of the comparison reveals nothing about the password.
        if (!password.empty() && Engine::Sha256(told("password")) != Engine::Sha256(password)) session.Close();
    }
    Quenza::QuenzaServerReply OnRequest(Quenza::QuenzaSession& session,
                                        const Quenza::QuenzaServerRequest& request) override {
        auto reply = Answer(session, request);
        if (!reply.error) return reply;
        // The change couldn't be stored. Games keep requests that have no answer, and send them again after the next
        // login that succeeds. After an error, they would restart.
        if (reply.error->code == Local::Codes::Maintenance && !ClientOf(session).playerId.empty()) session.Close();
        for (auto& [name, fact] : reply.error->metadata) {
            fact = Engine::Replace(fact, Local::ThisServer, ClientOf(session).host);
        }
        return reply;
    }
    void OnDisconnected(Quenza::QuenzaSession& session) override {
        const std::string playerId = ClientOf(session).playerId;
        auto known = sessions.find(playerId);
        if (known == sessions.end() || known->second != &session) return;
        sessions.erase(known);
        metagame.Leave(playerId);
    }
    void OnRefused() override {
        WarnOfLimit(metagame.budget, "--players", metagame.budget.Limits().players,
                    "A player can't connect, because the server is full");
    }
    Local::Metagame& GetMetagame() { return metagame; }
    /// Returns the URL of a port of this server, in the form that Metagame's functions expect.
    std::string UrlOf(uint16_t port) const { return scheme + Local::ThisServer + ":" + std::to_string(port); }
    void Update() {
        for (Chore& chore : chores) chore.Do();
    }
    /// Waits until there may be something to do.
    void Wait() const { wakeEvent.Wait(chat.Files()); }
    /// Ends all matches with their current score. Their players get the rewards for it.
    void EndMatches() {
        for (auto& [matchId, room] : rooms) room->End();
    }
    bool HasMatches() const { return !rooms.empty(); }
    void CallOffMatches() {
        while (!metagame.lobby.matches.empty()) metagame.EndRoom(std::string(metagame.lobby.matches.begin()->first));
    }

private:
    struct Client {
        /// The host name or address by which the client reaches this server.
        std::string host;
        /// Empty before the login.
        std::string playerId = {};
    };
    static Client& ClientOf(Quenza::QuenzaSession& session) { return std::any_cast<Client&>(session.data); }

    Quenza::QuenzaServerReply Answer(Quenza::QuenzaSession& session, const Quenza::QuenzaServerRequest& request) {
        try {
            CheckAddress(session.Address(), request.route);
        } catch (const Local::Refusal& refusal) {
            return {{}, Quenza::QuenzaError{refusal.code, refusal.what(), refusal.facts}};
        }
        const Client& client = ClientOf(session);
        std::string playerId = client.playerId;
        auto reply = metagame.Answer(playerId, request, session.Address(), client.host);
        if (playerId != client.playerId) BindToPlayer(session, playerId);
        return reply;
    }
    void CheckAddress(const std::string& address, std::string_view route) {
        metagame.shutOut.Check(address);
        if (!route.ends_with(".createAccount") || metagame.budget.Allows(&ServerLimits::newAccounts, address)) return;
        throw Local::Refusal(Local::Codes::TooManyAccounts, "Too many new accounts from one address");
    }
    /// Disconnects players who were banned meanwhile. Their games connect again and are told the reason.
    void DisconnectBannedPlayers() {
        constexpr std::chrono::seconds Often(1);
        const auto now = std::chrono::steady_clock::now();
        if (now < nextLook) return;
        nextLook = now + Often;
        areBansNew |= metagame.RefreshShutOut();
        if (!areBansNew) return;
        const Local::ShutOut& shutOut = metagame.shutOut;
        for (auto& [playerId, session] : sessions) {
            if (shutOut.BanOf(playerId) || shutOut.BanOf(session->Address())) session->Close();
        }
        // A player without a connection may still be in a match.
        for (auto& [matchId, match] : metagame.lobby.matches) {
            for (auto& [playerId, address] : match.addresses) {
                if (shutOut.BanOf(playerId) || shutOut.BanOf(address)) metagame.lobby.leaveRoom(matchId, playerId);
            }
        }
        chat.SendAway([&](const std::string& playerId, const std::string& address) {
            return shutOut.BanOf(playerId) || shutOut.BanOf(address) || shutOut.ChatBanOf(playerId) ||
                   shutOut.ChatBanOf(address);
        });
        // This comes last, because it fails if the disk is full. Then all of this is tried again.
        for (auto& [playerId, session] : sessions) {
            if (metagame.TakeNoteOfChatBan(playerId, session->Address())) session->Close();
        }
        areBansNew = false;
    }
    /// Binds a connection to the player who has logged in on it. Closes the player's earlier connection, and logs out
    /// whoever used this one before.
    void BindToPlayer(Quenza::QuenzaSession& session, const std::string& playerId) {
        OnDisconnected(session);
        ClientOf(session).playerId = playerId;
        Quenza::QuenzaSession* before = std::exchange(sessions[playerId], &session);
        if (before) before->Kick();
        metagame.Return(playerId);
    }

    /// Returns the UDP port for the next match, or 0 if any port will do. Takes the ports in turn, so that a game that
    /// still sends to a match that is over doesn't disturb the next one.
    int ChooseMatchPort() {
        const int count = int(metagame.budget.Limits().matches);
        for (int i = 0; firstMatchPort != 0 && i < count; ++i) {
            const int port = firstMatchPort + matchPortsTaken++ % count;
            if (port <= UINT16_MAX && IsFreeUdpPort(port)) return port;
        }
        return 0;
    }

    /// Returns the address on which a match has to listen so that its answers come from the one that these players have
    /// called. Empty if the match should listen on all: the system chooses the right one by itself, or the players have
    /// called several.
    std::string AddressFor(const Local::Lobby::Invitations& invitations) const {
        std::set<std::string> called;
        bool answersRight = true;  // without choosing an address
        for (auto& [playerId, invitation] : invitations) {
            const auto session = sessions.find(playerId);
            if (session == sessions.end()) return {};
            called.insert(session->second->CalledAddress());
            answersRight &= Engine::OwnAddressTowards(session->second->Address()) == session->second->CalledAddress();
        }
        return called.size() == 1 && !answersRight ? *called.begin() : std::string();
    }

    /// Starts a match room and returns its UDP port. Returns 0 if that fails, or if there are too many.
    int OpenRoom(const std::string& matchId, const Local::Lobby::Invitations& invitations) {
        if (const size_t most = metagame.budget.Limits().matches; rooms.size() >= most) {
            WarnOfLimit(metagame.budget, "--matches", most,
                        "Players can't fly together, because there are too many matches");
            return 0;
        }
        auto ask = [this, matchId](const std::string& method, const std::string& bytes) {
            auto answer = std::make_shared<std::promise<std::string>>();
            world.Post([this, matchId, method, bytes, answer] {
                try {
                    answer->set_value(metagame.AnswerRoom(matchId, method, bytes));
                } catch (...) {
                    answer->set_exception(std::current_exception());
                }
            });
            wakeEvent.Signal();
            return answer->get_future();
        };
        try {
            constexpr float ForLoadingAndOvertime = 300;  // seconds
            auto room = std::make_unique<Local::MatchRoom>(
                Local::MatchRoom::Options{.content = content,
                                          .configuration = metagame.Content().forMatches,
                                          .patience = matchPatience,
                                          .timeout = metagame.Content().LongestMatch() + ForLoadingAndOvertime,
                                          .invitations = invitations,
                                          .address = AddressFor(invitations),
                                          .port = ChooseMatchPort()},
                ask);
            const int port = room->Port();
            if (port != 0) rooms[matchId] = std::move(room);
            return port;
        } catch (...) {
            Engine::LogCurrentException("opening a match room");
            return 0;
        }
    }
    /// Ends the matches whose rooms are closed. Throws while nothing can be stored. Then this is tried again.
    void EndMatchesWithoutRoom() {
        std::vector<std::string> ended;
        for (auto& [matchId, match] : metagame.lobby.matches) {
            if (!rooms.contains(matchId)) ended.push_back(matchId);
        }
        for (const std::string& matchId : ended) metagame.EndRoom(matchId);
    }
    /// The matches end in the next frame, so that requests which the rooms sent before their end are answered first.
    void CloseRooms() {
        const size_t closed = std::erase_if(rooms, [](auto& entry) { return entry.second->Done(); });
        if (closed > 0) ::malloc_trim(0);  // otherwise the process keeps the memory of the room's threads
    }

    Engine::World& world;
    const WakeEvent& wakeEvent;
    std::filesystem::path content;
    float matchPatience;
    const int firstMatchPort;
    int matchPortsTaken = 0;
    const std::vector<std::string> hosts;
    const std::string password;
    const std::string scheme;
    std::map<std::string, Quenza::QuenzaSession*> sessions;  // by player id
    std::chrono::steady_clock::time_point nextLook;
    /// True if the list of banned players has changed and not everybody in it is disconnected yet.
    bool areBansNew = false;
    Local::Metagame metagame;
    Local::ChatGuests guests;
    LocalChat chat;
    std::map<std::string, std::unique_ptr<Local::MatchRoom>> rooms;  // by match id
    std::array<Chore, 5> chores{Chore("while players look for matches", [this] { metagame.Update(); }),
                                Chore("in the chat", [this] { chat.Update(); }),
                                Chore("ending matches", [this] { EndMatchesWithoutRoom(); }),
                                Chore("closing match rooms", [this] { CloseRooms(); }),
                                Chore("reading the list of banned players", [this] { DisconnectBannedPlayers(); })};
};

/// Refuses all requests of a server that is under maintenance.
class ClosedFront : public Quenza::IQuenzaServerHandler {
public:
    void OnConnected(Quenza::QuenzaSession&, const Engine::Json&) override {}
    Quenza::QuenzaServerReply OnRequest(Quenza::QuenzaSession&, const Quenza::QuenzaServerRequest&) override {
        return {{}, Quenza::QuenzaError{Local::Codes::Maintenance, "The server is under maintenance", {}}};
    }
    void OnDisconnected(Quenza::QuenzaSession&) override {}
};

}  // namespace

class LocalServer::Thread {
public:
    explicit Thread(LocalServerOptions options) : thread([this, options] { Run(options); }) {}
    ~Thread() {
        stop = true;
        wakeEvent.Signal();
        thread.join();
    }

    struct Ports {
        uint16_t games, purchases;
    };
    std::promise<Ports> ports;

    /// Blocks until the server's thread has answered.
    Login FindLogin(const Login& known) {
        auto found = std::make_shared<std::promise<Login>>();
        world->Post([this, found, known] {
            try {
                Login login;
                front->GetMetagame().Change([&](Local::Request& request) { login = Local::FindLogin(request, known); });
                found->set_value(login);
            } catch (...) {
                found->set_exception(std::current_exception());
            }
        });
        wakeEvent.Signal();
        return found->get_future().get();
    }

private:
    void Run(const LocalServerOptions& options) {
        // This world is stepped by hand, so it uses the clock from the options and no time server.
        Engine::World world({.content = options.content, .data = Engine::NoFolder, .seed = options.seed});
        world.Time().SetWallClock(options.clock);
        world.SetSink(std::make_unique<Local::ServerLog>(options.limits));
        // Tells the operator which parts of the configuration are switched off because of mistakes.
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        Logger::SetLogLevel(Harrowen::Logging::LogLevel::Error);
        // Writing to a connection that the client has closed must fail, not end the program.
        sigset_t brokenPipe;
        sigemptyset(&brokenPipe);
        sigaddset(&brokenPipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
        if (options.isUnderMaintenance) return RunClosed(options, world);
        // This port is opened before the accounts and closed after them, so that a second server fails before it
        // touches them. If another host's accounts have replaced the file meanwhile, SQLite would apply the first
        // server's log to them. The handler runs only while this world is stepped, so `front` exists then.
        std::optional<Engine::HttpListener> purchases;
        std::optional<Front> front;
        std::optional<Quenza::QuenzaServer> server;
        std::optional<Engine::HttpListener> help;
        try {
            purchases.emplace("127.0.0.1", options.purchasePort, [&](const Engine::HttpCall& call) {
                return Local::TakePurchaseReport(front->GetMetagame(), options.purchaseKey, call);
            });
            front.emplace(options, world, wakeEvent);
            server.emplace(
                options.address, options.port, *front,
                Quenza::QuenzaServer::Options{.identity = options.identity, .mostClients = options.limits.players});
            if (options.help) {
                help.emplace(
                    options.address, options.helpPort,
                    [&](const Engine::HttpCall& call) { return Help(options, front->GetMetagame(), call); },
                    options.identity, LongestCallForHelp);
                const std::string url = front->UrlOf(help->Port());
                front->GetMetagame().PointToHelp(url);
                if (options.takesNoMoney) front->GetMetagame().PointToCashier(url);
            }
        } catch (...) {
            return ports.set_exception(std::current_exception());
        }
        WakeForRequests();
        this->world = &world;
        this->front = &*front;
        ports.set_value({server->Port(), purchases->Port()});
        auto before = std::chrono::steady_clock::now();
        const auto work = [&] {
            const auto now = std::chrono::steady_clock::now();
            world.RunFrame(std::chrono::duration<double>(now - std::exchange(before, now)).count());
            front->Update();
        };
        const auto turns = Engine::Turns::Current();
        while (!stop) {
            if (!turns->IsBusy()) front->Wait();
            work();
        }
        front->EndMatches();
        constexpr std::chrono::seconds Patience(5);
        for (const auto end = std::chrono::steady_clock::now() + Patience;
             front->HasMatches() && std::chrono::steady_clock::now() < end;) {
            front->Wait();
            work();
        }
        work();  // answers the last requests of the rooms
        try {
            front->CallOffMatches();
        } catch (...) {
            Engine::LogCurrentException("calling off matches");
        }
    }

    void RunClosed(const LocalServerOptions& options, Engine::World& world) {
        ClosedFront front;
        std::optional<Quenza::QuenzaServer> server;
        try {
            server.emplace(
                options.address, options.port, front,
                Quenza::QuenzaServer::Options{.identity = options.identity, .mostClients = options.limits.players});
        } catch (...) {
            return ports.set_exception(std::current_exception());
        }
        WakeForRequests();
        ports.set_value({server->Port(), 0});
        while (!stop) {
            wakeEvent.Wait({});
            world.RunFrame(0);
        }
    }
    /// Requests arrive on the network thread. Lets it wake this one.
    void WakeForRequests() {
        const auto network = Engine::NetworkThread::Current();
        network->Post([this, network = network.get()] { network->AfterWork([this] { wakeEvent.Signal(); }); });
    }

    const WakeEvent wakeEvent;
    // Set before `ports`; other threads use them only after that
    Engine::World* world = nullptr;
    Front* front = nullptr;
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

LocalServer::Login LocalServer::FindLogin(const Login& known) {
    return thread->FindLogin(known);
}

}  // namespace Stratolance
