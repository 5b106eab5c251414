/*
 * Checks how PlatformNetworking sends, retries, refuses, logs and measures requests, and which
 * hosts may receive the player's token. A local server prepares answers by path and records the
 * requests that arrive. Sending returns a task, and Await runs the world until it is complete.
 * Most checks compare the recorded requests, since a response alone doesn't show how many attempts
 * were made or which headers were sent.
 */
#include "platform/core/networking/PlatformNetworking.h"

#include <gmock/gmock.h>

#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"

using namespace Harrowen::Platform;

namespace {

struct PlatformNetworkingTest : testing::Test {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    Support::HttpServer server;
    PlatformLogger logger{PlatformThreading(world), {PlatformLogLevel::Warn}, [] { return LogIdentity(); }};

    /// Returns the server's address under the name of a local service.
    std::string Base(const std::string& name) {
        return "http://" + name + ".localhost:" + std::to_string(server.Port());
    }
    PlatformServiceHosts Hosts() {
        PlatformServiceHosts hosts;
        hosts.AuthenticationHost = Base("accounts");
        return hosts;
    }
    // Removes the wait between attempts, which would otherwise slow down each test with a retry.
    PlatformNetworkingOptions Quick() { return {.ExponentialBackoffRetryIntervalInSeconds = 0}; }
};

TEST_F(PlatformNetworkingTest, SendsThePlayersTokenOnlyToTheServices) {
    PlatformNetworking networking(Hosts(), logger);
    networking.SetPlatformHeader(PlatformHeaders::PlayerToken, "secret");
    server.Answer("/accounts", {.body = "{}"});
    // The target path has an answer, so a redirect that was followed would reach the server and
    // show up as one more request.
    server.Answer("/elsewhere", {.status = 302, .headers = {{"Location", Base("stranger") + "/accounts"}}});

    Support::Await(
        world,
        networking.Send({Base("accounts") + "/accounts", "GET", {{"token", "a+b&c"}, {"k", "x"}, {"k", "y"}}, {}, {}}));
    EXPECT_EQ(server.Requests().back().Header(PlatformHeaders::PlayerToken), "secret");
    // Parameters are sorted by name and those with the same name are joined: "x" and "y" become
    // "x, y", encoded as x%2C%20y. The plus and ampersand in the token are escaped, or they would
    // be read as a blank and a separator.
    EXPECT_EQ(server.Requests().back().target, "/accounts?k=x%2C%20y&token=a%2Bb%26c");
    Support::Await(world, networking.Send({Base("stranger") + "/accounts"}));
    EXPECT_EQ(server.Requests().back().Header(PlatformHeaders::PlayerToken), "");

    // Redirects aren't followed, so a service can't forward the token either.
    const size_t before = server.Requests().size();
    auto response = Support::Await(world, networking.Send({Base("accounts") + "/elsewhere"}));
    EXPECT_TRUE(response.Error);
    EXPECT_EQ(response.StatusCode, 302);
    EXPECT_EQ(server.Requests().size(), before + 1);
}

TEST_F(PlatformNetworkingTest, AnotherAccountIsUsedInAllAttempts) {
    PlatformNetworking networking(Hosts(), logger, Quick());
    networking.SetPlatformHeader(PlatformHeaders::PlayerToken, "mine");
    // The first attempt fails on purpose, so the check covers the headers of the retry as well.
    server.Answers("/accounts", {{.status = 503}, {.body = "[1,2]"}});
    PlatformRequest request{Base("accounts") + "/accounts", "GET", {}, {}, {{PlatformHeaders::PlayerToken, "other"}}};
    PlatformNetworkingOptions options = Quick();
    // Lets the request's own token replace the one set for all requests. Without this option the
    // same request is sent with "mine", as the last Send shows.
    options.OverridePlatformHeaders = true;
    auto response = Support::Await(world, networking.SendRequest<std::vector<int>>(request, options));
    EXPECT_FALSE(response.Error);
    EXPECT_EQ(response.Data, (std::vector<int>{1, 2}));
    ASSERT_EQ(server.Requests().size(), 2u);
    for (auto& sent : server.Requests()) EXPECT_EQ(sent.Header(PlatformHeaders::PlayerToken), "other");

    Support::Await(world, networking.Send(request));
    EXPECT_EQ(server.Requests().back().Header(PlatformHeaders::PlayerToken), "mine");
    EXPECT_EQ(lines.Take().size(), 1u);
}

TEST_F(PlatformNetworkingTest, RetriesRequestsThatMayStillSucceed) {
    PlatformNetworking networking(Hosts(), logger, Quick());
    struct Case {
        int status;
        size_t attempts;
    };
    // Status 200 and 404 are final after one attempt, while 503 is tried five times. A 200 whose
    // body can't be parsed isn't retried either: Error stays empty and only DeserializationError
    // is set.
    for (Case one : {Case{200, 1}, {404, 1}, {503, 5}}) {
        server.Answer("/x", {.status = one.status, .body = "no json"});
        const size_t before = server.Requests().size();
        auto response = Support::Await(world, networking.SendRequest<int>({Base("accounts") + "/x"}));
        EXPECT_EQ(server.Requests().size() - before, one.attempts) << one.status;
        EXPECT_EQ(response.StatusCode, one.status);
        EXPECT_EQ(response.Error, one.status == 200 ? std::nullopt : std::optional<std::string>("ProtocolError"));
        EXPECT_FALSE(response.Data);
        EXPECT_FALSE(response.DeserializationError.empty());
    }
    // Requests without an address, or with an invalid body or method, fail without being sent.
    for (PlatformRequest refused :
         {PlatformRequest{ServiceUrl("", {"accounts"})}, PlatformRequest{Base("accounts") + "/x", "GET", {}, "{}", {}},
          PlatformRequest{Base("accounts") + "/x", ""}}) {
        const size_t before = server.Requests().size();
        // A refusal is an ordinary response with its own status code, so callers need no separate
        // error path.
        EXPECT_EQ(Support::Await(world, networking.Send(refused)).StatusCode, PlatformResponse::Refused);
        EXPECT_EQ(server.Requests().size(), before);
    }
    PlatformServiceHosts unsafe;
    // Plain HTTP works for the localhost names above but is refused for this host, even though it
    // is configured as the authentication host.
    unsafe.AuthenticationHost = "http://accounts.example.test";
    const auto refused = PlatformNetworking(unsafe, logger).Send({unsafe.AuthenticationHost + "/accounts", "POST"});
    EXPECT_EQ(Support::Await(world, refused).StatusCode, PlatformResponse::Refused);
}

TEST_F(PlatformNetworkingTest, ReportsEveryAttempt) {
    const PlatformLogger everything(PlatformThreading(world), {PlatformLogLevel::Debug, false},
                                    [] { return LogIdentity(); });
    PlatformMetrics metrics({}, logger);
    PlatformNetworking networking(Hosts(), everything, Quick());
    networking.MeasureWith(metrics);
    server.Answers("/x", {{.status = 503}, {.body = "{}"}});
    // Drops lines written during the setup, so that the list below starts with the first attempt.
    lines.Take();
    Support::Await(world, networking.Send({Base("accounts") + "/x?token=secret", "DELETE"}));

    std::vector<std::string> told;
    for (const std::string& line : lines.Take()) {
        EXPECT_THAT(line, testing::Not(testing::HasSubstr("secret")));
        const Engine::Json record = Engine::ParseJson(line.substr(line.find('{')));
        const Engine::Json& fields = record["Metadata"];
        // The address is logged without its query, which is where the token was.
        EXPECT_EQ(fields["url"], Base("accounts") + "/x");
        EXPECT_EQ(fields["method"], "DELETE");
        std::string text = record["Message"];
        // The message contains the measured time, which differs between runs.
        if (text.starts_with("Request took ")) text = "Request took";
        // Records that begin an attempt carry the attempt numbers, as in "1 5"; the others carry
        // status and success. These are strings, so their JSON text keeps the quotes, as in "503"
        // "False".
        const bool isBegin = fields.contains("max_attempts");
        told.push_back(text + ": " + Engine::JsonText(fields[isBegin ? "current_attempt" : "status_code"]) + " " +
                       Engine::JsonText(fields[isBegin ? "max_attempts" : "success"]));
    }
    EXPECT_THAT(told, testing::ElementsAre(
                          "Performing web request: 1 5", R"(Request took: "503" "False")",
                          R"(Request failed: "503" "False")", R"(Will retry request after 0 seconds: "503" "False")",
                          R"(Retrying request: "503" "False")", "Performing web request: 2 5",
                          R"(Request took: "200" "True")", R"(Request succeeded. Will not retry.: "200" "True")"));
    const auto points =
        metrics.GetInstrument("harrowen.platform.sdk.networking.request_duration_ms")->Take()->DataPoints;
    // Each attempt is measured on its own: one point for the 503 and one for the 200. The method
    // is in lower case and the host has no port.
    ASSERT_EQ(points.size(), 2u);
    EXPECT_EQ(Engine::ToJsonText(points[0].Attributes),
              R"({"method":"delete","status_code":"503","success":"false","service_host":"accounts.localhost"})");
}

TEST_F(PlatformNetworkingTest, OtherThreadsCanSendRequests) {
    const PlatformNetworking networking(Hosts(), logger);
    server.Answer("/x", {.body = "7"});
    Engine::Task<PlatformNetworkResponse<int>> sent;
    // The join makes sure that sent is assigned before this thread reads it.
    std::thread([&] { sent = networking.SendRequest<int>({Base("accounts") + "/x"}); }).join();
    EXPECT_EQ(Support::Await(world, sent).Data, 7);
}

TEST_F(PlatformNetworkingTest, AnswersPendingRequestsOnDestruction) {
    server.Answer("/x", {.status = 503});
    // Each object is destroyed right after sending, at whatever stage the request has reached. The
    // default options apply here, so there is a wait before a retry.
    for (int build = 0; build < 100; ++build) {
        PlatformNetworking networking(Hosts(), logger);
        networking.Send({Base("accounts") + "/x"});
    }
    auto networking = std::make_unique<PlatformNetworking>(Hosts(), logger);
    auto waiting = networking->Send({Base("accounts") + "/x"});
    // Expects 100 requests from the loop and one from the last object, so a request is still
    // delivered when its sender is already gone.
    Support::RunUntil(world, [&] { return server.Requests().size() == 101; });
    // Destroying the object ends the request with the answer of its first attempt instead of
    // leaving the task open. The unchanged count below shows that no retry follows.
    networking.reset();
    EXPECT_EQ(Support::Await(world, waiting).StatusCode, 503);
    EXPECT_EQ(server.Requests().size(), 101u);
}

TEST(PlatformServiceHosts, RecognisesTheServicesHosts) {
    PlatformServiceHosts hosts;
    hosts.AuthenticationHost = "https://auth.harrowen.test";
    hosts.TelemetryHost = "https://metrics.harrowen.test";
    struct Case {
        const char* url;
        bool isKnown;
    };
    // Case and the default port don't matter, and the parent domain harrowen.test is accepted. A
    // similar ending such as arrowen.test, the bare top-level name, plain HTTP and the telemetry
    // host are not. In the addresses with @ or a backslash the service's name is only decoration
    // around another host.
    for (Case one : {Case{"https://auth.harrowen.test/accounts", true},
                     {"Https://AUTH.harrowen.test:443?x", true},
                     {"https://harrowen.test/", true},
                     {"http://auth.harrowen.test/", false},
                     {"https://arrowen.test/", false},
                     {"https://test/", false},
                     {"https://metrics.harrowen.test/", false},
                     {"https://auth.harrowen.test@evil.test/", false},
                     {"https://evil.test\\@auth.harrowen.test/", false},
                     {"https://auth.harrowen.test.evil.test/", false},
                     {"", false}}) {
        EXPECT_EQ(hosts.MayKnowPlayer(one.url), one.isKnown) << one.url;
    }
    // Each part is escaped as a single segment, so the slashes in "a/../b" become %2F and can't
    // lead out of the path. The slash at the end of the host isn't doubled.
    EXPECT_EQ(ServiceUrl("https://a.test/", {"accounts", "a/../b"}), "https://a.test/accounts/a%2F..%2Fb");
    // Colon, @ and parentheses stay readable, while ä becomes its two UTF-8 bytes, %C3%A4.
    EXPECT_EQ(ServiceUrl("https://a.test", {"game:live@(1)", "ä?#%"}), "https://a.test/game:live@(1)/%C3%A4%3F%23%25");
    // Dots need no escaping and would still mean the parent folder, so the whole address becomes
    // empty.
    EXPECT_EQ(ServiceUrl("https://a.test", {"accounts", ".."}), "");
}

}  // namespace
