/*
 * Checks the client that connects to the metagame server, the requests sent through it and the
 * handling of requests that fail in the queue. The connection tests use a scripted server on the
 * local machine and compare the recorded status events. The request tests use a fake client and
 * follow two separate reports: completion goes to the code that executes a request, while success
 * or failure goes to its creator on a later frame. The last test runs a table of errors and checks
 * what happens to the queue, the game and the log.
 */
#include "platform/services/metagameconnection/MetagameClient.h"

#include <gmock/gmock.h>

#include "libs/logging/EngineLogger.h"
#include "platform/services/metagameconnection/ErrorHandler.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/authenticate_response.pb.h"
#include "support/Await.h"
#include "support/FakeMetagameClient.h"
#include "support/FreePort.h"
#include "support/LogLines.h"
#include "support/ScriptedServer.h"

using namespace Harrowen::MetagameBase;
using protos::login::AuthenticateArgs;
using protos::login::AuthenticateResponse;
using Support::RunUntil;
using testing::ElementsAre;

namespace {

/// Records the calls of the status handler.
struct Watched {
    // The handler is set before a test can call Connect, so no event is missed. The callbacks hold
    // this object's address, so it must not be moved or copied.
    explicit Watched(int port, int retries = 0)
        : client({.host = "127.0.0.1",
                  .port = port,
                  .connectionRetries = retries,
                  .handshake = {{"stack", "blue"}, {"region", "nowhere"}}},
                 {.fiu = "f-1", .region = "BR", .adId = "secret"}, std::make_unique<Quenza::QuenzaClient>()) {
        client.SetStatusHandler(&events);
        events.OnConnectedEvent.Add([this](auto&) { heard.push_back("connected"); });
        events.OnReconnectedEvent.Add([this](auto&) { heard.push_back("reconnected"); });
        events.OnFailedToConnectEvent.Add([this](auto&, auto* error) { heard.push_back("failed: " + error->error); });
        events.OnDisconnectedEvent.Add([this](auto&, auto*) { heard.push_back("disconnected"); });
        events.OnKickedEvent.Add([this](auto&) { heard.push_back("kicked"); });
    }
    // Counts the events since construction, not since the previous wait. Tests therefore raise the
    // number by one for each expected event.
    void RunUntilHeard(size_t count, Support::Place place = Support::Place::current()) {
        RunUntil(Engine::World::Current(), [&] { return heard.size() >= count; }, place);
    }

    // The events and their record are declared before the client, so they still exist while the
    // client is being destroyed.
    MetagameClientStatusEventHandler events;
    std::vector<std::string> heard;
    MetagameClient client;
};

// Takes one client through kicks, losses, retries and disconnects. Each step waits for its event
// before the next begins, which makes the order of the final list certain.
TEST(MetagameClient, ReportsTheStatusOfTheConnection) {
    Engine::World world;
    // The port is chosen by the test, because a second server must later listen where the first
    // one did.
    const uint16_t port = Support::FreePort();
    auto server = std::make_unique<Support::ScriptedServer>(port);
    Watched watched(port, 2);
    watched.client.Connect();
    watched.RunUntilHeard(1);
    EXPECT_TRUE(watched.client.IsConnected());
    // Extra handshake entries come first, and the device's region "BR" replaces the configured
    // "nowhere". Unset values are sent as empty strings, and the advertising id is left out.
    EXPECT_EQ(
        Engine::JsonText(server->handshakes.at(0)),
        R"({"stack":"blue","region":"BR","fiu":"f-1","bundleId":"","deviceType":"","language":"","osVersion":""})");

    // Being kicked is reported as such, without an additional "disconnected".
    server->sessions[0]->Kick();
    watched.RunUntilHeard(2);
    watched.client.Reconnect();
    watched.RunUntilHeard(3);
    // Destroying the server cuts the connection from the other side.
    server.reset();
    watched.RunUntilHeard(4);
    watched.client.Reconnect();  // The client makes three attempts, but reports only the final result.
    watched.RunUntilHeard(5);
    server = std::make_unique<Support::ScriptedServer>(port);
    // After a failed reconnection a plain Connect works again, and is reported as "connected".
    watched.client.Connect();
    watched.RunUntilHeard(6);
    watched.client.ForceDisconnect();
    watched.RunUntilHeard(7);
    watched.client.Connect();
    watched.RunUntilHeard(8);
    watched.client.Disconnect();
    // Gives a stray event the time to arrive. The list must still end with "connected", because
    // Disconnect, unlike ForceDisconnect, is not reported.
    for (int i = 0; i < 5; ++i) world.RunFrame(0.01);
    EXPECT_THAT(watched.heard, ElementsAre("connected", "kicked", "reconnected", "disconnected",
                                           "failed: ConnectFailed", "connected", "disconnected", "connected"));
    EXPECT_TRUE(watched.client.IsDisconnected());
}

// Code that awaits a request must not hang when the client is destroyed, whether it asked before
// or afterwards.
TEST(MetagameClient, AwaitedRequestsAlwaysEnd) {
    Engine::World world;
    Support::ScriptedServer server;
    server.Answer("metagame.test.ask", [](auto& request) { return request.Encode(AuthenticateResponse()); });
    Watched watched(server.Port());
    watched.client.Connect();
    watched.RunUntilHeard(1);
    auto ask = [&] { return watched.client.Request<AuthenticateResponse>("metagame.test.ask", AuthenticateArgs()); };
    EXPECT_TRUE(Support::Await(world, ask()));
    // No frame runs between this request and Destroy, so it is still open when the client goes
    // away.
    auto late = ask();
    watched.client.Destroy();
    EXPECT_EQ(Support::Await(world, late).error->code, "QNZ-LIB-INT");
    EXPECT_EQ(Support::Await(world, ask()).error->code, "QNZ-LIB-INT");
    EXPECT_TRUE(watched.client.IsDisconnected());
    // Destroy ends the connection without a "disconnected" event.
    EXPECT_THAT(watched.heard, ElementsAre("connected"));
}

struct MetagameRequestTest : testing::Test {
    Engine::World world;
    Support::FakeMetagameClient client;
    MetagameRequestFactory factory;
    // Reports to the executor and to the creator go into one string, so their relative order can
    // be compared.
    std::string events;

    // The argument builder counts its calls and sends the count as the id. An id of "2" thus shows
    // that the argument was built twice.
    std::shared_ptr<MetagameRequest> Build(RequestOptions options = {}) {
        return factory.BuildRequest<AuthenticateResponse>(
            "metagame.test.ask",
            [sent = 0]() mutable {
                AuthenticateArgs args;
                args.set_id(std::to_string(++sent));
                return args;
            },
            [this](auto& reply) { events += "success " + reply.code() + ";"; },
            [this](auto& error) { events += "failure " + error.code + ";"; }, options);
    }
    // Stands in for the queue: it passes the completion callback, which is separate from the
    // creator's two callbacks.
    void Execute(MetagameRequest& request) {
        request.Execute(client, [this](auto* error) { events += error ? "completed with error;" : "completed;"; });
    }
    static AuthenticateResponse ReplyOf(const std::string& code) {
        AuthenticateResponse reply;
        reply.set_code(code);
        return reply;
    }
};

// The executor must hear of a completion at once, before the creator's callbacks run, so that a
// queue can move on independently of them.
TEST_F(MetagameRequestTest, CompletesBeforeNotifyingItsCreator) {
    auto first = Build(), second = Build();
    EXPECT_EQ(first->ToString(), "metagame.test.ask (#1)");
    // The factory numbers its requests from 1.
    EXPECT_EQ(second->Identifier(), 2);
    Execute(*first);
    Execute(*second);
    EXPECT_NE(client.requests[0].key, client.requests[1].key);
    client.Answer(ReplyOf("a"));
    client.Refuse("QV-500");
    // No frame has run since the answers, so the creator has heard nothing yet.
    EXPECT_EQ(events, "completed;completed with error;");
    world.RunFrame(0.01);
    EXPECT_EQ(events, "completed;completed with error;success a;failure QV-500;");

    // A request that is sent again builds its argument again, but keeps its key.
    const std::string key = factory.BuildRequest<AuthenticateResponse>("r", nullptr, nullptr, nullptr)->ToString();
    EXPECT_EQ(key, "r (#3)");
    auto third = Build();
    Execute(*third);
    Execute(*third);
    EXPECT_EQ(client.Last<AuthenticateArgs>().id(), "2");
    // The two sendings differ in their argument but share a key, which marks them as the same
    // request.
    EXPECT_EQ(client.requests[0].key, client.requests[1].key);
}

// Cancelling silences the creator, not the executor: a queue would wait forever if a cancelled
// request never completed.
TEST_F(MetagameRequestTest, CancelledRequestsStillComplete) {
    auto plain = Build();
    // A null body is accepted as an argument.
    auto awaited = factory.BuildTaskRequest<AuthenticateResponse>("metagame.test.ask", [] { return nullptr; });
    Execute(*plain);
    Execute(*awaited.request);
    plain->Cancel();
    awaited.request->Cancel();
    EXPECT_FALSE(plain->ShouldHandleError());
    client.Answer(ReplyOf("a"));
    client.Answer(ReplyOf("b"));
    world.RunFrame(0.01);
    EXPECT_EQ(events, "completed;completed;");
    // A cancelled task request throws at its awaiter, where the plain one merely drops its
    // callback.
    EXPECT_THROW(Support::Await(world, awaited.GetAwaitable()), Engine::TaskCancelled);
}

// An exception from the builder counts as a failed request: nothing is sent, yet both the executor
// and the awaiter get an error.
TEST_F(MetagameRequestTest, FailsIfItsArgumentCannotBeBuilt) {
    auto broken = factory.BuildTaskRequest<AuthenticateResponse>(
        "metagame.test.ask", []() -> Quenza::Body { throw std::runtime_error("no such aircraft"); });
    Execute(*broken.request);
    EXPECT_TRUE(Support::Await(world, broken.GetAwaitable()).error);
    EXPECT_EQ(events, "completed with error;");
    EXPECT_TRUE(client.requests.empty());
}

TEST_F(MetagameRequestTest, FailedQueuedRequestsMayRestartTheGame) {
    // Writes each call into one string, to which the restart callback adds as well. "empty
    // restart" thus means that the queue was emptied first.
    struct Queue : IMetagameClientQueueWriteAccess {
        std::string done;
        void FinishQueuedRequest() override { done += "next "; }
        void ResetQueue() override { done += "empty "; }
    } queue;
    ErrorHandler handler(queue, [&] { queue.done += "restart"; });
    Harrowen::Logging::Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    auto& log = Support::LogLines::Of(world);
    struct Case {
        MetagameError error;
        bool handled;
        const char* done;
    };
    // If the request leaves its errors unhandled, the queue simply continues. Otherwise the code
    // decides whether the queue is emptied before the restart, and for QV-CURR-000 a text in the
    // second field changes "restart" into "empty restart".
    const Case cases[] = {
        {{"QV-503", "", {}}, false, "next "},
        {{"QV-503", "", {}}, true, "empty restart"},
        {{"403", "", {}}, true, "empty restart"},
        {{"QV-CURR-000", "", {}}, true, "restart"},
        {{"QV-CURR-000", "no", {}}, true, "empty restart"},
        {{"QV-1399", "", {}}, true, "restart"},
        {{"QNZ-LIB-TMO", "", {}}, true, "empty restart"},
        {{"QNZ-LIB-INT", "quenza exited", {}}, true, ""},  // The game is closing anyway.
    };
    for (const Case& one : cases) {
        queue.done.clear();
        handler.HandleQueuedRequestFailed(*Build({.shouldHandleError = one.handled}), one.error);
        // The restart may be put off to the next frame, so one is run before comparing.
        world.RunFrame(0.01);
        EXPECT_EQ(queue.done, one.done) << one.error.code;
        const auto lines = log.Take();
        const bool isCritical = queue.done.starts_with("empty"), restarts = queue.done.ends_with("restart");
        // Emptying the queue logs a warning and a restart logs an error: "empty restart" gives two
        // lines, "restart" one, and "next " none.
        ASSERT_EQ(lines.size(), size_t(isCritical) + size_t(restarts)) << one.error.code;
        if (isCritical) {
            EXPECT_THAT(lines[0], testing::StartsWith(
                                      "warning: <MetagameRequestHandler> Invalid queued request metagame.test.ask"));
            EXPECT_THAT(lines[0], testing::HasSubstr(" in context. Invoking abort callback."));
        }
        // Without a restart the list may be empty, and back() must not be called on an empty
        // vector.
        if (!restarts) continue;
        EXPECT_THAT(lines.back(), testing::StartsWith("error: "));
        EXPECT_THAT(lines.back(), testing::HasSubstr("metagame.test.ask"));
        EXPECT_THAT(lines.back(), testing::HasSubstr(one.error.code));
    }
}

}  // namespace
