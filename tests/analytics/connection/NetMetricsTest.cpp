/*
 * Tests how the quality of a connection is measured during a match and reported afterwards. The
 * first test covers the two number lists behind the statistics. The others start and stop matches
 * in one room with made-up round-trip times and check two outputs: the event that reaches a
 * listener at the end of a match, and the JSON report posted to a local HTTP server. Reports that
 * fail are kept and sent again with later matches, so several tests count requests or tell reports
 * apart by their ping.
 */
#include <gmock/gmock.h>

#include "analytics/connection/NetMetricsQV.h"
#include "engine/base/Files.h"
#include "engine/world/World.h"
#include "libs/installation/GDPRHelper.h"
#include "support/Await.h"
#include "support/HttpServer.h"

using namespace Dravo;
using testing::ElementsAre;

TEST(NetMetricsLists, KeepTheLastValuesOrAllInOrder) {
    EXPECT_THROW(WindowAccumulatedLinkedList(0), std::invalid_argument);
    WindowAccumulatedLinkedList window(2);
    // There is no last value to change yet, so this throws, just as a window without room for any
    // value does.
    EXPECT_THROW(window.ChangeLast(1), std::invalid_argument);
    window.AddLast(30);
    EXPECT_EQ(window.DiffLastTwo(), 0);
    window.AddLast(40);
    window.ChangeLast(50);
    // The window holds two values, so 30 drops out. The 40 has been changed to 50, which leaves 50
    // + 70 = 120 and a difference of 20.
    window.AddLast(70);
    EXPECT_EQ(window.Count(), 2);
    EXPECT_EQ(window.Sum(), 120);
    EXPECT_EQ(window.DiffLastTwo(), 20);

    NetMetricsSortedList list;
    EXPECT_THAT((std::array{list.Mean(), list.Median(), list.Min(), list.Max()}), ElementsAre(-1, -1, -1, -1));
    for (double value : {30, 10, 20}) list.Add(value);
    EXPECT_EQ(list.Median(), 20);
    list.Add(60);
    // Sorted, the values are 10, 20, 30 and 60. With an even count, the median is the mean of the
    // middle two, (20 + 30) / 2 = 25.
    EXPECT_THAT((std::array{list.Mean(), list.Median(), list.Min(), list.Max()}), ElementsAre(30, 25, 10, 60));
}

namespace {
// Prepares a world whose settings file sends reports to the local server, and gives the consent
// without which none are sent. The settings have to be written before a match starts.
struct NetMetricsTest : testing::Test {
    static constexpr auto Room = NetMetricsGameRoom::Gameplay;

    Support::HttpServer server;
    Engine::World world;
    int rtt = 0, loss = 2;
    std::vector<AnalyticsParameters> events;
    Engine::Subscription listening;

    NetMetricsTest() {
        std::filesystem::create_directories(world.Options().data / "settings");
        Engine::ReplaceFile(world.Options().data / "settings/NetMetricsData.json",
                            R"({"gameID": "planes", "access": {"productionUrl": ")" + server.Url("") + R"("}})");
        server.Answer("/client", {});
        GDPRHelper::GrantConsent();
    }
    void Start(const std::string& match = {}) {
        // The callbacks read rtt and loss when they are called, so a test can change the values
        // during a match. If Initialize ends an earlier match, its event still reaches the
        // listener of the earlier Start, which is replaced only afterwards.
        NetMetricsQV::Initialize({[this] { return rtt; }, [this] { return loss; }}, Room, "europe", match);
        listening = NetMetricsQV::AddListener(Room, [this](auto& name, auto& parameters, bool) {
            EXPECT_EQ(name, "NetMetrics");
            events.push_back(parameters);
        });
    }
    void Sample(int value) {
        rtt = value;
        // Thirty frames of one second each make up the time for one sample.
        for (int second = 0; second < 30; ++second) world.RunFrame(1);
    }
    std::vector<Engine::Json> Reports(size_t count) {
        // Requests arrive in real time on the server's side, so the world keeps running until
        // enough of them are there. More than count may be returned.
        Support::RunUntil(world, [&] { return server.Requests().size() >= count; });
        std::vector<Engine::Json> reports;
        for (auto& request : server.Requests()) reports.push_back(Engine::ParseJson(request.body));
        return reports;
    }
};
}  // namespace

TEST_F(NetMetricsTest, ReportsTheConnectionOfAMatch) {
    using enum NetMetricsQV::ConnectionState;
    Start();
    for (int value : {0, 100, 120, 110}) Sample(value);
    // Only a change to Disconnected counts: the repeated one is ignored and the one after
    // Connected counts again, which makes 2.
    for (auto state : {Disconnected, Disconnected, Connected, Disconnected})
        NetMetricsQV::ConnectionStateChanged(Room, state);
    // Stop takes a last sample. The value is capped at 20,000: (100 + 120 + 110 + 20,000) / 4
    // gives the 5082.5 expected below, and the first sample of 0 isn't counted at all.
    rtt = 25'000;
    NetMetricsQV::Stop(Room);
    // Stopping a room that has already stopped must not send a second event.
    NetMetricsQV::Stop(Room);

    ASSERT_EQ(events.size(), 1u);
    AnalyticsParameters& event = events[0];
    // The median is over the averages of the round-trip time after each sample: 100, 110, 110 and 5082.5.
    EXPECT_EQ(event["ping_median"], "110");
    EXPECT_EQ(event["ping_max"], "5082.5");
    EXPECT_EQ(event["packet_loss_mean"], "2");
    EXPECT_EQ(event["disconnection_rate"], "2");
    EXPECT_EQ(event["rollbacks"], "-1");
    EXPECT_EQ(event["room"], "Gameplay");
    const Engine::Json report = Reports(1)[0];
    // The report has whole numbers where the event keeps the fraction.
    EXPECT_EQ(report["PingMax"], 5082);
    EXPECT_EQ(report["JitterMin"], 5);
    EXPECT_EQ(report["DisconnectionTime"], 2);
    EXPECT_EQ(report["Room"], "gameplay");
    EXPECT_EQ(report["ServerRegion"], "europe");
    EXPECT_EQ(report["GameID"], "planes");
    EXPECT_EQ(report["Time"].get<std::string>().size(), 20u);
}

TEST_F(NetMetricsTest, StartingAnotherMatchEndsThePreviousOne) {
    Start("m1");
    Sample(50);
    // Starting with the same match name carries on the running measurement: no event is sent and
    // the ping stays at 50. Another name ends it and begins with a ping of -1, which means no
    // sample yet.
    Start("m1");
    EXPECT_EQ(events.size(), 0u);
    EXPECT_EQ(NetMetricsQV::SharedInstance(Room)->Ping(), 50);
    Start("m2");
    EXPECT_EQ(events.size(), 1u);
    EXPECT_EQ(NetMetricsQV::SharedInstance(Room)->Ping(), -1);
    NetMetricsQV::Stop(Room);
    EXPECT_EQ(events.size(), 2u);
    EXPECT_EQ(events[1]["ping_mean"], "50") << "a last sample is taken at the end";
}

TEST_F(NetMetricsTest, TriesEachReportFourTimes) {
    server.Answer("/client", {.status = 500});
    rtt = 77;
    Start();
    NetMetricsQV::Stop(Room);
    // Later matches measure nothing, so their reports differ from the first one, which countTries
    // recognizes by its whole body.
    rtt = 0;
    const Engine::Json first = Reports(1)[0];
    const auto countTries = [&] { return std::ranges::count(Reports(server.Requests().size()), first); };
    const auto playAgain = [&] {  // Each start and stop of a match sends the waiting reports again.
        // The pause is in real time, because the server has to answer before the next match can
        // send the failed report again.
        const auto answered = std::chrono::steady_clock::now() + std::chrono::milliseconds(50);
        Support::RunUntil(world, [&] { return std::chrono::steady_clock::now() > answered; });
        Start();
        NetMetricsQV::Stop(Room);
    };
    // On a busy computer, the answer may come later than the next match.
    for (int match = 0; match < 100 && countTries() < 4; ++match) playAgain();
    // Two more matches show that no fifth try follows.
    for (int match = 0; match < 2; ++match) playAgain();
    EXPECT_EQ(countTries(), 4);
}

TEST_F(NetMetricsTest, SendsNothingWithoutThePlayersConsent) {
    const auto play = [this](int milliseconds) {
        rtt = milliseconds;
        Start();
        NetMetricsQV::Stop(Room);
    };
    server.Answer("/client", {.status = 500});
    play(10);
    Reports(1);  // this report fails, so it waits for the next match
    world.RunFrame(1);
    rtt = 20;
    Start();
    // Consent is withdrawn before the match ends, so the report with 20 must be dropped, and so
    // must the whole match with 30. Granting it again must not bring them back.
    GDPRHelper::RevokeConsent();
    NetMetricsQV::Stop(Room);
    play(30);
    GDPRHelper::GrantConsent();
    play(40);
    Support::RunUntil(world, [&] { return Reports(1).back()["PingMax"] == 40; });
    for (const Engine::Json& report : Reports(1)) EXPECT_THAT(report["PingMax"], testing::AnyOf(10, 40));
}

TEST_F(NetMetricsTest, AfterARestartReportsStillReachTheirOperatorButNoOther) {
    Support::HttpServer other;
    // The slow failure leaves requests unanswered when a run's world ends.
    server.Answer("/client", {.status = 500, .delay = std::chrono::milliseconds(20)});
    std::shared_ptr<NetMetricsSession> kept;
    // The game restarts while the reports are being sent.
    const auto playAndRestart = [&](const Support::HttpServer& used, int milliseconds, size_t requests) {
        Engine::World run;
        GDPRHelper::GrantConsent();
        // The variable kept lives outside the runs and hands the session, with its waiting
        // reports, from one world to the next.
        NetMetricsReporter::ContinueSession(kept);
        NetMetricsReporter::SetService(used.Url(""));
        rtt = milliseconds;
        Start();
        NetMetricsQV::Stop(Room);
        Support::RunUntil(run, [&] { return used.Requests().size() >= requests; });
    };
    size_t requests = 0;
    for (int match = 1; match <= 5; ++match) {
        // Each match sends its own report and repeats the waiting ones until they run out of
        // attempts. With four attempts, the five matches make 1 + 2 + 3 + 4 + 4 = 14 requests.
        requests += size_t(std::min(match, HttpRequestController::MostAttempts));
        playAndRestart(server, match, requests);
    }
    const std::vector<Engine::Json> reports = Reports(requests);
    EXPECT_EQ(std::ranges::count(reports, reports[0]), HttpRequestController::MostAttempts);
    for (const Engine::Json& report : reports) EXPECT_EQ(report["SessionID"], reports[0]["SessionID"]);

    // Reports still waiting for the first server must not go to another one, which gets only the
    // ping of 99.
    playAndRestart(other, 99, 1);
    for (const auto& request : other.Requests()) EXPECT_EQ(Engine::ParseJson(request.body)["PingMax"], 99);
}
