/*
 * Checks the connection that the game uses: it authenticates, connects with the account in the
 * handshake, sends queued requests in order and reconnects after a loss. The tests run against a
 * scripted local server and a login task that they control, so they can interrupt a connection in
 * different phases. Connect yields an optional error, which is why success is checked with
 * EXPECT_FALSE. Several tests reuse the same connection after a failure, because it has to remain
 * usable.
 */
#include "platform/services/metagameconnection/MetagameConnection.h"

#include <gmock/gmock.h>

#include "libs/logging/EngineLogger.h"
#include "support/Await.h"
#include "support/LogLines.h"
#include "support/ScriptedServer.h"

using namespace Harrowen::Platform;
using Support::Await;
using Support::RunUntil;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Serves as both argument and reply. The member is described as "journeyId" but is sent as
// "journey_id".
struct Journey {
    std::string journeyId;
    void Describe(Engine::Fields& fields) { fields("journeyId", journeyId); }
};

struct PlatformConnectionTest : testing::Test {
    Engine::World world;
    // The connection below takes the server's port, so the server must be declared first.
    Support::ScriptedServer server;
    // Read by the login whenever it is called, so a test can change the next login by changing
    // this value. Without a value the authentication fails.
    std::optional<MetagameAccount> account{{"tenant-1", "account-1", "secret"}};
    std::vector<std::string> observed;
    int disconnections = 0;
    // The task is completed before it is returned, so this login never keeps the connection
    // waiting.
    const std::function<Engine::Task<std::optional<MetagameAccount>>()> logIn = [this] {
        Engine::TaskSource<std::optional<MetagameAccount>> source;
        source.Complete(account);
        return source.GetTask();
    };
    // Failed requests are observed with "!" after their route, so one list shows both the order
    // and the outcome.
    MetagameConnection connection{
        {.host = "127.0.0.1", .port = server.Port(), .removeCancelledQueuedRequests = true},
        {.authenticate = logIn,
         .observeRequest = [this](auto& route, bool success,
                                  double) { observed.push_back(route + (success ? "" : "!")); },
         .countDisconnection = [this] { ++disconnections; }}};

    // The id is captured by value, because the argument is built when the request is sent, long
    // after this call may have returned.
    auto Queue(const std::string& id) {
        return connection.QueueRequest<Journey>("journey.get", [id] { return Journey{id}; });
    }
};

// Requests queued before the connection exists must wait for it and then go out in order, without
// the cancelled one.
TEST_F(PlatformConnectionTest, LogsInWithTheHandshakeAndSendsQueuedRequests) {
    server.Answer("journey.get", [](auto& request) { return request.body; });
    auto first = Queue("j-1"), cancelled = Queue("j-2"), last = Queue("j-3");
    connection.CancelQueuedRequest(cancelled.request->Identifier());
    EXPECT_FALSE(Await(world, connection.Connect()));
    EXPECT_THAT(Engine::JsonText(server.handshakes.at(0)),
                HasSubstr(R"("tenantID":"tenant-1","accountID":"account-1","securityToken":"secret")"));
    EXPECT_EQ(Await(world, first.GetAwaitable())->journeyId, "j-1");
    EXPECT_EQ(Await(world, last.GetAwaitable())->journeyId, "j-3");
    EXPECT_THROW(Await(world, cancelled.GetAwaitable()), Engine::TaskCancelled);
    // Three were queued and one was cancelled, so two reach the server.
    EXPECT_EQ(server.requests.size(), 2u);
    EXPECT_EQ(server.requests[0].body, R"({"journey_id":"j-1"})");

    // A queued request that fails closes the connection. An unqueued one doesn't.
    server.Answer("journey.get", [](auto&) -> std::string { throw Quenza::QuenzaError{"QV-404", "", {}}; });
    EXPECT_EQ(Await(world, connection.Request<Journey>("journey.get", nullptr)).error->code, "QV-404");
    EXPECT_TRUE(connection.IsConnected());
    bool told = false;
    connection.OnDisconnected.Add([&](auto*) { told = true; });
    auto failed = Queue("j-4");
    RunUntil(world, [&] { return told; });
    EXPECT_EQ(Await(world, failed.GetAwaitable()).error->code, "QV-404");
    // Two queued successes, then the unqueued and the queued failure. The cancelled request isn't
    // observed at all.
    EXPECT_THAT(observed, ElementsAre("journey.get", "journey.get", "journey.get!", "journey.get!"));
    connection.Disconnect(false);
    // The failed request and the explicit Disconnect together count as one disconnection.
    EXPECT_EQ(disconnections, 1);
}

// A connection closed by the server comes back by itself, but one that the game ended must stay
// closed.
TEST_F(PlatformConnectionTest, ReconnectsAfterALossButNotAfterADisconnect) {
    EXPECT_FALSE(Await(world, connection.Connect()));
    int back = 0;
    connection.OnReconnected.Add([&] { ++back; });
    server.sessions.at(0)->Close();
    RunUntil(world, [&] { return back == 1; });
    connection.Disconnect(true);
    // Runs two seconds of game time, in which an automatic reconnection would show.
    for (int i = 0; i < 200; ++i) world.RunFrame(0.01);
    EXPECT_FALSE(connection.IsConnected());
    EXPECT_EQ(back, 1);
}

// Disconnects after 0 to 7 frames, gently and by force, to hit the login, the handshake and the
// finished connection. The same connection is used for each of the 16 runs, so it must also be
// able to start again.
TEST_F(PlatformConnectionTest, ADisconnectEndsAConnectInEveryPhase) {
    for (const bool isForceful : {false, true}) {
        for (int frames = 0; frames < 8; ++frames) {
            const auto connecting = connection.Connect();
            for (int i = 0; i < frames; ++i) world.RunFrame(0.001);
            // If the connection was already up, Connect has succeeded and there is no error to
            // examine.
            const bool isTooLate = connection.IsConnected();
            connection.Disconnect(isForceful);
            const auto error = Await(world, connecting);
            if (!isTooLate) EXPECT_EQ(error.value().description, "Connection was canceled.") << frames;
            // A connection attempt that was still under way could finish late, so a few more
            // frames run before the final check.
            for (int i = 0; i < 10; ++i) world.RunFrame(0.001);
            EXPECT_FALSE(connection.IsConnected()) << frames;
        }
    }
}

// An explicit Connect must replace the pending automatic reconnection. Otherwise both would open a
// connection.
TEST_F(PlatformConnectionTest, CanConnectWhileItWaitsToReconnect) {
    EXPECT_FALSE(Await(world, connection.Connect()));
    bool isLost = false;
    connection.OnDisconnected.Add([&](auto*) { isLost = true; });
    server.sessions.at(0)->Close();
    RunUntil(world, [&] { return isLost; });
    const auto connecting = connection.Connect();
    // The automatic reconnection would have been due by now.
    for (double time : {0.001, 0.001, 0.6}) world.RunFrame(time);
    EXPECT_FALSE(Await(world, connecting));
    // One handshake belongs to the first connection and one to the explicit Connect. The automatic
    // one would make three.
    EXPECT_EQ(server.handshakes.size(), 2u);
}

// A refusal costs the connection but not the rest of the queue.
TEST_F(PlatformConnectionTest, ContinuesAfterARefusedRequest) {
    server.Answer("journey.get", [](auto& request) {
        if (request.body.find("j-1") != std::string::npos) throw Quenza::QuenzaError{"QV-JRNY-000", "", {}};
        return request.body;
    });
    EXPECT_FALSE(Await(world, connection.Connect()));
    auto refused = Queue("j-1"), next = Queue("j-2");
    EXPECT_TRUE(Await(world, refused.GetAwaitable()).error);
    EXPECT_EQ(Await(world, next.GetAwaitable())->journeyId, "j-2");  // The next request is sent over a new connection.
    // One sending for each request: the refused one is not repeated over the new connection.
    EXPECT_EQ(server.requests.size(), 2u);
}

// With a handler of its own, the game decides what happens after a failure. This handler just
// counts, so the queue stands still until the failed request is cancelled.
TEST_F(PlatformConnectionTest, LetsTheGameHandleFailedRequests) {
    struct Counter final : Harrowen::MetagameBase::IErrorHandler {
        int failed = 0;
        void HandleQueuedRequestFailed(const Harrowen::MetagameBase::MetagameRequest&, const MetagameError&) override {
            ++failed;
        }
    };
    server.Answer("journey.get", [](auto& request) {
        if (request.body.find("j-1") != std::string::npos) throw Quenza::QuenzaError{"QV-404", "", {}};
        return request.body;
    });
    const auto counter = std::make_shared<Counter>();
    std::vector<std::string> sent;
    MetagameConnection own{
        {.host = "127.0.0.1",
         .port = server.Port(),
         .removeCancelledQueuedRequests = true,
         .customQueueServerErrorHandler = counter},
        {.authenticate = logIn, .onRequest = [&](const std::string& route, const Quenza::Body& argument) {
             sent.push_back(route + " " + argument.Get<Journey>().journeyId);
         }}};
    EXPECT_FALSE(Await(world, own.Connect()));
    const auto queue = [&](const char* id) {
        return own.QueueRequest<Journey>("journey.get", [id] { return Journey{id}; });
    };
    const auto failing = queue("j-1"), next = queue("j-2");
    RunUntil(world, [&] { return counter->failed == 1; });
    // The second request is still held back behind the failed one.
    EXPECT_THAT(sent, ElementsAre("journey.get j-1"));
    // Cancelling the failed request takes it out of the queue, which lets "j-2" go out over the
    // same connection.
    own.CancelQueuedRequest(failing.request->Identifier());
    EXPECT_EQ(Await(world, next.GetAwaitable())->journeyId, "j-2");
    EXPECT_TRUE(own.IsConnected());
}

// Clearing the subscriptions silences the events until the next Connect. The handler added here
// hears nothing of the forced disconnect, but is told once when the second connection is lost.
TEST_F(PlatformConnectionTest, ConnectsAgainAfterItsEventsWereCleared) {
    Harrowen::Logging::Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    Support::LogLines& log = Support::LogLines::Of(world);
    EXPECT_FALSE(Await(world, connection.Connect()));
    int told = 0;
    connection.OnDisconnected.Add([&](auto*) { ++told; });
    connection.ClearAllSubscriptions();
    connection.Disconnect(true);
    for (int i = 0; i < 5; ++i) world.RunFrame(0.01);
    EXPECT_EQ(told, 0);
    EXPECT_FALSE(Await(world, connection.Connect()));
    // The second Connect made a new session, so the latest one is closed.
    server.sessions.back()->Close();
    RunUntil(world, [&] { return told == 1; });
    const std::vector<std::string> lines = log.Take();
    EXPECT_THAT(lines, testing::Contains(HasSubstr("[MetagameConnection] Will disconnect forcefully.")));
    EXPECT_THAT(lines, testing::Contains(HasSubstr("[MetagameConnection] disconnected from server")));
    // Each line must carry the same prefix, so the connection's messages can be found in a mixed
    // log.
    for (const std::string& line : lines) EXPECT_THAT(line, HasSubstr(": [MetagameConnection] "));
}

// The login finishes after the connection has been destroyed. Whoever awaits Connect must get a
// cancellation instead of waiting forever.
TEST_F(PlatformConnectionTest, CanBeDestroyedDuringTheLogin) {
    const Engine::TaskSource<std::optional<MetagameAccount>> login;
    MetagameConnectionServices services;
    // The copied source shares its state with the one outside, so completing that one below also
    // completes the task given to the connection.
    services.authenticate = [login] { return login.GetTask(); };
    auto ending = std::make_unique<MetagameConnection>(MetagameConnectionOptions(), std::move(services));
    const auto connecting = ending->Connect();
    ending.reset();
    login.Complete(account);
    EXPECT_THROW(Await(world, connecting), Engine::TaskCancelled);
}

// A missing account and a cancellation must both end Connect with an error that the caller can
// read.
TEST_F(PlatformConnectionTest, ReportsWhyItCannotConnect) {
    int told = 0;
    connection.OnFailedToConnect.Add([&](auto&) { ++told; });
    account.reset();
    EXPECT_THAT(Await(world, connection.Connect())->description, HasSubstr("authentication failed"));
    EXPECT_EQ(told, 1);
    // An account with empty fields is still an account, so this login succeeds and the
    // cancellation comes after it.
    account.emplace();
    Engine::CancelSource cancel;
    auto connecting = connection.Connect(cancel.Token());
    world.RunFrame(0.01);
    cancel.Cancel();
    EXPECT_TRUE(Await(world, connecting));
}

// Cancelling must end Connect even though the login never answers, and the answer that comes later
// must not cause a second report.
TEST_F(PlatformConnectionTest, CanBeCancelledDuringTheLogin) {
    const Engine::TaskSource<std::optional<MetagameAccount>> unanswered;
    MetagameConnectionServices services;
    services.authenticate = [unanswered] { return unanswered.GetTask(); };
    MetagameConnection waiting(MetagameConnectionOptions(), std::move(services));
    int told = 0;
    waiting.OnFailedToConnect.Add([&](auto&) { ++told; });
    Engine::CancelSource cancel;
    const auto connecting = waiting.Connect(cancel.Token());
    cancel.Cancel();
    EXPECT_THAT(Await(world, connecting)->description, HasSubstr("authentication failed"));
    // Arrives when the attempt is already over. The frame after it gives a mistaken second event
    // the chance to show.
    unanswered.Complete(account);
    world.RunFrame(0.01);
    EXPECT_EQ(told, 1);
}

}  // namespace
