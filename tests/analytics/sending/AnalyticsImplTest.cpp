/*
 * Tests the hub that passes analytics events on to its loggers, to the platform's own loggers and
 * to the device's analytics. Most tests create a World, call InitializeOnLoad and then use the
 * instance, in that order, since events sent earlier are lost. Small loggers record the names or
 * the number of events they get. The tests cover adding and removing loggers, even during
 * delivery, and what is remembered from one start to the next.
 */
#include "analytics/sending/AnalyticsImpl.h"

#include <gmock/gmock.h>

#include "analytics/sending/AnalyticsPlatformAdapter.h"
#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "libs/installation/PlayerProfile.h"
#include "support/TemporaryFolder.h"

using namespace Dravo;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct EventNames : IAnalyticsLogger {
    std::vector<std::string> names;
    // An OldVersion is added to the recorded name, so that one string shows both the event and its
    // parameter.
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) override {
        const std::string* version = parameters.Find("OldVersion");
        names.push_back(version ? eventId + " from " + *version : eventId);
    }
};
// Behaves the same but is a class of its own, which matters because only one logger of each class
// is accepted.
struct OtherNames : EventNames {};

}  // namespace

TEST(AnalyticsImpl, ReportsANewBuildOnce) {
    const Support::TemporaryFolder folder;
    // Plays one start of the game with the given build number. The data folder stays the same
    // between calls, so a later start can see which build ran before. The logger is declared
    // before the world and so outlives it.
    auto start = [&](std::string_view build) {
        Engine::ReplaceFile(folder / "BuildInfo.txt", "[BuildInfo]\nBuildNumber: " + std::string(build));
        EventNames events;
        Engine::World world({.content = folder, .data = folder / "player"});
        // Nothing is initialized yet, so this event must not turn up in the results.
        Analytics::SendEvent("TooEarly");
        AnalyticsImpl::InitializeOnLoad();
        AnalyticsImpl::Instance()->AddLogger(events);
        world.RunFrame();
        return events.names;
    };
    // On the very first start there is no earlier build, so the old version is empty. The same
    // build again reports nothing.
    EXPECT_THAT(start("7"), ElementsAre("AppUpdate from "));
    EXPECT_THAT(start("7"), IsEmpty());
    EXPECT_THAT(start("8"), ElementsAre("AppUpdate from 7"));
}

TEST(AnalyticsImpl, RefusesAddressesWithAMistake) {
    const Support::TemporaryFolder folder;
    std::filesystem::create_directories(folder / "settings");
    Engine::ReplaceFile(folder / "settings/PlatformServices.json", "{\"projectId\": \"game\",\n}");
    const Engine::World world({.content = folder, .data = folder / "player"});
    EXPECT_THAT(AnalyticsImpl::InitializeOnLoad,
                testing::ThrowsMessage<Engine::JsonError>(testing::HasSubstr("PlatformServices.json:2")));
}

TEST(AnalyticsImpl, HandsEventsToOneLoggerOfEachClass) {
    Engine::World world;
    AnalyticsImpl::InitializeOnLoad();
    AnalyticsImpl& analytics = *AnalyticsImpl::Instance();
    EventNames first, second;
    OtherNames other;
    // The casts give the list a single element type, which the compiler can't deduce from two
    // classes.
    for (IAnalyticsLogger* logger :
         {(IAnalyticsLogger*)&first, (IAnalyticsLogger*)&second, (IAnalyticsLogger*)&other}) {
        analytics.AddLogger(*logger);
    }
    Analytics::SendEvent("A");
    analytics.RemoveLogger(first);
    // The first attempt to add this logger had no effect, because first already held the place of
    // their class. Now the place is free, so it hears B but has missed A.
    analytics.AddLogger(second);
    Analytics::SendEvent("B");
    EXPECT_THAT(first.names, ElementsAre("A"));
    EXPECT_THAT(second.names, ElementsAre("B"));
    EXPECT_THAT(other.names, ElementsAre("A", "B"));
}

TEST(AnalyticsImpl, ReportsToTheOtherLoggersIfOneFails) {
    struct Failing : IAnalyticsLogger {
        void LogEvent(const std::string&, const AnalyticsParameters&, bool) override {
            throw std::runtime_error("expected");
        }
    } failing;
    EventNames later;
    Engine::World world;
    AnalyticsImpl::InitializeOnLoad();
    // The failing logger is added first so that its exception comes before the other's turn. The
    // exception must not reach the caller of SendEvent either.
    AnalyticsImpl::Instance()->AddLogger(failing);
    AnalyticsImpl::Instance()->AddLogger(later);
    Analytics::SendEvent("Played");
    EXPECT_THAT(later.names, ElementsAre("Played"));
}

// The first logger removes itself and the last one while the event is being delivered. The one in
// between must not be skipped, and the last one must get nothing, as it was removed before its
// turn.
TEST(AnalyticsImpl, ReportsToTheOtherLoggersIfOneIsRemovedMeanwhile) {
    struct Leaving : IAnalyticsLogger {
        void LogEvent(const std::string&, const AnalyticsParameters&, bool) override {
            AnalyticsImpl::Instance()->RemoveLogger(*this);
            if (friendToo) AnalyticsImpl::Instance()->RemoveLogger(*friendToo);
        }
        IAnalyticsLogger* friendToo = nullptr;
    } leaving;
    EventNames next;
    OtherNames last;
    Engine::World world;
    AnalyticsImpl::InitializeOnLoad();
    AnalyticsImpl& analytics = *AnalyticsImpl::Instance();
    for (IAnalyticsLogger* logger : {(IAnalyticsLogger*)&leaving, (IAnalyticsLogger*)&next, (IAnalyticsLogger*)&last}) {
        analytics.AddLogger(*logger);
    }
    leaving.friendToo = &last;
    Analytics::SendEvent("Played");
    EXPECT_THAT(next.names, ElementsAre("Played"));
    EXPECT_THAT(last.names, IsEmpty());
}

// Unlike the game's loggers, two platform loggers of the same class can be added together. The
// first hears only the game's event, the second also the platform's. The adapter's scope ends
// before the last event, which neither of them gets.
TEST(AnalyticsImpl, SendsEveryEventToThePlatformsLoggers) {
    struct Heard final : Harrowen::Platform::IAnalyticsLogger {
        int events = 0;
        void LogEvent(const std::string&, const AnalyticsParameters&, bool) override { ++events; }
    } first, second;
    Engine::World world;
    AnalyticsImpl::InitializeOnLoad();
    {
        AnalyticsPlatformAdapter platform;
        platform.AddLogger(first);
        platform.AddLogger(second);
        Analytics::SendEvent("OfTheGame");
        platform.RemoveLogger(first);
        platform.SendEvent("OfThePlatform", {}, false);
    }
    Analytics::SendEvent("AfterItsEnd");
    EXPECT_EQ(first.events, 1);
    EXPECT_EQ(second.events, 2);
}

TEST(AnalyticsImpl, ForwardsCallsToTheDevicesAnalytics) {
    Engine::World world;
    std::vector<std::string> calls;
    // Stands in for the class on the device and writes down each call as the method's name
    // followed by its arguments in JSON.
    Engine::Device::Current().SetClass("AnalyticsWrapper", [&](std::string_view method, auto& arguments, auto&) {
        calls.push_back(std::string(method) + Engine::JsonText(Engine::Json(arguments)));
        return method == "GetSessionCount" ? Engine::Json(3) : Engine::Json();
    });
    AnalyticsImpl::InitializeOnLoad();
    Analytics::SendEvent("Won", {{"b", "1"}, {"a", "2"}}, true);
    PlayerProfile::SetPlayerId("p1");
    world.RunFrame();
    EXPECT_EQ(AnalyticsImpl::Instance()->SessionCount(), 3);
    // Other calls may follow, so only the first three are compared.
    ASSERT_GE(calls.size(), 3u);
    EXPECT_EQ(calls[0], R"(Init[false,"",30,30])");
    // Parameters are passed as two parallel lists of names and values with their count, in the
    // order given and not sorted.
    EXPECT_EQ(calls[1], R"(LogEvent["Won",["b","a"],["1","2"],2,true])");
    EXPECT_EQ(calls[2], R"(AddHeaderModifier["DravoPlayerId","p1"])");
}

TEST(AnalyticsImpl, KeepsTheInstallationIdWithoutDeviceAnalytics) {
    Engine::World world;
    AnalyticsImpl::InitializeOnLoad();
    const std::string id = Analytics::FirstInstallId();
    EXPECT_TRUE(Engine::IsUuid(id));
    EXPECT_EQ(Analytics::FirstInstallId(), id);
    EXPECT_TRUE(Analytics::IsFirstSession());
    EXPECT_EQ(Analytics::ActivationDate(), world.Time().UtcNow().ToString("yyyy-MM-dd"));
    // Any stored first run other than the current one makes this a later session.
    world.GetPreferences().SetString("Dravo.Analytics.FirstRun", "an earlier one");
    EXPECT_FALSE(Analytics::IsFirstSession());
    // Once the stored ID is cleared, the next request creates a different one.
    QuarnConsoleLogger::ClearFiu();
    EXPECT_NE(Analytics::FirstInstallId(), id);
}
