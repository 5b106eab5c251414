/*
 * Tests whole connections over the loopback address, most of them between a server in a forked
 * process and a player in this one. The fixture starts the server, which reports its port through
 * a pipe; the test then makes a Phone and steps its world until a task or a condition is done.
 * Losing a side is played by killing its process. In these tests both sides simulate a bad link,
 * and the server's clock runs an hour ahead. The last two tests need no process and put server and
 * client into one world.
 */
#include <chrono>
#include <csignal>
#include <set>

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/net/Clock.h"
#include "match/net/MatchClient.h"
#include "match/net/Ping.h"
#include "match/net/Server.h"
#include "support/Await.h"
#include "support/TemporaryFolder.h"

using namespace Stratolance::Match;

namespace {
constexpr int64_t ServerAhead = 3'600'000;  // Milliseconds by which the server's wall clock is ahead of the player's.
constexpr Engine::LinkConditions BadLink{.loss = 0.1f, .delay = 20, .jitter = 10, .reordering = 0.1f};

/// Makes a match's network object, with the same components as in the game's scenes.
Engine::Entity& MakeNetwork(Engine::World& world, Engine::Json transport, const Engine::Json& more) {
    // Changes only this function's own copy, and gives all networks of these tests the same
    // timeout for a silent peer.
    transport["disconnectTimeout"] = 1000;
    Engine::Json components{transport, {{"type", "Router"}, {"transport", ""}}};
    for (auto& component : more) components.push_back(component);
    return Engine::MakeEntity({{"name", "Network"}, {"components", components}}, world.GetScenes().Active(), nullptr,
                              "test");
}

/// Runs a match server for one player. It starts the match when the first player is ready, sends an event with the
/// number of each tick, and reports how many players it has lost.
void RunServer(const std::function<void(int)>& tellPort) {
    Engine::World world({.realTime = true});
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow().AddMilliseconds(ServerAhead); });
    Engine::Entity& network = MakeNetwork(world, {{"type", "Server"}}, {{{"type", "PingServer"}, {"router", ""}}});
    Server& server = *network.Get<Server>();
    Router& router = *network.Get<Router>();
    server.SetPort(0);
    server.Initialize(Engine::ThreadPriority::Normal, 1);
    server.Simulate(BadLink);
    // Comes after Initialize, because port 0 is only then replaced by a real one. RunProcess waits
    // for this number.
    tellPort(server.Port());

    Clock* clock = nullptr;
    Engine::Subscriptions subscriptions;
    int events = 0, lost = 0;
    subscriptions += router.OnPeerDisconnected.Subscribe([&](auto&&...) { ++lost; });
    subscriptions += router.RegisterRoute<ReadyArgs>("ready", [&](const Peer& peer, int, const ReadyArgs& args) {
        if (args.playerId != "Ann" || args.matchId != "m1") return peer.Disconnect();
        clock = &Engine::Entity::Create("Clock").Add<Clock>();
        // This is a time of the server's own clock, an hour ahead of the player's, who has to
        // convert it.
        clock->SetStartUnixTime(NetTime::UnixTime());
        // Numbers the OnTick events from 0 without gaps. A late frame covers several ticks but
        // sends one number, so the numbers can fall behind the ticks.
        subscriptions += clock->OnTick.Subscribe([&](int) { router.SendEvent("event", Int(events++)); });
        router.SendEvent("start", Long(clock->StartUnixTime()));
    });
    subscriptions += router.RegisterRoute("lost?", [&](const Peer& peer, int) { peer.SendEvent("lost", Int(lost)); });
    // Keeps the process here until it is killed, and with it the local variables that the handlers
    // refer to.
    world.Run();
}

/// The player's side of the connection. Runs in the test's own process.
struct Phone {
    // The order of the members matters: the network is made in this world, and match and router
    // are looked up in the network.
    Engine::World world{{.realTime = true}};
    Engine::Entity& network =
        MakeNetwork(world, {{"type", "Client"}, {"maxConnectAttempts", 4}, {"reconnectDelay", 200}},
                    {{{"type", "MatchClient"}, {"client", ""}, {"router", ""}},
                     {{"type", "PingController"}, {"router", ""}, {"timeInterval", 0.05}}});
    MatchClient& match = *network.Get<MatchClient>();
    Router& router = *network.Get<Router>();

    Phone() {
        match.Initialize(0, Engine::ThreadPriority::Normal);
        network.Get<Client>()->Simulate(BadLink);
    }
    // Runs frames until the condition holds, or gives up and reports the caller's place. Await
    // hands its own caller's place on to it.
    void Run(std::function<bool()> until, Support::Place place = Support::Place::current()) {
        if (!Support::StepUntil([this] { world.RunFrame(); }, until)) Support::GiveUp(place);
    }
    template <class T>
    decltype(auto) Await(const Engine::Task<T>& task, Support::Place place = Support::Place::current()) {
        Run([&] { return task.Done(); }, place);
        return task.Result();
    }
};

/// Servers run in processes of their own. They must be forked before this process creates a world, because the threads
/// of a world don't survive a fork.
struct MatchConnection : testing::Test {
    const Support::TemporaryFolder filesOfProcesses;
    std::vector<pid_t> processes;
    // Declared last, because its initializer calls RunProcess, which already uses the folder and
    // the list above.
    const int port;

    MatchConnection() : port(RunProcess(RunServer)) {}
    // Runs before the members are destroyed, so no process is left to write to the folder when it
    // is deleted.
    ~MatchConnection() override {
        while (!processes.empty()) KillNewest();
    }
    /// Runs the work in a new process. Returns the first number that it reports.
    template <class Work>
    int RunProcess(Work work) {
        int ends[2], told = -1;
        if (pipe(ends) < 0) throw std::runtime_error("no pipe");
        // The parent gets the id of the new process and the child gets 0, so the else branch is
        // the child's whole life.
        if (pid_t id = fork()) {
            processes.push_back(id);
        } else {
            setenv("TMPDIR", filesOfProcesses.path.c_str(), 1);  // a killed process doesn't delete its files
            work([&](int value) { EXPECT_EQ(write(ends[1], &value, sizeof(value)), ssize_t(sizeof(value))); });
            // Leaves without running the destructors and exit handlers copied from the test
            // process, and without returning into the test.
            _exit(0);
        }
        // Blocks until the child has written its number, so a server is ready for connections when
        // RunProcess returns.
        EXPECT_EQ(read(ends[0], &told, sizeof(told)), ssize_t(sizeof(told)));
        close(ends[0]);
        close(ends[1]);
        return told;
    }
    void KillNewest() {
        // SIGKILL leaves the process no chance to say goodbye, so the other side can only notice
        // the loss by its timeout. Needs at least one process in the list.
        kill(processes.back(), SIGKILL);
        waitpid(processes.back(), nullptr, 0);
        processes.pop_back();
    }
};
}  // namespace

TEST_F(MatchConnection, BothSidesAgreeOnTheClockAndReceiveEveryEvent) {
    Phone phone;
    phone.Await(phone.match.Connect("127.0.0.1", port));
    phone.Await(phone.network.Get<PingController>()->RequireSamples(10));
    EXPECT_NEAR(double(NetTime::Now().skew), double(ServerAhead), 25);
    // Both sides simulate a delay of 20, which makes 2 * 20 = 40 for the way there and back.
    EXPECT_GT(NetTime::Now().rtt, 40);

    std::multiset<int> numbers;
    std::vector<int> delays;
    auto subscription = phone.router.RegisterRoute<Int>("event", [&](const Peer&, int tick, const Int& number) {
        numbers.insert(number);
        if (NetTime::Now().tick > 0) delays.push_back(NetTime::Now().tick - tick);
    });
    // Kept in a variable because a new Clock sets the skew in NetTime back to 0.
    const int64_t skew = NetTime::Now().skew;
    const int64_t start = phone.Await(phone.match.Ready("Ann", "m1"));
    Clock& clock = Engine::Entity::Create("Clock").Add<Clock>();
    // Converts the start to the player's clock by taking off the measured hour. Without this, the
    // two tick counts would be about 144,000 apart.
    clock.SetStartUnixTime(start - skew);
    // Counts the numbers below 80 including repeated ones, which a multiset keeps. If one arrived
    // twice, 80 would be reached with fewer different numbers, and the check of the set's size
    // would fail.
    auto first80 = [&] { return std::distance(numbers.begin(), numbers.lower_bound(80)); };
    phone.Run([&] { return first80() >= 80; });
    EXPECT_EQ(std::set(numbers.begin(), numbers.lower_bound(80)).size(), 80u);
    // The transfer takes a tick or two. On a busy machine, either clock may be late by some more.
    EXPECT_THAT(*std::ranges::min_element(delays), testing::AllOf(testing::Ge(-15), testing::Le(15)));
}

TEST_F(MatchConnection, AClientNoticesThatTheServerIsGone) {
    Phone phone;
    phone.Await(phone.match.Connect("127.0.0.1", port));
    // Thrown by the call itself, not by the task, since the client is still connected.
    EXPECT_THROW(phone.match.Connect("127.0.0.1", port), std::logic_error);
    std::optional<Engine::DisconnectReason> reason;
    auto subscription = phone.match.OnDisconnected.Subscribe([&](auto& info) { reason = info.reason; });
    KillNewest();
    phone.Run([&] { return reason.has_value(); });
    EXPECT_EQ(reason, Engine::DisconnectReason::Timeout);
    // A logic_error would fail this check, so it also shows that the client no longer takes itself
    // for connected.
    EXPECT_THROW(phone.Await(phone.match.Connect("127.0.0.1", port)), std::runtime_error);
}

TEST_F(MatchConnection, AServerGivesTheSeatOfALostPlayerToTheNext) {
    // The first player also needs its own process, started before this one makes a Phone. It
    // reports only after connecting, so the single seat is taken when RunProcess returns.
    RunProcess([this](auto tell) {
        Phone first;
        first.Await(first.match.Connect("127.0.0.1", port));
        tell(0);
        first.world.Run();
    });
    Phone phone;
    auto connect = [&] {
        try {
            phone.Await(phone.match.Connect("127.0.0.1", port));
            return true;
        } catch (const std::runtime_error&) {
            return false;
        }
    };
    EXPECT_FALSE(connect());
    // Kills the first player, who was started after the server.
    KillNewest();
    // The server frees the seat only when it notices the loss, so the first attempts may still be
    // refused.
    for (int attempt = 0; attempt < 50 && !connect(); ++attempt) {
    }
    int lost = 0;
    auto subscription =
        phone.router.RegisterRoute<Int>("lost", [&](const Peer&, int, const Int& count) { lost = count; });
    phone.router.SendEvent("lost?");
    // Exactly 1: the refused attempts must not count as lost players.
    phone.Run([&] { return lost == 1; });
}

TEST(MatchServer, ResettingForTheNextMatchDropsPlayersSilently) {
    Engine::World world;
    Server& server = *MakeNetwork(world, {{"type", "Server"}}, Engine::Json::array()).Get<Server>();
    Client& client = *MakeNetwork(world, {{"type", "Client"}}, Engine::Json::array()).Get<Client>();
    server.SetPort(0);
    server.Initialize(Engine::ThreadPriority::Normal, 6);
    client.Initialize(0, Engine::ThreadPriority::Normal);
    Support::Await(world, client.Connect("127.0.0.1", server.Port()));

    std::optional<Engine::DisconnectReason> reason;
    auto subscription = client.OnPeerDisconnected.Subscribe([&](auto&, auto& info) { reason = info.reason; });
    // Asks for the port that the server already has, instead of any free one.
    server.SetPort(server.Port());
    server.Initialize(Engine::ThreadPriority::Normal, 6);
    Support::RunUntil(world, [&] { return reason.has_value(); });
    // The client isn't told about the reset and finds out by the silence.
    EXPECT_EQ(reason, Engine::DisconnectReason::Timeout);
    Support::Await(world, client.Connect("127.0.0.1", server.Port()));
}

TEST(MatchClient, ANewConnectionAttemptReplacesTheOldOne) {
    Engine::World world;
    Server& server = *MakeNetwork(world, {{"type", "Server"}}, Engine::Json::array()).Get<Server>();
    Client& client = *MakeNetwork(world, {{"type", "Client"}}, Engine::Json::array()).Get<Client>();
    server.SetPort(0);
    server.Initialize(Engine::ThreadPriority::Normal, 6);
    client.Initialize(0, Engine::ThreadPriority::Normal);
    auto toNobody = client.Connect("127.0.0.1", 9);
    // A different address ends the attempt before it, whose task then fails. Asking for the same
    // address again is no conflict, and both tasks succeed.
    auto first = client.Connect("127.0.0.1", server.Port()), same = client.Connect("127.0.0.1", server.Port());
    EXPECT_THROW(Support::Await(world, toNobody), std::runtime_error);
    Support::Await(world, first);
    Support::Await(world, same);

    client.Initialize(0, Engine::ThreadPriority::Normal);
    auto abandoned = client.Connect("127.0.0.1", 9);
    // Initializing also ends a pending attempt: its task has to fail instead of staying open, and
    // the client can connect again afterwards.
    client.Initialize(0, Engine::ThreadPriority::Normal);
    EXPECT_THROW(Support::Await(world, abandoned), std::runtime_error);
    Support::Await(world, client.Connect("127.0.0.1", server.Port()));
}
