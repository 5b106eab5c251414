/*
 * Runs whole platforms against an HTTP server inside the test and checks what they send, what they
 * store and what the next platform makes of it. All platforms of a test are built from the same
 * settings in the same world, so a second one acts as a restart of the game. Nothing moves between
 * server and platform until the world runs, which is why the tests wait for a status, a file or a
 * request before they look at the results.
 */
#include "platform/Runtime/Core/HarrowenPlatform.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"

using namespace Harrowen::Platform;

namespace {

/// Builds the platform against a stand-in for the authentication service.
struct HarrowenPlatformTest : testing::Test {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    Support::HttpServer server;
    HarrowenPlatformBuild build;
    // The options leave the environment at its default, Production, which gives the folder its
    // name.
    std::filesystem::path folder = world.Options().data / "Production-Data";

    HarrowenPlatformTest() {
        build.options.ProjectId = "stratolance";
        build.hosts.AuthenticationHost = "http://accounts.localhost:" + std::to_string(server.Port());
        // A zero interval lets failed requests be repeated without a wait.
        build.networking.ExponentialBackoffRetryIntervalInSeconds = 0;
        // Echoes the id from the request, so the platform itself chooses the id of a new account.
        // The token is the same for all accounts.
        server.Handle("/accounts", [](const Support::HttpRequest& request) {
            Engine::Json account{{"id", Engine::ParseJson(request.body)["id"]}, {"securityToken", "secret"}};
            return Support::HttpAnswer{.body = Engine::JsonText({{"account", account}})};
        });
        // Accepts any login, so a test has to read the request to see whether id and token were
        // right.
        server.Answer("/accounts:authenticate", {.body = "{}"});
    }
    // Counts from 0 in order of arrival, and throws if fewer requests have come.
    Engine::Json Sent(size_t number) { return Engine::ParseJson(server.Requests().at(number).body); }
    // Ends on success and on failure alike, so the caller still has to check the status.
    void RunUntilDecided(HarrowenPlatform& platform) {
        Support::RunUntil(world, [&] { return platform.Account().Status() != AuthenticationStatus::Authenticating; });
    }
};

TEST_F(HarrowenPlatformTest, MakesAnAccountOnceAndLogsItInFromThenOn) {
    std::string id, device;
    {
        // The block ends this platform before the next one starts, which then has only the stored
        // files to learn the account from.
        HarrowenPlatform platform(build);
        EXPECT_TRUE(platform.Identification().IsFirstSession());
        RunUntilDecided(platform);
        EXPECT_EQ(platform.Account().Status(), AuthenticationStatus::Authenticated);
        id = platform.Identification().Player().AccountId();
        device = platform.Identification().DeviceId();
    }
    EXPECT_TRUE(Engine::IsUuid(id));
    EXPECT_EQ(Sent(0)["tenantId"], "stratolance:production");
    EXPECT_EQ(Sent(0)["accountData"]["fiu"], device);

    HarrowenPlatform platform(build);
    RunUntilDecided(platform);
    EXPECT_EQ(platform.Identification().SessionCount(), 2);
    EXPECT_EQ(platform.Identification().DeviceId(), device);
    // The second request is a login and not another creation of an account.
    EXPECT_EQ(server.Requests().at(1).target, "/accounts:authenticate");
    EXPECT_EQ(Sent(1)["accountId"], id);
    EXPECT_EQ(Sent(1)["securityToken"], "secret");
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        // Compares the whole set of permissions, so a single right too many fails the test.
        EXPECT_EQ(int(entry.status().permissions()), Engine::PrivateFile) << entry.path();
    }
    // The token has outlived the restart, as the second request shows, but it may not stand
    // readable in this file.
    EXPECT_THAT(Engine::ReadFile(folder / "player_data.json").value(), testing::Not(testing::HasSubstr("secret")));
}

TEST_F(HarrowenPlatformTest, StartsSilentlyWithoutServices) {
    build.hosts = {};
    HarrowenPlatform platform(build);
    world.RunFrame();
    world.RunFrame();
    world.RunFrame();
    EXPECT_EQ(platform.Account().Status(), AuthenticationStatus::Unauthenticated);
    // Having no services is a normal way to start, so a warning or an error in the log counts as a
    // failure.
    for (const std::string& line : lines.Take()) EXPECT_TRUE(line.starts_with("info")) << line;
}

TEST_F(HarrowenPlatformTest, KeepsTheTokenOfAnAccountThatIsMadeAfterItsEnd) {
    std::string id;
    {
        HarrowenPlatform platform(build);
        // The platform ends without a single frame, so the answer about its new account can only
        // arrive after its end.
        id = platform.Identification().Player().AccountId();
    }
    const std::string other = Engine::NewUuid();
    build.playerAccountId = other;
    // The next platform does not log in itself, so the file awaited below must come from the
    // request of the first one. It lies under the first player's id.
    build.options.ShouldSkipAuthentication = true;
    HarrowenPlatform next(build);
    Support::RunUntil(world, [&] {
        return std::filesystem::exists(folder / "AccountManager" / id / "platform_account_manager.json");
    });
    EXPECT_EQ(next.Identification().Player().AccountId(), other);
    // The late account belongs to the first player and must not be taken over by this one.
    EXPECT_FALSE(next.Account().Account());
}

TEST_F(HarrowenPlatformTest, SendsTheMetricsOfSampledPlayers) {
    build.hosts.TelemetryHost = "http://metrics.localhost:" + std::to_string(server.Port());
    build.options.ShouldSkipAuthentication = true;
    server.Answer("/v1/metrics", {.body = "{}"});
    HarrowenPlatform platform(build);
    platform.Metrics().CreateCounter("shots", "Shots fired")->Add(3, {{"jet", "Falcon"}});
    platform.Telemetry().Flush();
    // Before a sampling rate is set, neither the Flush nor half a minute of running may send
    // anything.
    world.RunFor(30);
    EXPECT_TRUE(server.Requests().empty());

    platform.Telemetry().UpdateSamplingRate(1);
    // The pause makes the platform send at once. The shots counted before the sampling rate was
    // set have been kept and are part of it.
    world.OnPause.Raise(true);
    Support::RunUntil(world, [&] { return !server.Requests().empty(); });
    // The metrics travel without the player's id.
    EXPECT_EQ(server.Requests()[0].Header(PlatformHeaders::PlayerId), "");
    Engine::Json resource = Sent(0)["resourceMetrics"][0];
    EXPECT_EQ(resource["resource"]["attributes"][0]["value"]["stringValue"], "stratolance:production");
    Engine::Json metric = resource["scopeMetrics"][0]["metrics"][0];
    EXPECT_EQ(metric["name"], "shots");
    Engine::Json session = resource["scopeMetrics"][0]["metrics"].back();
    EXPECT_EQ(session["name"], "harrowen.game.session_time_ms");
    // The world ran for 30 seconds, which is 30,000 ms; the margin of 100 allows for the length of
    // frames.
    EXPECT_NEAR(session["histogram"]["dataPoints"][0]["sum"].get<double>(), 30'000, 100);
    EXPECT_EQ(metric["sum"]["dataPoints"][0]["asDouble"], 3);
    // The label was given as Falcon and is sent in lower case.
    EXPECT_EQ(metric["sum"]["dataPoints"][0]["attributes"].back()["value"]["stringValue"], "falcon");
    world.RunFor(30);
    EXPECT_EQ(server.Requests().size(), 1u);

    world.OnPause.Raise(false);
    platform.Metrics().CreateHistogram("times")->Observe(0.5);
    // After the pause, sending goes on by itself, with neither a Flush nor another pause.
    world.RunFor(11);
    Support::RunUntil(world, [&] { return server.Requests().size() == 2; });
    // The new histogram comes first, so the shots that were already sent do not stand before it
    // again.
    EXPECT_EQ(Sent(1)["resourceMetrics"][0]["scopeMetrics"][0]["metrics"][0]["histogram"]["dataPoints"][0]["sum"], 0.5);
}

TEST_F(HarrowenPlatformTest, LeavesNothingBehindAfterAHundredBuilds) {
    for (int i = 0; i < 100; ++i) {
        HarrowenPlatform platform(build);
        // Platforms 0, 3, 6 and so on up to 99 get one short frame and so end with work under way;
        // the others end before any frame.
        if (i % 3 == 0) world.RunFrame(0.001);
    }
    HarrowenPlatform last(build);
    RunUntilDecided(last);
    EXPECT_EQ(last.Account().Status(), AuthenticationStatus::Authenticated);
    // A hundred builds and the last one make 101, so a session has to be counted even if its
    // platform never saw a frame.
    EXPECT_EQ(last.Identification().SessionCount(), 101);
}

TEST_F(HarrowenPlatformTest, MendsDamagedFilesAndRefusesStrangeIds) {
    build.options.ShouldSkipAuthentication = true;
    // Each platform in this test is a temporary that ends with its statement, so the next one
    // finds its files complete.
    std::string id = HarrowenPlatform(build).Identification().Player().AccountId();
    // The id becomes the name of a folder, and one with dots and a slash would lead out of it.
    build.playerAccountId = "../somebody";
    EXPECT_THROW(HarrowenPlatform{build}, std::invalid_argument);
    build.playerAccountId.clear();
    // The refused id has not replaced the stored one.
    EXPECT_EQ(HarrowenPlatform(build).Identification().Player().AccountId(), id);

    // The first content breaks off inside a string; the second is valid JSON whose id is no uuid.
    // Both must still lead to a usable id.
    for (const char* content : {"{\"accountId\": \"", "{\"accountId\": \"no uuid\"}"}) {
        Engine::ReplaceFile(folder / "player_data.json", content);
        EXPECT_TRUE(Engine::IsUuid(HarrowenPlatform(build).Identification().Player().AccountId())) << content;
    }
    EXPECT_TRUE(std::filesystem::exists(folder / "player_data.json.damaged"));
}

}  // namespace
