/*
 * Checks how ABTest turns delivered configuration into analytics events, tracking calls, query
 * parameters and stored test data. Each test acts on the one RemoteConfig, mostly through Deliver,
 * and reads the effects back from the Logger, the tracked list or Sent. A second call of Start
 * plays a restart: it builds a new ABTest on the same config and preferences, so what the player
 * joined or refused before must come from there.
 */
#include "platform/more/abtest/ABTest.h"

#include <gmock/gmock.h>

#include "engine/base/Crypto.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform;
using testing::ElementsAre;

namespace {

struct Logger final : IABTestAnalyticsLogger {
    std::vector<std::string> events;
    void LogEvent(const std::string& name, const Engine::OrderedMap<std::string, std::string>& parameters) override {
        std::string event = name;
        // Keeps only the values, in the map's order. An absent parameter therefore shortens the
        // event: without a tracking value it ends after the group.
        for (const auto& [key, value] : parameters) event += " " + value;
        events.push_back(event);
    }
};

struct ABTestTest : testing::Test {
    // Members are built in this order, and later ones take earlier ones: the data folder comes
    // from the world, and config needs device, identification and tracking.
    Engine::World world;
    PlatformLogger logger = Support::QuietLogger();
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    TrackingTransparencyService tracking{PlatformThreading()};
    int downloads = 0;
    RemoteConfig config{{"https://config", "", ""},
                        {device, identification, tracking},
                        [this](const auto&, const auto&, const auto&, auto) { ++downloads; }};
    std::shared_ptr<Logger> events = std::make_shared<Logger>();
    std::vector<std::string> tracked;
    std::unique_ptr<ABTest> tests;

    ABTestTest() { Start(); }
    void Start() {
        tests = std::make_unique<ABTest>(
            ABTestOptions{.customLogger = events,
                          .customSegXpTrackingCallback = [this](const auto&, const auto&,
                                                                const std::string& data) { tracked.push_back(data); }},
            config, "https://experiments");
    }
    void Deliver(const std::string& list, const std::string& tracking = "null") {
        config.UpdateLocalConfig(R"({"DravoABTests": {"tests": [)" + list + R"(]}, "SegXPTracking": )" + tracking +
                                 "}");
    }
    std::vector<std::string> Sent() const {
        std::vector<std::string> sent;
        for (const auto& [name, value] : config.GetQueryParameters()) {
            if (name.starts_with("abt[")) sent.push_back(name + "=" + value);
        }
        return sent;
    }
};

constexpr const char* Abc = R"({"name": "abc", "group": "B", "version": 3, "isSegxpExperiment": true})";

TEST_F(ABTestTest, ReportsThePlayersTests) {
    Deliver(std::string(Abc) + R"(, {"name": "old", "version": 1, "state": "finished"},
                                  {"name": "quiet", "version": 2, "state": "noanalytics"})",
            R"({"trackingKey": "k", "trackingValue": "v"})");
    // Of the three tests only abc is logged. The finished one is neither logged nor sent, while
    // quiet is still sent as a query parameter.
    EXPECT_THAT(events->events, ElementsAre("ABTestAttribution abc 3 B v"));
    EXPECT_THAT(Sent(), ElementsAre("abt[abc]=3", "abt[quiet]=2"));
    EXPECT_THAT(tracked, ElementsAre(R"({"tracking_id":"v","experiment_slugs":["abc"]})"));
    EXPECT_EQ(tests->GetTests().size(), 3u);

    // Only the latest version of each test is sent, even after a restart.
    Deliver(R"({"name": "abc", "version": 4})");
    EXPECT_THAT(Sent(), ElementsAre("abt[abc]=4", "abt[quiet]=2"));
    EXPECT_EQ(events->events.back(), "ABTestAttribution abc 4 (undef)");
    Start();
    EXPECT_THAT(Sent(), testing::IsSupersetOf({"abt[abc]=4", "abt[quiet]=2"}));
}

TEST_F(ABTestTest, JoinsNoNewTestsIfTheGameForbidsIt) {
    tests->DisableNewTests();
    Start();
    Deliver(Abc);
    EXPECT_THAT(events->events, ElementsAre());
    // A refused test is sent with its version negated, here 3 as -3. One that is disabled by name
    // alone is stored with version -1, as checked below.
    EXPECT_EQ(Sent().back(), "abt[abc]=-3");
    EXPECT_EQ(downloads, 1);
    tests->DisableSpecificTest("unknown");
    const auto known = DefaultSerializer().Load();
    ASSERT_EQ(known.size(), 2u);
    EXPECT_EQ(known[1].ToString(), "unknown:-1=(undef)");
}

TEST_F(ABTestTest, DoesNothingIfTheServiceDoesNotMentionTests) {
    Deliver(Abc);
    config.UpdateLocalConfig(R"({"DravoABTests": {}})");
    EXPECT_EQ(events->events.size(), 1u);
    EXPECT_TRUE(tests->GetTests().empty());
    // The configuration above has no list and triggers nothing. Deliver does write a list, and
    // that is enough to report the known abc a second time.
    Deliver("");
    EXPECT_EQ(events->events.size(), 2u) << "from the known test, which no list has ended";
}

TEST_F(ABTestTest, DeletesUnreadableData) {
    for (const char* damaged : {"no Base64!", "bm8gSlNPTg=="}) {
        world.GetPreferences().SetString("ABTest.KnowTests", damaged);
        EXPECT_TRUE(DefaultSerializer().Load().empty());
        EXPECT_FALSE(world.GetPreferences().Has("ABTest.KnowTests"));
    }
}

TEST_F(ABTestTest, CalculatesTheExpectedHash) {
    // No tests at all still give a hash other than zero. The numbers are pinned, so a change to
    // how the fields are combined shows up here.
    EXPECT_EQ(CalculateTestsHash({}), 371857150);
    EXPECT_EQ(CalculateTestsHash({{.name = "abc", .group = "B", .version = 3}}), 698393590);
}

}  // namespace
