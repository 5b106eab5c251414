/*
 * Builds whole platforms against a local HTTP server and fake device classes, and checks what they
 * send, store, log and tell their handlers. The fixture holds the hosts, options and analytics
 * from which a builder is made, so a test changes these before it builds. Tests then run frames of
 * the world until a login, request or file appears. Many tests destroy a platform and build
 * another on the same data folder, which stands for a restart of the game. The old platform has to
 * be gone before the next Build, unless the shared state was reset.
 */
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/more/MoreServices.h"

#include <thread>

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "platform/core/Support.h"
#include "platform/services/userreport/UserReport.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"
#include "support/ScriptedServer.h"

using namespace Harrowen::Platform;

namespace {

/// Builds the platform with a fake authentication service.
struct HarrowenPlatformTest : testing::Test {
    // The initialisers of lines and folder read the world, so it must stay declared before them.
    // As the first member it is also destroyed last, after the server.
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    Support::HttpServer server;
    HarrowenPlatformOptions options{.ProjectId = "stratolance"};
    PlatformServiceHosts hosts;
    // Passed to each builder and kept by the fixture, so it collects the events of all platforms
    // that a test builds, in the order of the builds.
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();
    // The platform's files lie here. They survive the destruction of a platform within a test, and
    // tests read, damage or block them directly.
    std::filesystem::path folder = world.Options().data / "Production-Data";

    HarrowenPlatformTest() {
        // The server's port is known only at run time. Only this host is set here; a test that
        // wants telemetry or analytics requests adds their hosts itself.
        hosts.AuthenticationHost = "http://accounts.localhost:" + std::to_string(server.Port());
        // Creating an account returns the id from the request together with a fixed token, so
        // tests can recognise that token in later logins and in files.
        server.Handle("/accounts", [](const Support::HttpRequest& request) {
            Engine::Json account{{"id", Engine::ParseJson(request.body)["id"]}, {"securityToken", "secret"}};
            return Support::HttpAnswer{.body = Engine::JsonText({{"account", account}})};
        });
        // A login succeeds by default. Tests of refused logins replace this answer.
        server.Answer("/accounts:authenticate", {.body = "{}"});
    }
    // Copies the current hosts, options and analytics into a new builder, so later changes to
    // these fields don't reach it. The retry interval of 0 spares the tests the waiting time
    // between attempts.
    HarrowenPlatformBuilder Builder() const {
        return HarrowenPlatformBuilder(options)
            .WithServiceHosts(hosts)
            .WithNetworkingOptions({.ExponentialBackoffRetryIntervalInSeconds = 0})
            .WithAnalytics(analytics);
    }
    std::unique_ptr<HarrowenPlatform> Build() const { return Builder().Build(); }

    // Counts requests from 0 in the order of their arrival, whatever their route. It throws if the
    // request hasn't arrived, so a test has to wait for it first.
    Engine::Json Sent(size_t number) { return Engine::ParseJson(server.Requests().at(number).body); }
    /// Returns the number of sessions in a metrics request.
    static int SessionsIn(Engine::Json sent) {
        int sessions = 0;
        for (Engine::Json& metric : sent["resourceMetrics"][0]["scopeMetrics"][0]["metrics"]) {
            if (metric["name"] != "harrowen.platform.sdk.analytics.session_duration") continue;
            // A histogram may have several data points, each with its own count, so these are
            // added: points with the counts 1 and 2 make 3 sessions.
            for (Engine::Json& point : metric["histogram"]["dataPoints"]) sessions += point["count"].get<int>();
        }
        return sessions;
    }
    // Returns as soon as the login has ended, whether it succeeded or failed, so callers still
    // have to check the status.
    void RunUntilDecided(HarrowenPlatform& platform) {
        Support::RunUntil(world, [&] { return platform.Account().Status() != AuthenticationStatus::Authenticating; });
    }
};

TEST_F(HarrowenPlatformTest, CreatesAnAccountOnceAndLogsInAfterwards) {
    auto platform = Build();
    EXPECT_TRUE(platform->Identification().IsFirstSession());
    RunUntilDecided(*platform);
    EXPECT_EQ(platform->Account().Status(), AuthenticationStatus::Authenticated);
    const std::string id = platform->Identification().Player().AccountId();
    const std::string device = platform->Identification().DeviceId();
    EXPECT_TRUE(Engine::IsUuid(id));
    // The tenant joins the project id and the environment: "stratolance" becomes
    // "stratolance:production" although the fixture's options name no environment.
    EXPECT_EQ(Sent(0)["tenantId"], "stratolance:production");
    EXPECT_EQ(Sent(0)["accountData"]["fiu"], device);

    // Assigning Build() directly would construct the second platform while the first still exists,
    // and Build throws in that case.
    platform.reset();
    platform = Build();
    RunUntilDecided(*platform);
    EXPECT_EQ(platform->Identification().SessionCount(), 2);
    EXPECT_EQ(platform->Identification().DeviceId(), device);
    // Request 0 created the account. Request 1 goes to the login route with the id and token that
    // the first session stored, so no second account is made.
    EXPECT_EQ(server.Requests().at(1).target, "/accounts:authenticate");
    EXPECT_EQ(Sent(1)["accountId"], id);
    EXPECT_EQ(Sent(1)["securityToken"], "secret");
    // Looks into subfolders too, because the account manager keeps a file for each account in a
    // folder of its own.
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        EXPECT_EQ(int(entry.status().permissions()), Engine::PrivateFile) << entry.path();
    }
    // This file identifies the player but must not contain the token.
    EXPECT_THAT(Engine::ReadFile(folder / "player_data.json").value(), testing::Not(testing::HasSubstr("secret")));
}

TEST_F(HarrowenPlatformTest, StartsSilentlyWithoutServices) {
    // Removes the authentication host as well, so the login can only end as refused. Both handlers
    // must still be told, in the order in which they were added.
    hosts = {};
    std::vector<std::string> heard;
    auto platform =
        Builder()
            .WithUserReport()
            .WithDeepLink()
            .WithAuthenticationResultHandler([&](HarrowenPlatform&, const PlatformAuthenticationResult& result) {
                heard.push_back(result.Error ? "first refused" : "first");
            })
            .WithAuthenticationResultHandler(
                [&](HarrowenPlatform&, const PlatformAuthenticationResult&) { heard.push_back("second"); })
            .Build();
    for (int frame = 0; frame < 3; ++frame) world.RunFrame();
    EXPECT_EQ(platform->Account().Status(), AuthenticationStatus::Unauthenticated);
    EXPECT_THAT(heard, testing::ElementsAre("first refused", "second"));
    // Missing hosts are a permitted configuration: a single warning or error among the lines fails
    // the test.
    for (const std::string& line : lines.Take()) EXPECT_TRUE(line.starts_with("info")) << line;
}

TEST_F(HarrowenPlatformTest, CreatesTheRequestedServices) {
    options.ShouldSkipAuthentication = true;
    // The order matters, because the analytics event lists the services as one string and the test
    // compares it as a whole. Services that are asked for are appended after these.
    const std::string core =
        "AccountManager;CloudSave;DeviceInfo;Identification;Logging;Networking;PlayerConsent;PlayerProfile;Telemetry;"
        "TrackingTransparency;Analytics";
    std::filesystem::create_directories(world.Options().data / "settings");
    Engine::ReplaceFile(world.Options().data / "settings/DeepLinkConfig.json", R"({"domains": ["go.example.com"]})");
    auto platform = Build();
    EXPECT_FALSE(platform->Services().UserReport);
    EXPECT_FALSE(platform->Services().DeepLink);
    EXPECT_EQ(HarrowenPlatform::SharedInstance(), platform.get());
    // A second Build must throw instead of replacing the shared instance. It also leaves no event
    // behind, which is why only two events are expected below.
    EXPECT_THROW(Build(), std::logic_error);
    // Destroying the platform frees the place of the shared instance, so the builder may build
    // again.
    platform.reset();
    EXPECT_FALSE(HarrowenPlatformBuilder::IsAlreadyBuilt());

    platform = Builder()
                   .WithServices(MoreServices())
                   .WithAdjust("token")
                   .WithSingular()
                   .WithUserReport()
                   .WithDeepLink()
                   .WithPurchases({})
                   .WithMetagameConnection("127.0.0.1", 1, "main")
                   .Build();
    EXPECT_TRUE(platform->Services().UserReport && platform->Services().DeepLink);
    EXPECT_TRUE(platform->Services().Purchases && platform->Services().MetagameConnection);
    auto& builds = analytics->events["PlatformSDKInitialized"];
    ASSERT_EQ(builds.size(), 2u);
    EXPECT_EQ(builds[0]["enabled_services"], core);
    // The order is the platform's own and not that of the calls: Singular precedes Adjust although
    // Adjust was requested first. Purchases exist as a service but aren't part of this list.
    EXPECT_EQ(builds[1]["enabled_services"], core + ";Singular;Adjust;DeepLink;UserReport;MetagameConnection");
    EXPECT_EQ(analytics->events["DeviceParameters"].size(), 2u);
    // An empty project id is refused by the builder's constructor, before Build is called.
    EXPECT_THROW(HarrowenPlatformBuilder({.ProjectId = ""}), std::invalid_argument);
}

TEST_F(HarrowenPlatformTest, LogsWhyItCannotConnectToTheMetagame) {
    const auto platform = Builder()
                              .WithLoggerOptions({.LogLevel = PlatformLogLevel::Info})
                              .WithMetagameConnection("127.0.0.1", 1, "main")
                              .Build();
    const auto connecting = platform->Services().MetagameConnection->Connect();
    // The awaited value is an error, so true means that the connection failed. Nothing is expected
    // to listen on port 1.
    EXPECT_TRUE(Support::Await(world, connecting));
    EXPECT_THAT(lines.Take(), testing::Contains(testing::HasSubstr("[MetagameConnection] failed to connected due to")));
}

TEST_F(HarrowenPlatformTest, MeasuresMetagameRequestsOfAtLeastAMillisecond) {
    using std::chrono::milliseconds, std::chrono::steady_clock;
    Support::ScriptedServer metagame;
    // Echoes the request, so that the answer can be read as the same type that was sent.
    metagame.Answer("a.b.c", [](auto& request) { return request.body; });
    const auto platform = Builder().WithMetagameConnection("127.0.0.1", metagame.Port(), "main").Build();
    MetagameConnection& connection = *platform->Services().MetagameConnection;
    EXPECT_FALSE(Support::Await(world, connection.Connect()));
    const auto durations = platform->Metrics().GetInstrument("harrowen.platform.sdk.metagame.request_duration_ms");
    // Taking the values empties the instrument. From here on a value means that a request was
    // measured since the previous Take.
    durations->Take();
    const auto isMeasured = [&](milliseconds delay) {
        const auto asking = connection.Request<PlayerAccount>("a.b.c", PlayerAccount());
        // Sleeping before the first frame runs makes the request last at least as long as the
        // delay, since its answer is only noticed in a frame.
        std::this_thread::sleep_for(delay);
        while (!asking.Done()) world.RunFrame(0.001);
        return durations->Take().has_value();
    };
    EXPECT_TRUE(isMeasured(milliseconds(2)));
    // The outer clock covers the whole call. If it shows less than 1 ms, the request within was
    // shorter still and must not be counted. Slower attempts prove nothing and are skipped, hence
    // the many repetitions.
    for (int attempt = 0; attempt < 50; ++attempt) {
        const auto start = steady_clock::now();
        const bool isCounted = isMeasured(milliseconds(0));
        // Some requests take longer if the computer is busy.
        if (steady_clock::now() - start < milliseconds(1)) EXPECT_FALSE(isCounted);
    }
}

TEST_F(HarrowenPlatformTest, SellsToTheCurrentPlayer) {
    options.ShouldSkipAuthentication = true;
    std::vector<std::string> buyers;
    // Stands in for the phone's store: it notes the ids passed to setCustomPlayerId and answers
    // all calls with an empty value. It has to be in place before Build starts the purchases.
    Engine::Device::Of(world).SetClass(
        "BillingManager", [&](std::string_view method, const auto& arguments, const Engine::DeviceListener&) {
            if (method == "setCustomPlayerId") buyers.push_back(arguments.at(0).template get<std::string>());
            return Engine::Json();
        });
    const auto platform = Builder().WithPurchases({}).Build();
    PlayerAccount next;
    next.Id = Engine::NewUuid();
    platform->Identification().UpdatePlayer(next);
    // Requires exactly one call. Building alone must not name a buyer; the change of player must.
    EXPECT_THAT(buyers, testing::ElementsAre(next.Id));
    EXPECT_EQ(analytics->events["purchases:FlowStart_InitializationStarted"].size(), 1u);
}

TEST_F(HarrowenPlatformTest, ContinuesWithoutServicesThatCannotStart) {
    options.ShouldSkipAuthentication = true;
    lines.Take();
    // Two of the three services lack something: CrossPromo needs WithServices and PopupOffers need
    // a configuration. Each is logged and left out, while Playtest still starts and ends the list
    // of enabled services.
    auto platform = Builder().WithCrossPromo().WithPlaytest().WithPopupOffers({}).Build();
    const auto told = lines.Take();
    EXPECT_THAT(told, testing::Contains(testing::StartsWith(
                          "error: PopupOffers will not be initialized due to missing LiveOps config.")));
    EXPECT_THAT(told, testing::Contains(
                          testing::HasSubstr("CrossPromo was asked for, but isn't available. It needs WithServices")));
    EXPECT_THAT(analytics->events["PlatformSDKInitialized"][0]["enabled_services"],
                testing::EndsWith("TrackingTransparency;Analytics;Playtest"));
}

TEST_F(HarrowenPlatformTest, RecognisesInstallationsOfOlderVersions) {
    options.ShouldSkipAuthentication = true;
    // This temporary platform is destroyed at the end of the statement, which permits the next
    // Build. It shows that a device without older data isn't taken for a reinstallation.
    EXPECT_FALSE(Build()->Identification().IsReinstall());
    // Answers as a device that still holds the ids of an older version. The stored first id
    // becomes the device id, and the app id "old-game" is handed through, so the current
    // installation is called "of old-game".
    Engine::Device::Of(world).SetClass(
        "riz.ovivididazorada.zeruvavo.PlatformIdentification",
        [](std::string_view method, const auto& arguments, const Engine::DeviceListener&) -> Engine::Json {
            if (method == "getLegacyFirstInstallId") return "first";
            if (method == "getLegacyFirstInstallTimestamp") return 1'500'000'000;
            if (method == "getLegacyInstallId") return "of " + arguments.at(0).template get<std::string>();
            return {};
        });
    const auto platform = Builder().WithAnalytics(AnalyticsOptions{.LegacyAndroidQuarnAppId = "old-game"}).Build();
    const PlatformIdentification& who = platform->Identification();
    EXPECT_TRUE(who.IsReinstall());
    EXPECT_EQ(who.DeviceId(), "first");
    EXPECT_EQ(who.FirstInstall().gameInstallTimestamp, 1'500'000'000);
    EXPECT_EQ(who.CurrentInstall().gameInstallId, "of old-game");
    EXPECT_GT(who.CurrentInstall().gameInstallTimestamp, 1'500'000'000);
}

TEST_F(HarrowenPlatformTest, CanBeDestroyedByAResultHandler) {
    std::unique_ptr<HarrowenPlatform> platform;
    int heard = 0;
    // The handler destroys the platform while the platform is calling it. Since the same handler
    // is added twice, a count of 2 would mean that the list of handlers was still being worked
    // through after the destruction.
    auto end = [&](HarrowenPlatform&, const PlatformAuthenticationResult& result) {
        heard += result.Player != nullptr;
        platform.reset();
    };
    platform = Builder().WithAuthenticationResultHandler(end).WithAuthenticationResultHandler(end).Build();
    Support::RunUntil(world, [&] { return !platform; });
    EXPECT_EQ(heard, 1);
}

TEST_F(HarrowenPlatformTest, CanBeDestroyedWhileThePlayerSignsIn) {
    Engine::DeviceListener answer;
    Engine::Device::Of(world).SetClass(
        "PlayGamesPlatform", [&](std::string_view method, const auto&, const Engine::DeviceListener& listener) {
            // Keeps the listener instead of answering, so the sign-in stays open until the test
            // decides to end it.
            if (method == "manuallyAuthenticate") answer = listener;
            return Engine::Json();
        });
    bool isTold = false;
    PlatformAccountManagerOptions accounts;
    accounts.GooglePlayGamesOptions = {true, [&](const Result<>&) { isTold = true; }};
    auto platform = Builder().WithAccountManagerOptions(accounts).Build();
    Support::RunUntil(world, [&] { return bool(answer); });
    platform.reset();
    // The device answers after the platform is gone. The kept listener must not reach into the
    // destroyed platform or call the game's callback.
    answer("onSignIn", {"Canceled"});
    // A callback that was merely postponed to a later frame would show up during these frames.
    for (int i = 0; i < 5; ++i) world.RunFrame();
    EXPECT_FALSE(isTold);
}

TEST_F(HarrowenPlatformTest, StoresTheTokenOfAnAccountCreatedAfterItsDestruction) {
    // The platform ends with this statement, before any frame has run to handle the answer to its
    // request for an account.
    const std::string id = Build()->Identification().Player().AccountId();
    const std::string other = Engine::NewUuid();
    options.ShouldSkipAuthentication = true;
    auto next = Builder().WithPlayer(other).Build();
    // The answer must still be stored, and in the folder of the account it belongs to, although
    // another player is active by now.
    Support::RunUntil(world, [&] {
        return std::filesystem::exists(folder / "AccountManager" / id / "platform_account_manager.json");
    });
    EXPECT_EQ(next->Identification().Player().AccountId(), other);
    // The new platform skipped authentication and has another player, so it must not take over the
    // account that arrived late.
    EXPECT_FALSE(next->Account().Account());
}

TEST_F(HarrowenPlatformTest, LogsInToTheAccountThatThePreviousInstanceCreated) {
    // The id is chosen in advance because the server's answer has to name the same player that
    // both builders are given.
    const std::string made = R"({"account": {"id": ")" + Engine::NewUuid() + R"(", "securityToken": "secret"}})";
    const std::string id = Engine::ParseJson(made)["account"]["id"];
    // The first platform's request gets the account; the second one's is refused with 409 because
    // the id is taken. The delay lets the first answer be stored before the refusal arrives, so
    // the second platform finds a token to log in with.
    server.Answers("/accounts", {{.body = made}, {.status = 409, .delay = std::chrono::milliseconds(100)}});
    Builder().WithPlayer(id).Build();
    const auto next = Builder().WithPlayer(id).Build();
    RunUntilDecided(*next);
    ASSERT_EQ(next->Account().Status(), AuthenticationStatus::Authenticated);
    // The refusal carries no token, so this one can only come from the answer to the destroyed
    // platform.
    EXPECT_EQ(next->Account().Account()->SecurityToken, "secret");
}

TEST_F(HarrowenPlatformTest, ReportsARefusedLoginWithItsOwnStatus) {
    // Creates the account first, so that the next platform uses the login route whose answers are
    // replaced below.
    RunUntilDecided(*Build());
    const auto platform = Build();
    std::vector<int> heard;
    const auto failed =
        platform->Account().OnFailedToAuthenticate().Subscribe([&](const auto& error) { heard.push_back(error.Code); });
    // Each round sets the answer before it asks again. The error code must be the status of that
    // very answer: 401 in the first round and 404 in the second.
    for (int status : {401, 404}) {
        server.Answer("/accounts:authenticate", {.status = status});
        platform->Account().Authenticate();
        RunUntilDecided(*platform);
    }
    EXPECT_THAT(heard, testing::ElementsAre(401, 404));
    EXPECT_EQ(platform->Account().Status(), AuthenticationStatus::Unauthenticated);
}

TEST_F(HarrowenPlatformTest, AForgottenPlatformGoesOn) {
    int logins = 0;
    HarrowenPlatformBuilder builder = Builder();
    builder.WithAuthenticationResultHandler([&](auto&, const auto& result) { logins += result.Player != nullptr; });
    const auto first = builder.Build();
    // Forgets the shared instance without destroying it, so a second platform can be built while
    // the first is still alive. Both must finish their logins, which makes two results with a
    // player.
    HarrowenPlatform::ResetState();
    EXPECT_FALSE(HarrowenPlatform::SharedInstance());
    const auto second = builder.Build();
    Support::RunUntil(world, [&] { return logins == 2; });
    EXPECT_EQ(HarrowenPlatform::SharedInstance(), second.get());
}

TEST_F(HarrowenPlatformTest, RemembersThePlayerOfEachInstallation) {
    options.ShouldSkipAuthentication = true;
    PlayerAccount first, second;
    first.Id = Engine::NewUuid();
    second.Id = Engine::NewUuid();
    Build()->Identification().UpdatePlayer(first);
    const auto platform = Build();
    platform->Identification().UpdatePlayer(second);
    // The first build stored the first player with the installation. Changing to the second player
    // replaces only the current player in the file; both the first and the current installation
    // keep the one they began with.
    EXPECT_EQ(platform->Identification().FirstInstall().player.accountId, first.Id);
    const Engine::Json stored = Engine::ParseJson(*Engine::ReadFile(folder / "platform_identification.json"));
    EXPECT_EQ(stored["player"]["accountId"], second.Id);
    EXPECT_EQ(stored["currentInstall"]["player"]["accountId"], first.Id);
}

TEST_F(HarrowenPlatformTest, StoresTheInstallationOnceTheDiskIsWritable) {
    options.ShouldSkipAuthentication = true;
    const std::filesystem::path file = folder / "platform_identification.json";
    // A directory takes the place of the file. Having an entry of its own, it isn't empty and
    // can't simply be replaced, so storing fails at first.
    std::filesystem::create_directories(file / "in the way");
    std::string device;
    {
        const auto platform = Build();
        device = platform->Identification().DeviceId();
        std::filesystem::remove_all(file);
        PlayerAccount account;
        account.Id = Engine::NewUuid();
        // The change of player causes another attempt to store, now with nothing in the way. It
        // must write the device id that existed only in memory until then.
        platform->Identification().UpdatePlayer(account);
    }
    EXPECT_EQ(Build()->Identification().DeviceId(), device);
}

TEST_F(HarrowenPlatformTest, SendsTheMetricsOfSampledPlayers) {
    hosts.TelemetryHost = "http://metrics.localhost:" + std::to_string(server.Port());
    options.ShouldSkipAuthentication = true;
    server.Answer("/v1/metrics", {.body = "{}"});
    auto platform = Builder().WithNetworkingOptions({.EnablePlatformHeaders = true}).Build();
    platform->Metrics().CreateCounter("shots", "Shots fired")->Add(3, {{"jet", "Falcon"}});
    // Even an explicit flush sends nothing in the following 30 seconds, because the player isn't
    // sampled yet.
    platform->Telemetry().Flush();
    world.RunFor(30);
    EXPECT_TRUE(server.Requests().empty());

    // A rate of 1 samples every player. The counter from before this call must be part of the
    // request, so values are kept while the player isn't sampled.
    platform->Telemetry().UpdateSamplingRate(1);
    world.OnPause.Raise(true);
    Support::RunUntil(world, [&] { return !server.Requests().empty(); });
    // The platform headers are switched on, yet requests with metrics must not name the player.
    EXPECT_EQ(server.Requests()[0].Header(PlatformHeaders::PlayerId), "");
    Engine::Json resource = Sent(0)["resourceMetrics"][0];
    EXPECT_EQ(resource["resource"]["attributes"][0]["value"]["stringValue"], "stratolance:production");
    std::map<std::string, Engine::Json> metrics;
    for (Engine::Json& metric : resource["scopeMetrics"][0]["metrics"]) metrics[metric["name"]] = metric;
    EXPECT_EQ(metrics["shots"]["sum"]["dataPoints"][0]["asDouble"], 3);
    // Values of tags are sent in lower case: "Falcon" becomes "falcon".
    EXPECT_EQ(metrics["shots"]["sum"]["dataPoints"][0]["attributes"].back()["value"]["stringValue"], "falcon");
    EXPECT_TRUE(metrics.contains("harrowen.platform.sdk.build_time_ms"));
    const Engine::Json& session = metrics["harrowen.game.session_time_ms"]["histogram"]["dataPoints"][0];
    // The session has lasted the 30 seconds that the world ran, which is 30,000 ms. The tolerance
    // leaves room for the frames run while waiting.
    EXPECT_NEAR(session["sum"].get<double>(), 30'000, 100);
    // While the game is paused, no second request may follow.
    world.RunFor(30);
    EXPECT_EQ(server.Requests().size(), 1u);

    world.OnPause.Raise(false);
    platform->Metrics().CreateHistogram("times")->Observe(0.5);
    world.RunFor(11);
    Support::RunUntil(world, [&] { return server.Requests().size() == 2; });
    EXPECT_EQ(Sent(1)["resourceMetrics"][0]["scopeMetrics"][0]["metrics"][0]["histogram"]["dataPoints"][0]["sum"], 0.5);
}

TEST_F(HarrowenPlatformTest, SendsTheLastMetricsWhenTheGameEnds) {
    hosts.TelemetryHost = "http://metrics.localhost:" + std::to_string(server.Port());
    // Events go to a port where no listener is expected, so the fixture's server receives nothing
    // but metrics and its requests can be counted.
    hosts.AnalyticsHost = "http://127.0.0.1:1";
    analytics.reset();  // the platform's own analytics measure the session
    options.ShouldSkipAuthentication = true;
    server.Answer("/v1/metrics", {.body = "{}"});
    // Tracking has to begin before the scene loads. Both happen before the platform exists, so it
    // has to pick up a loading time measured earlier.
    GameMetrics::TrackFirstScene();
    world.GetScenes().Define("FirstScene", [](Engine::Scene&) {});
    auto scene = world.GetScenes().Load("FirstScene");
    Support::RunUntil(world, [&] { return scene.Done(); });
    TelemetryOptions telemetry;
    telemetry.SamplingRate = 1;
    telemetry.GameMetrics.Enabled = true;
    auto platform = Builder().WithTelemetry(telemetry).WithNetworkingOptions({.EnablePlatformHeaders = true}).Build();
    try {
        throw std::runtime_error("expected");
    } catch (...) {
        // Works on the exception being handled, so it has to be called inside the catch block. It
        // provides the value for exception_count.
        Engine::LogCurrentException("in this test");
    }
    world.RunFrame(0.001);
    // No frame runs after this call, so the last metrics must have been delivered by the time it
    // returns.
    world.Quit();
    ASSERT_EQ(server.Requests().size(), 1u);
    EXPECT_EQ(server.Requests()[0].Header(PlatformHeaders::PlayerId), "");
    for (const char* name :
         {"exception_count", "splash_screen_time_ms", "first_scene_loading_time_ms", "session_time_ms"}) {
        EXPECT_THAT(server.Requests()[0].body, testing::HasSubstr(name));
    }
    EXPECT_EQ(SessionsIn(Sent(0)), 1);
}

/// Other services that the game keeps may use the analytics.
TEST_F(HarrowenPlatformTest, EndsTheSessionWithThePlatformEvenIfTheGameKeepsTheAnalytics) {
    hosts.TelemetryHost = "http://metrics.localhost:" + std::to_string(server.Port());
    hosts.AnalyticsHost = "http://127.0.0.1:1";
    analytics.reset();
    options.ShouldSkipAuthentication = true;
    server.Answer("/v1/metrics", {.body = "{}"});
    TelemetryOptions telemetry;
    telemetry.SamplingRate = 1;
    auto platform = Builder().WithTelemetry(telemetry).Build();
    // This second owner keeps the analytics alive, so their destructor can't be what ends the
    // session and stores the waiting events. Destroying the platform has to do it.
    const auto kept = platform->Services().Analytics;
    kept->SendEvent("LastEvent", {}, false);
    platform.reset();
    const auto events = Engine::ReadFile(world.Options().data / "analytics_events.txt");
    EXPECT_THAT(events.value_or(""), testing::HasSubstr("LastEvent")) << "the next platform sends it";
    // An event after the end must do no harm, and it must not begin or count another session.
    kept->SendEvent("TooLate", {}, false);
    Support::RunUntil(world, [&] { return !server.Requests().empty(); });
    EXPECT_EQ(SessionsIn(Sent(0)), 1);
}

/// The stored status is that of the country in which the player has first started the game.
TEST_F(HarrowenPlatformTest, SendsNoEventsFromACountryWithALawOnConsentUntilThePlayerConsents) {
    // Simulates a player who first started where no consent was needed, while the device now
    // reports Germany. The stored answer must not count there.
    world.GetPreferences().SetInt("ZORV_PLAYER_CONSENT_VALUE", int(DataCollectionConsentStatus::NotApplicable));
    Engine::Device::Of(world).SetClass("DeviceInfo", [](std::string_view method, const auto&, const auto&) {
        return method == "getRegionCode" ? Engine::Json("DE") : Engine::Json();
    });
    hosts.AnalyticsHost = "http://events.localhost:" + std::to_string(server.Port());
    analytics.reset();
    options.ShouldSkipAuthentication = true;
    server.Answer("/events", {.body = "{}"});
    const auto platform = Build();
    for (int i = 0; i < 100; ++i) {
        world.RunFrame(1);
        // Frames advance the world's clock by a second each, but requests travel in real time. The
        // short sleep gives an unwanted one the chance to arrive.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(server.Requests().empty());
    platform->PlayerConsent().ConsentToDataCollection();
    EXPECT_TRUE(Support::StepUntil([&] { world.RunFrame(1); }, [&] { return !server.Requests().empty(); }));
}

TEST_F(HarrowenPlatformTest, SendsMetricsOfAnInstanceThatWasDestroyed) {
    hosts.TelemetryHost = "http://metrics.localhost:" + std::to_string(server.Port());
    options.ShouldSkipAuthentication = true;
    server.Answer("/v1/metrics", {.body = "{}"});
    TelemetryOptions telemetry;
    telemetry.SamplingRate = 1;
    auto platform = Builder().WithTelemetry(telemetry).Build();
    platform->Metrics().CreateCounter("accounts")->Add(1);
    // No frame has run since the counter was raised, so the metrics have to be handed over during
    // destruction and sent while later frames run.
    platform.reset();
    Support::RunUntil(world, [&] { return !server.Requests().empty(); });
    EXPECT_THAT(server.Requests()[0].body, testing::HasSubstr("accounts"));
}

TEST_F(HarrowenPlatformTest, UnhandledExceptionsAreLoggedWithThePlayer) {
    options.ShouldSkipAuthentication = true;
    auto platform = Build();
    lines.Take();
    // The exception leaves a posted action, where no code of the game catches it. The log line
    // must still carry its message and the player's id.
    world.Post([] { throw std::runtime_error("expected"); });
    for (int frame = 0; frame < 3; ++frame) world.RunFrame();
    const std::string& player = platform->Identification().Player().AccountId();
    EXPECT_THAT(lines.Take(),
                testing::Contains(testing::AllOf(testing::StartsWith("error: Unhandled exception"),
                                                 testing::HasSubstr("\"ErrorMessage\": \"expected\""),
                                                 testing::HasSubstr("\"PlayerID\": \"" + player + "\""))));
}

TEST_F(HarrowenPlatformTest, CountsDifferencesBetweenTwoIdentifications) {
    options.ShouldSkipAuthentication = true;
    auto platform = Build();
    const auto own = IdentificationAnswers::Of(platform->Identification(), platform->TrackingTransparency());
    auto other = own;
    other.SessionCount = 7;
    other.FirstInstall.gameVersion = "0.1";
    // Compares the answers, then empties one counter and returns a tag's value for each of its
    // points. The other counter keeps what it has gathered.
    auto tagsAfter = [&](const IdentificationAnswers& answers, const char* counter, const char* tag) {
        platform->IdentificationInstrumentation().CheckFieldMismatch(own, answers);
        std::vector<std::string> values;
        const auto metric = platform->Metrics().GetInstrument(counter)->Take();
        for (const MetricPoint& point : metric->DataPoints) values.push_back(point.Attributes.at(tag));
        return values;
    };
    constexpr const char* Comparisons = "identification.refactor_migration_comparison";
    constexpr const char* Fields = "identification.refactor_migration_mismatching_field";
    EXPECT_THAT(tagsAfter(own, Comparisons, "is_matching"), testing::ElementsAre("true"));
    EXPECT_THAT(tagsAfter(other, Comparisons, "is_matching"), testing::ElementsAre("false"));
    // Two comparisons with these answers have run by now, but equal tags share a point, so each
    // differing field is listed once.
    EXPECT_THAT(tagsAfter(other, Fields, "field"), testing::ElementsAre("firstinstall", "sessioncount"));
    // The alternative identification returns no values yet.
    EXPECT_THAT(tagsAfter(PlatformIdentificationAlternate().Answers(), Fields, "field"),
                testing::IsSupersetOf({"player", "deviceid", "environment", "currentsessionstartdate"}));
}

TEST_F(HarrowenPlatformTest, AHundredBuildsLeakNothing) {
    // Simulates a phone's store that never answers.
    Engine::Device::Of(world).SetClass("BillingManager", [](auto...) { return Engine::Json(); });
    auto build = [this] {
        return Builder()
            .WithUserReport()
            .WithMetagameConnection("127.0.0.1", 1, "main")
            .WithPurchases({.productConfigs = {{"gold"}}})
            .Build();
    };
    // Observes the purchases of the first build without owning them. The store doesn't answer, so
    // a waiting callback could keep them alive.
    const std::weak_ptr<Purchases> purchases = build()->Services().Purchases;
    world.RunFrame(0.001);
    // Measured after one complete build, so that objects made once for all platforms aren't taken
    // for a leak.
    const size_t keptBefore = world.GetScenes().Kept().Roots().size();
    for (int i = 1; i < 100; ++i) {
        auto platform = build();
        // Only every third platform gets a frame; the others are destroyed before they have run at
        // all.
        if (i % 3 == 0) world.RunFrame(0.001);
    }
    world.RunFrame(0.001);
    EXPECT_TRUE(purchases.expired());
    EXPECT_EQ(world.GetScenes().Kept().Roots().size(), keptBefore);
    EXPECT_FALSE(world.OnPause.HasHandlers());
    auto last = Build();
    RunUntilDecided(*last);
    EXPECT_EQ(last->Account().Status(), AuthenticationStatus::Authenticated);
    // One build before the loop, 99 within it and this one make 101 sessions.
    EXPECT_EQ(last->Identification().SessionCount(), 101);
}

TEST_F(HarrowenPlatformTest, ReplacesDamagedFilesAndRefusesInvalidIds) {
    options.ShouldSkipAuthentication = true;
    std::string id = Build()->Identification().Player().AccountId();
    // Ids name folders on the disk, so one that leads out of its folder must be refused. The
    // failed Build must neither change the stored player nor block the next Build.
    EXPECT_THROW(Builder().WithPlayer("../somebody").Build(), std::invalid_argument);
    EXPECT_EQ(Build()->Identification().Player().AccountId(), id);

    // The first text breaks off in the middle of the JSON; the second is well formed but its id is
    // no UUID. Both must lead to a new, valid id.
    for (const char* content : {"{\"accountId\": \"", "{\"accountId\": \"no uuid\"}"}) {
        Engine::ReplaceFile(folder / "player_data.json", content);
        EXPECT_TRUE(Engine::IsUuid(Build()->Identification().Player().AccountId())) << content;
    }
    // A damaged file is set aside under another name instead of being lost.
    EXPECT_TRUE(std::filesystem::exists(folder / "player_data.json.damaged"));
}

}  // namespace
