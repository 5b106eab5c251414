/*
 * Takes a match server room through its states, from Idle over Preparing, Ready, Initializing and
 * Running to Unloading and back to Idle. The phones of the tests join over the network, while
 * Answer plays the metagame server in the same process and writes down each call. SimpleMatch
 * stands in for the scenes, so what counts is who is admitted, when the match starts and ends, and
 * what the scheduler hears. Simulated time moves only when a test runs frames, so time limits are
 * tested by the length of these frames.
 */
#include <thread>

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "libs/clock/AppDateTime.h"
#include "match/net/Invitation.h"
#include "match/server/RoomTest.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/consume_energy.pb.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;

namespace {

/// Replaces the real match in these tests.
struct SimpleMatch : Engine::Component {
    // Shared by all instances, so it shows how many scenes with this component are alive. It must
    // be back at 0 after unloading.
    static inline int running = 0;
    void OnCreate() override { ++running; }
    void OnDestroy() override { --running; }
};

/// A proxy on another address of this machine. To the server, its clients come from that address.
class OtherAddress {
public:
    explicit OtherAddress(int serverPort) : front(Open("127.0.0.1")), back(Open("127.0.0.9")) {
        sockaddr_in server = Address("127.0.0.1", serverPort);
        ::connect(back, reinterpret_cast<sockaddr*>(&server), sizeof server);
    }
    ~OtherAddress() {
        // Assigning an empty thread asks the old one to stop and joins it. Without this, Relay
        // could still use the sockets while they are being closed. The wait is short, because poll
        // returns after 10 ms at the latest.
        relay = {};
        ::close(front);
        ::close(back);
    }
    int Port() const {
        // Open binds to port 0, so only the system knows which port it has chosen.
        sockaddr_in own{};
        socklen_t length = sizeof own;
        ::getsockname(front, reinterpret_cast<sockaddr*>(&own), &length);
        return ntohs(own.sin_port);
    }

private:
    static sockaddr_in Address(const char* host, int port) {
        sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port))};
        ::inet_pton(AF_INET, host, &address.sin_addr);
        return address;
    }
    static int Open(const char* host) {
        const int file = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        sockaddr_in own = Address(host, 0);
        ::bind(file, reinterpret_cast<sockaddr*>(&own), sizeof own);
        return file;
    }
    void Relay(std::stop_token stop) const {
        char datagram[4096];
        while (!stop.stop_requested()) {
            // The timeout lets the loop notice a request to stop even if no datagram arrives.
            pollfd files[] = {{front, POLLIN, 0}, {back, POLLIN, 0}};
            ::poll(files, 2, 10);
            sockaddr_in client{};
            socklen_t length = sizeof client;
            if (files[0].revents) {
                // The sender's address is needed for the way back: connecting the front socket to
                // it lets the other branch answer with a plain send. From then on the socket
                // accepts datagrams from this client alone, so each proxy serves one phone.
                ssize_t size =
                    ::recvfrom(front, datagram, sizeof datagram, 0, reinterpret_cast<sockaddr*>(&client), &length);
                ::connect(front, reinterpret_cast<sockaddr*>(&client), length);
                if (size >= 0) ::send(back, datagram, size_t(size), 0);
            }
            if (files[1].revents) {
                // The constructor has connected this socket to the server, so nothing from
                // elsewhere arrives here.
                ssize_t size = ::recv(back, datagram, sizeof datagram, 0);
                if (size >= 0) ::send(front, datagram, size_t(size), 0);
            }
        }
    }

    const int front, back;
    // Declared after the sockets because members are initialized in this order, and the thread
    // uses both as soon as it starts.
    std::jthread relay{[this](std::stop_token stop) { Relay(stop); }};
};

// Offers match m1 for Ann and Ben on a small simulated server. Tests change the description, the
// settings or the failure fields before the step that reads them.
struct MatchServerTest : RoomTest {
    // One entry for each call to the metagame server, in order, with the match or the players that
    // it names.
    std::vector<std::string> calls;
    protos::GetMatchInfoResponse description;
    Engine::TaskSource<std::string> reply;  // The answer to getMatchInfo, if the test wants to give it later.
    bool replyAtOnce = true;
    bool isAway = false;               // If true, "getMatchInfo" calls can't be delivered.
    std::exception_ptr energyFailure;  // The error for the next "consumeEnergy" call.

    MatchServerTest() {
        // The room gets its configuration from this description, so real content is put into it.
        const ContentConfiguration content;
        description.set_config(Engine::JsonText(content.Metagame()));
        *description.mutable_client_config() = content.ClientConfig();
        description.mutable_match_info()->set_environment_key("desert");
        description.mutable_match_info()->set_gamemode_key("payload");
        // The player without an ID never joins. The room doesn't wait for it, but it keeps its
        // place in the list, so Ben has index 2.
        for (const char* id : {"Ann", "", "Ben"}) {
            auto& player = *description.mutable_match_info()->add_players();
            player.set_id(id);
            player.set_name(std::string(id) + " B.");
            player.set_aircraft_id("dart");
        }
        // Only Ben pays, so the expected call is "consumeEnergy Ben".
        description.mutable_match_info()->mutable_players(2)->set_consume_energy(true);

        // A match needs two scenes, its own and that of the map. Each gets one SimpleMatch, so a
        // running match counts 2.
        for (const char* name : {MatchServer::MatchSceneName, "environments/DesertServer"}) {
            world.GetScenes().Define(
                name, [](Engine::Scene& scene) { Engine::Entity::Create("Match", scene).Add<SimpleMatch>(); });
        }
        world.RunFrame(0);
    }
    Engine::Task<std::string> Answer(const std::string& method, const std::string& bytes) override {
        if (method == "getMatchInfo") {
            calls.push_back("getMatchInfo " + Protocol::Decode<protos::GetMatchInfoArgs>(bytes)->match_id());
            if (isAway) throw NQuenza::NotDelivered("nobody is there");
            // Without an immediate reply, the task stays open until the test completes it, which
            // holds the room in Preparing.
            return replyAtOnce ? Reply(description) : reply.GetTask();
        }
        auto args = Protocol::Decode<protos::ConsumeEnergyArgs>(bytes);
        calls.push_back("consumeEnergy " + Engine::Join(args->player_ids(), ","));
        // The exchange clears the field, so one stored error fails one call and later calls
        // succeed.
        if (auto failure = std::exchange(energyFailure, nullptr)) std::rethrow_exception(failure);
        return Reply(protos::Response());
    }

    void Start() {
        // The first report to the scheduler shows that the room is up and can be joined.
        Support::RunUntil(world, [&] { return !Statuses().empty(); });
    }
    // A refusal is visible to the phone only as a lost connection.
    void ExpectRefused(Phone& phone) {
        Support::RunUntil(world, [&] { return !phone.connected; });
    }
    /// Both players have joined and the match is running.
    void StartMatch() {
        Start();
        Join("Ann");
        Join("Ben");
        WaitFor(State::Running);
    }
};

TEST_F(MatchServerTest, StartsTheMatchWhenEveryoneHasJoined) {
    Start();
    Phone& ann = Join("Ann");
    // The first player is enough for Ready. The match itself waits for Ben or for the end of the
    // tolerance.
    WaitFor(State::Ready);
    world.RunFrame(1);
    EXPECT_EQ(room->RoomState(), State::Ready);
    int64_t before = NetTime::UnixTime();
    Phone& ben = Join("Ben");
    WaitFor(State::Running);
    int64_t start = Support::Await(world, ann.start);
    EXPECT_EQ(Support::Await(world, ben.start), start);
    // Both phones must get the same start time, about 8 s ahead in milliseconds, with 1 s to spare
    // on either side.
    EXPECT_NEAR(double(start), double(before + 8000), 1000);
    EXPECT_THAT(calls, ElementsAre("getMatchInfo m1", "consumeEnergy Ben"));
    auto& peers = ServerData::Current().peers;
    ASSERT_EQ(peers.size(), 3u);
    EXPECT_TRUE(peers[0] && !peers[1] && peers[2]);
    EXPECT_EQ(SimpleMatch::running, 2);
    // Ann is already playing, so a second connection in her name is turned away.
    ExpectRefused(Join("Ann"));
}

TEST_F(MatchServerTest, CreatesTheMapBeforeTheMatch) {
    Engine::TaskSource<> making;
    std::string made;
    // The returned task stays open until making.Complete(), so the test decides how long the map
    // takes.
    room->preload = [&](const std::string& map) {
        made = map;
        return making.GetTask();
    };
    Start();
    Join("Ann");
    Join("Ben");
    Support::RunUntil(world, [&] { return !made.empty(); });
    world.RunFrame(1);
    // Everyone has joined, yet the match must not run before its map exists.
    EXPECT_EQ(room->RoomState(), State::Initializing);
    making.Complete();
    WaitFor(State::Running);
    EXPECT_EQ(made, "desert");
}

TEST_F(MatchServerTest, StartsWithoutPlayersWhoDoNotJoin) {
    Start();
    Phone& ann = Join("Ann");
    WaitFor(State::Ready);
    // 4.5 s are within the tolerance of 5 s. The next 0.6 s make it 5.1 s, and the match is set up
    // without Ben.
    world.RunFrame(4.5);
    EXPECT_EQ(room->RoomState(), State::Ready);
    world.RunFrame(0.6);
    EXPECT_EQ(room->RoomState(), State::Initializing);
    Support::Await(world, ann.start);
    // Ben's place stays empty, and he can't take it later.
    EXPECT_FALSE(ServerData::Current().peers[2]);
    ExpectRefused(Join("Ben"));
}

TEST_F(MatchServerTest, AdmitsOnlyItsPlayersAndEachOnce) {
    replyAtOnce = false;
    Start();
    // This phone connects but never says who it is.
    Phone& silent = Connect();
    Phone& ann = Join("Ann");
    Phone& stranger = Join("Eve");
    WaitFor(State::Preparing);
    // Two refusals don't need the list of players: a name that is already waiting, and a ticket
    // for another match.
    ExpectRefused(Join("Ann"));
    ExpectRefused(Join("Ben", "m2"));
    EXPECT_TRUE(stranger.connected);  // The list of players hasn't arrived yet, so nobody is refused.
    reply.Complete(Protocol::Encode(description));
    ExpectRefused(stranger);
    ExpectRefused(Join("Eve"));
    ExpectRefused(Join("Ann"));
    // The next frame lasts 15 s. With the usual tolerance it would also start the match, but here
    // it should only end the silent connection.
    settings.readyTolerance = 100;
    EXPECT_TRUE(silent.connected);
    world.RunFrame(15);
    ExpectRefused(silent);
    EXPECT_TRUE(ann.connected);
    EXPECT_EQ(room->RoomState(), State::Ready);
}

TEST_F(MatchServerTest, StrangersCannotKeepPlayersOut) {
    Start();
    // The first invented ticket costs one question to the metagame server. The second is refused
    // without one, as the calls at the end show.
    ExpectRefused(Join("Eve", "invented"));
    ExpectRefused(Join("Eve", "another"));
    // Silent connections from this address use up the whole limit. Ann comes from another address
    // and must still get in.
    for (int i = 0; i < settings.netManagerMaxConnectedPeers; ++i) Connect();
    OtherAddress elsewhere(server->Port());
    phones.push_back(std::make_unique<Phone>(world, elsewhere.Port()));
    phones.back()->match.Ready("Ann", "m1");
    WaitFor(State::Ready);
    EXPECT_THAT(room->PlayerIds(), ElementsAre("Ann"));
    EXPECT_THAT(calls, ElementsAre("getMatchInfo invented", "getMatchInfo m1"));
}

TEST_F(MatchServerTest, CanBeUsedAgainAfterTheLastPlayerHasLeft) {
    StartMatch();
    phones[0]->match.Disconnect();
    // One player is left, so the match goes on.
    world.RunFrame(1);
    EXPECT_EQ(room->RoomState(), State::Running);
    phones[1]->match.Disconnect();
    WaitFor(State::Unloading);
    Support::RunUntil(world, [] { return SimpleMatch::running == 0; });
    // The room stays in Unloading for about 30 s, although the scenes are gone long before.
    world.RunFor(29.9);
    EXPECT_EQ(room->RoomState(), State::Unloading);
    WaitFor(State::Idle);
    Support::RunUntil(world, [&] { return Statuses().size() == 3; });
    EXPECT_THAT(Statuses(), ElementsAre("resyncRoom", "startMatch", "resyncRoom"));
    // The old phones belong to the finished match. The next ones join with a new ticket.
    phones.clear();
    Join("Ann", "m2");
    Join("Ben", "m2");
    WaitFor(State::Running);
    // The first match made calls 0 and 1, getMatchInfo and consumeEnergy, so the second one begins
    // at index 2.
    EXPECT_EQ(calls[2], "getMatchInfo m2");
}

TEST_F(MatchServerTest, RemovedPlayersCannotReturn) {
    Start();
    Phone& ann = Join("Ann");
    WaitFor(State::Ready);
    room->SendAway("Ann");
    ExpectRefused(ann);
    ExpectRefused(Join("Ann"));
    Join("Ben");
    Support::RunUntil(world, [&] { return !room->PlayerIds().empty(); });
    // Ann was sent away and can't come back, so the match starts with Ben alone once the tolerance
    // has passed.
    world.RunFrame(settings.readyTolerance);
    WaitFor(State::Running);
    // Sending away the last player ends the match just as if he had left.
    room->SendAway("Ben");
    WaitFor(State::Unloading);
}

TEST_F(MatchServerTest, EndsAMatchThatTakesTooLong) {
    StartMatch();
    // Spares the test the delay between Unloading and Idle.
    settings.delayToSetReady = 0;
    // The limit is 600 s: after 599 s the match still runs, and one more second ends it and
    // disconnects both players.
    world.RunFrame(599);
    EXPECT_EQ(room->RoomState(), State::Running);
    world.RunFrame(1);
    ExpectRefused(*phones[0]);
    ExpectRefused(*phones[1]);
    WaitFor(State::Idle);
}

TEST_F(MatchServerTest, MatchesCanLastForeverWithoutALimit) {
    // Zero switches the limit off, so even 10000 s don't end the match.
    settings.matchTimeout = 0;
    StartMatch();
    world.RunFrame(10000);
    world.RunFrame(1);
    EXPECT_EQ(room->RoomState(), State::Running);
}

/// This also holds for a room that has been asked to close.
TEST_F(MatchServerTest, SettlesAMatchThatTakesTooLongBeforeClosing) {
    StartMatch();
    int settled = 0;
    // True for the first call and false for later ones. The room has to call it at least once
    // before it quits.
    ServerData::Current().settle = [&] { return ++settled == 1; };
    room->Get<StatusForwarder>()->OnTerminate();
    world.RunFrame(600);
    Support::RunUntil(world, [&] { return world.Quitting(); });
    EXPECT_GE(settled, 1);
}

TEST_F(MatchServerTest, UnloadsIfEveryoneLeftWhileLoading) {
    Start();
    settings.delayToSetReady = 0;
    settings.matchTimeout = 0.001f;  // With this limit, loading has already taken too long.
    Phone& ann = Join("Ann");
    Join("Ben");
    ExpectRefused(ann);
    WaitFor(State::Idle);
    EXPECT_EQ(SimpleMatch::running, 0);
    // Ann was disconnected before any start time was sent, so her task stays open.
    EXPECT_FALSE(ann.start.Done());
}

TEST_F(MatchServerTest, GivesUpIfTheMatchDescriptionCannotBeFetched) {
    Start();
    // The first text isn't JSON at all. The second can be parsed, but it has a number for "Maps".
    for (const char* config : {"{broken", R"({"Environments": {"Maps": 5}})"}) {
        description.set_config(config);
        Phone& ann = Join("Ann");
        ExpectRefused(ann);
        WaitFor(State::Idle);
    }
}

TEST_F(MatchServerTest, CancelsTheMatchIfNoMetagameServerAnswers) {
    isAway = true;
    Start();
    ExpectRefused(Join("Ann"));
    // The room asks once and gives up instead of repeating the call.
    EXPECT_THAT(calls, ElementsAre("getMatchInfo m1"));
    isAway = false;
    Join("Ann");  // The failed attempt doesn't count against Ann.
    WaitFor(State::Ready);
}

TEST_F(MatchServerTest, RefusesAnUnplayableMatchBeforeAnybodyPays) {
    Start();
    const protos::MatchInfo playable = description.match_info();
    protos::MatchInfo& match = *description.mutable_match_info();
    for (auto spoil : std::initializer_list<void (*)(protos::MatchInfo&)>{
             [](auto& info) { info.set_gamemode_key("chess"); }, [](auto& info) { info.set_environment_key("moon"); },
             [](auto& info) { info.mutable_players(1)->set_aircraft_id("kite"); }}) {
        // The assignment restores the valid match before each change, so every round has exactly
        // one error. The last one concerns the player without an ID, whose aircraft is checked
        // too.
        spoil(match = playable);
        ExpectRefused(Join("Ann"));
        EXPECT_EQ(room->RoomState(), State::Idle);
        world.RunFrame(6);  // After this time, the server accepts Ann again.
    }
    // There is no "consumeEnergy" among the calls: the check comes before the payment.
    EXPECT_THAT(calls, ElementsAre("getMatchInfo m1", "getMatchInfo m1", "getMatchInfo m1"));
}

TEST_F(MatchServerTest, IsAvailableOnlyWhileItReachesAMetagameServer) {
    Start();
    QuenzaServer& metagame = *room->Get<QuenzaServer>();
    metagame.UseLocalMetagame({});  // No metagame server answers at this address.
    Support::RunUntil(world, [&] { return Statuses().size() == 2; });
    world.RunFrame(60);
    // The method name is ignored: whatever the room asks, it gets the answer to "getMatchInfo",
    // which is enough to show that somebody is there.
    metagame.UseLocalMetagame([this](std::string, std::string bytes) { return Answer("getMatchInfo", bytes); });
    Support::RunUntil(world, [&] { return Statuses().size() == 3; });
    // "startMatch" marks the room as occupied, which keeps it from being offered while it can't
    // fetch matches. The second "resyncRoom" offers it again.
    EXPECT_THAT(Statuses(), ElementsAre("resyncRoom", "startMatch", "resyncRoom"));
}

TEST_F(MatchServerTest, LogsTheCourseOfItsMatches) {
    Logger::SetLogLevel(Harrowen::Logging::LogLevel::Information);
    testing::internal::CaptureStdout();
    StartMatch();
    ExpectRefused(Join("Eve"));
    phones[0]->match.Disconnect();
    phones[1]->match.Disconnect();
    WaitFor(State::Unloading);
    const std::string log = testing::internal::GetCapturedStdout();
    for (const char* line : {"Match m1: Ann asks for it", "Match m1: is payload on desert for 2 players",
                             "Match m1: begins with Ann, Ben", "Match m1: refuses Eve", "Match m1: is over after"}) {
        EXPECT_THAT(log, testing::HasSubstr(line));
    }
}

TEST_F(MatchServerTest, ReportsHowItsLastMatchEnds) {
    Logger::SetLogLevel(Harrowen::Logging::LogLevel::Information);
    testing::internal::CaptureStdout();
    StartMatch();
    room->Get<StatusForwarder>()->OnTerminate();
    phones[0]->match.Disconnect();
    phones[1]->match.Disconnect();
    Support::RunUntil(world, [&] { return world.Quitting(); });
    auto* status = room->Get<StatusForwarder>();
    // The metadata must still be available after the room has been disabled, because the scheduler
    // gets a last report at the end.
    room->SetEnabled(false);
    EXPECT_EQ(status->metadata()["port"], server->Port()) << "the last report to the scheduler";
    room->Owner().Destroy();
    // This frame carries out the requested destruction, so its log lines are captured as well.
    world.RunFrame(0);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::ContainsRegex("Match m1: is over after [0-9]+ s: it has no result"));
}

TEST_F(MatchServerTest, PlaysOnIfTheEnergyCannotBeConsumed) {
    // This error means that the server answered but couldn't do it. The match was already under
    // way, so it continues, and the call isn't repeated.
    energyFailure = std::make_exception_ptr(NQuenza::NotDone("the database is away"));
    StartMatch();
    world.RunFor(5);
    EXPECT_EQ(room->RoomState(), State::Running);
    EXPECT_THAT(calls, ElementsAre("getMatchInfo m1", "consumeEnergy Ben"));
}

TEST_F(MatchServerTest, ClosesWhenRequested) {
    // Players join with the part after the slash, so the room has to find the match by either
    // ticket.
    room->invitations = {{"Ann", "key/hers"}, {"Ben", "key/his"}};
    Start();
    Join("Ann", "hers");
    Join("Ben", "his");
    WaitFor(State::Running);
    std::vector<std::string> told(2);
    Engine::Subscriptions routes;
    for (size_t i : {0, 1}) {
        // Appending shows repeated messages too: a second one to Ann would give "hershers".
        routes += phones[i]->router.RegisterRoute<String>(
            "forceDisconnect", [&told, i](const Peer&, int, const String& match) { told[i] += match; });
    }
    room->Get<StatusForwarder>()->OnTerminate();
    Support::RunUntil(world, [&] { return !told[0].empty() && !told[1].empty(); });
    // Each player receives only their own ticket, which lets them in again.
    EXPECT_THAT(told, ElementsAre("hers", "his"));
    phones[0]->match.Disconnect();
    // A request to close doesn't cut the match short: the room waits until the last player has
    // left.
    world.RunFrame(100);
    EXPECT_FALSE(world.Quitting());
    phones[1]->match.Disconnect();
    Support::RunUntil(world, [&] { return world.Quitting(); });
}

TEST_F(MatchServerTest, ClosesAfterBeingIdleForAWhile) {
    Start();
    room->Get<StatusForwarder>()->OnTerminate();
    // An idle room closes 60 s after the request, so 59 s are too few and one more is enough.
    world.RunFrame(59);
    EXPECT_FALSE(world.Quitting());
    world.RunFrame(1);
    EXPECT_TRUE(world.Quitting());
}

TEST_F(MatchServerTest, ClosesIfItHangs) {
    settings.hangingDetectionEnabled = settings.hangingTerminationEnabled = true;
    settings.hangingDetectionTime = 50;
    replyAtOnce = false;
    Start();
    world.RunFrame(51);
    EXPECT_FALSE(world.Quitting());  // An idle room doesn't count as hanging.
    Join("Ann");
    WaitFor(State::Preparing);
    // The answer never comes, so the room is stuck in Preparing. 49 s are below the limit of 50 s,
    // and 51 s exceed it and count as a failure.
    world.RunFrame(49);
    EXPECT_FALSE(world.Quitting());
    world.RunFrame(2);
    EXPECT_TRUE(world.Quitting() && room->HasFailed());
}

TEST_F(MatchServerTest, ClosesAfterItsLastMatch) {
    settings.matchesLimitEnabled = true;
    settings.maxAmountOfMatches = 1;
    StartMatch();
    phones[0]->match.Disconnect();
    phones[1]->match.Disconnect();
    WaitFor(State::Unloading);
    // Just longer than the 30 s of unloading, after which the room would otherwise be Idle again.
    world.RunFor(31);
    EXPECT_TRUE(world.Quitting());
}

TEST(MatchServerClock, TrustsTheMachine) {
    Engine::World world({.content = "content", .realTime = true});
    Engine::DateTime now(2030, 5, 1);
    // The clock reads the variable by reference, so changing it below moves the time of the
    // machine.
    world.Time().SetWallClock([&] { return now; });
    // Builds the room from the first entity of the real start scene, so its own components set up
    // the clock.
    const Engine::Json room = Engine::ContentJson("scenes/Scenes/Server/StartScene")["entities"][0];
    Engine::MakeEntity(room, world.GetScenes().Active(), nullptr, "test");
    for (int day = 0; day < 2; ++day) {
        EXPECT_EQ(AppDateTime::UtcNow(), now) << "events begin and end while a room runs";
        now = now.AddDays(1);
    }
}

}  // namespace
