/*
 * Checks what a room tells its scheduler, either the matchmaker or Varnel, depending on
 * varnelEnabled. A local HTTP server plays the scheduler: it records the requests and gives the
 * answers that a test has prepared. SetReady and SetOccupied cause reports, frames let time pass,
 * and destroying the world sends the last report. The final test loads the small libvarnel.so in a
 * process of its own and compares the calls that it prints.
 */
#include "match/server/scheduler/StatusForwarder.h"

#include <filesystem>

#include <dlfcn.h>
#include <gmock/gmock.h>

#include "libs/logging/EngineLogger.h"
#include "match/server/settings/Environment.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"

using namespace Stratolance::Match;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct StatusForwarderTest : testing::Test {
    Support::HttpServer server;
    // Held by a pointer so that a test can destroy it and then look at the requests made during
    // the shutdown. The server is declared first and outlives it.
    std::unique_ptr<Engine::World> world = std::make_unique<Engine::World>();
    Support::LogLines& log = Support::LogLines::Of(*world);
    StatusForwarder* room = nullptr;

    StatusForwarderTest() {
        Stratolance::Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        // The settings belong to the current world, so they are changed after it exists and before
        // Start creates the room.
        Environment::Current().varnelUrl = server.Url("");
        Environment::Current().matchmakerUrl = "localhost:" + std::to_string(server.Port());
        Environment::Current().serverId = "room-7";
    }
    void Start(bool varnelEnabled) {
        Environment::Current().varnelEnabled = varnelEnabled;
        room = &Engine::Entity::Create("Room").Add<StatusForwarder>();
        world->RunFrame(0.025);
    }
    void WaitForRequests(size_t count, Support::Place place = Support::Place::current()) {
        Support::RunUntil(*world, [&] { return server.Requests().size() >= count; }, place);
    }
    /// Returns the states that the scheduler received. "-" stands for a request without a state.
    std::vector<std::string> Statuses() {
        std::vector<std::string> all;
        for (auto& request : server.Requests()) {
            all.push_back(Engine::ParseJson(request.body).value("status", "-"));
        }
        return all;
    }
};

TEST_F(StatusForwarderTest, ReportsToTheMatchmakerInOrderUntilTheEnd) {
    const std::string path = "/games/stratolance/rooms/default/room/";
    // The first answer is slow on purpose: "resyncRoom" must still not overtake "startMatch".
    server.Answer(path + "startMatch", {.delay = std::chrono::milliseconds(100)});
    server.Answer(path + "resyncRoom", {});
    server.Answer(path + "deregisterRoom", {});
    Start(false);
    room->SetOccupied();
    room->SetReady();
    // A minute passes without further requests, so the matchmaker gets no regular pings.
    world->RunFrame(60);
    world.reset();

    std::vector<std::string> seen;
    for (auto& request : server.Requests()) {
        seen.push_back(request.method + " " + request.target);
        EXPECT_EQ(request.Header("Content-Type"), "application/json");
        EXPECT_EQ(request.body, R"({"id":"room-7","gameId":"stratolance","roomType":"default",)"
                                R"("metadata":{"host":"localhost:8080","region":"na"}})");
    }
    EXPECT_THAT(seen, ElementsAre("PUT " + path + "startMatch", "PUT " + path + "resyncRoom",
                                  "PUT " + path + "deregisterRoom"));
}

TEST_F(StatusForwarderTest, LogsReportsThatTheMatchmakerRefuses) {
    // No answer is prepared for any path, so the server replies with 404.
    Start(false);
    room->SetReady();
    std::vector<std::string> lines;
    Support::RunUntil(*world, [&] { return !(lines = log.Take()).empty(); });
    EXPECT_THAT(lines, ElementsAre(HasSubstr("[MatchmakerForwarder] Failed to send request: HTTP/1.1 404")));
}

TEST_F(StatusForwarderTest, RepeatsAFailedStartAndClosesWhenTheSchedulerRequestsIt) {
    // The answers are used in order: the initialization and the first "Ready" fail, the third
    // request succeeds, and the fourth brings the request to terminate.
    server.Answers("/rooms", {{.status = 500}, {.status = 500}, {}, {.body = R"({"terminate": true})"}});
    Start(true);
    int terminations = 0;
    auto subscription = room->OnTerminate.Subscribe([&] { ++terminations; });
    room->metadata = [] { return Engine::Json{{"port", 8080}}; };
    room->SetReady();
    WaitForRequests(2);
    EXPECT_EQ(Engine::ParseJson(server.Requests()[1].body)["metadata"]["port"], 8080);
    // The long frame leads to one ping, not to one for each missed interval.
    world->RunFrame(65);  // More than two intervals pass.
    WaitForRequests(3);
    EXPECT_EQ(terminations, 0);
    // Pings stay on multiples of 30 s: 65 + 24 = 89 s is too early, and at 90 s the next one is
    // due.
    world->RunFrame(24);
    EXPECT_EQ(server.Requests().size(), 3u);
    world->RunFrame(1);
    Support::RunUntil(*world, [&] { return terminations > 0; });
    // The room answers the request with "Terminating" at once, without waiting for the next ping.
    WaitForRequests(5);
    world->RunFrame(31);
    WaitForRequests(6);
    // The sixth request repeats "Terminating", but the subscribers are told only once.
    EXPECT_EQ(terminations, 1);
    // Two requests failed, but the error is logged once, followed by one line for the success.
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("error: Varnel client failed to initialize 😿 : " + server.Url("")),
                                        HasSubstr("info: Varnel client initialized successfully")));
    world.reset();
    EXPECT_THAT(Statuses(), ElementsAre("-", "Ready", "Ready", "Ready", "Terminating", "Terminating", "Terminated"));
}

TEST(VarnelLibraryTest, TheRoomUsesTheLibraryOfTheScheduler) {
    // The library is looked up next to the test program, whatever the working directory is.
    const auto library = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "libvarnel.so";
    ASSERT_TRUE(std::filesystem::exists(library));

    // The library stays loaded, so only a separate process may use it.
    const Support::TemporaryFolder data;
    const auto play = [&] {
        ::dlopen(library.c_str(), RTLD_NOW);  // the room finds it by its name now
        Engine::World world({.data = data});  // won't be destroyed
        Environment::Current().varnelEnabled = true;
        Environment::Current().varnelUrl = "varnel:80";
        StatusForwarder& room = Engine::Entity::Create("Room").Add<StatusForwarder>();
        room.metadata = [] { return Engine::Json{{"port", 8080}}; };
        int terminations = 0;
        auto subscription = room.OnTerminate.Subscribe([&] { ++terminations; });
        world.RunFrame(0.025);
        room.SetReady();
        room.SetOccupied();
        world.RunFrame(30);
        // The library asks for the termination on another thread, and these frames let the room
        // pass it on to its subscribers.
        for (int i = 0; i < 3; ++i) world.RunFrame(0.025);
        room.Owner().DestroyNow();
        // The exit code carries the count to the parent process, which expects exactly 1.
        // Destructors don't run, so the room is destroyed explicitly above to get its last call.
        std::_Exit(terminations);
    };
    // The 7 is the value behind the client pointer of the library. It shows that the room hands
    // the same pointer back with each call.
    EXPECT_EXIT(play(), testing::ExitedWithCode(1),
                "create varnel:80 0 initialize7 .*ready7 occupied7 ping7 [{][}] terminating7 terminated7");
}

}  // namespace
