/*
 * Checks which calls Notifications makes to the device's wrapper class when the game starts, goes
 * to the background, comes back or quits. The fixture answers in place of that class and records
 * each call as text such as Clear[], which a test takes and compares. The remote configuration
 * never answers here, so Start has to put the cached one into the preferences before it
 * initializes Notifications. The last test does without the fixture and lets the notifications
 * reach a test desktop.
 */
#include "libs/notifications/Notifications.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/device/DesktopNotifications.h"
#include "engine/device/Device.h"
#include "libs/installation/PlayerProfile.h"
#include "libs/remoteconfig/RemoteConfig.h"
#include "support/Await.h"
#include "support/desktop/Desktop.h"

using namespace Dravo;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

class NotificationsTest : public testing::Test {
protected:
    NotificationsTest() {
        // The cached configuration only counts for a service that the game still uses.
        std::filesystem::create_directories(world.Options().data / "settings");
        Engine::ReplaceFile(world.Options().data / "settings/RemoteConfigData.json",
                            R"({"access": {"productionUrl": "https://config"}})");
        RemoteConfig::Initialize([](const auto&, const auto&) {});  // never answers
        // The clock stands still, so the delays in the expected calls are exact numbers of
        // seconds.
        world.Time().SetWallClock([] { return Engine::DateTime(2026, 1, 1); });
        // HasPermission is answered with false, so that AskForPermission has to go on to
        // RequestPermission. The other methods return an empty JSON value.
        Engine::Device::Of(world).SetClass("NotificationsWrapper", [this](auto method, auto& arguments, auto&) {
            calls.push_back(std::string(method) + Engine::JsonText(arguments));
            return method == "HasPermission" ? Engine::Json(false) : Engine::Json();
        });
    }
    // The section is inserted into a larger JSON text, so it must be valid JSON itself. The frame
    // after Initialize lets the calls of the start be recorded before the test looks at them.
    void Start(const char* section = R"({"RetentionDays": [2, 7], "RetentionNotifications": [{"Message": "Fly!"}]})") {
        world.GetPreferences().SetString("RemoteConfig.CacheData",
                                         std::string(R"({"DravoNotifications": )") + section + "}");
        Notifications::Initialize();
        world.RunFrame(0.01);
    }
    // Leaves the list empty, so an expectation covers just the calls since the previous Take.
    std::vector<std::string> Take() { return std::exchange(calls, {}); }

    Engine::World world;
    std::vector<std::string> calls;
};

// The last argument is the delay in seconds: 2 days * 86400 = 172800, and 7 days * 86400 = 604800
// below.
const char* const Reminder2 = R"(DisplayLater["retention2","","Fly!",172800])";
const char* const Reminder7 = R"(DisplayLater["retention7","","Fly!",604800])";

}  // namespace

TEST_F(NotificationsTest, SchedulesNotificationsWhileTheGameIsInTheBackground) {
    PlayerProfile::SetPlayerId("me");
    Start();
    EXPECT_THAT(Take(), ElementsAre(R"(Init["","",false])", R"(EnablePush["user-id"])", R"(EnablePush["me"])",
                                    "Clear[]", Reminder2, Reminder7));
    // Seen from the fixed clock, soon is 60 seconds ahead and past is a day ago. The event ends
    // one minute after soon, hence the 120 in its call.
    Engine::DateTime soon(2026, 1, 1, 0, 1, 0), past(2025, 12, 31);
    // The entries take different paths. The late one is dropped, a picture's URL wins over its
    // name, a name alone gets the prefix notification_, and a title colour needs the custom call.
    auto provide = [&] {
        return std::vector<GameNotification>{
            {.message = "late", .fireUtcDate = past},
            {.message = "plain", .title = "T", .analyticsId = "a", .fireUtcDate = soon},
            {.message = "event", .fireUtcDate = soon, .endUtcDate = soon.AddMinutes(1)},
            {.message = "m", .pictureUrl = "http://p", .pictureName = "unused", .fireUtcDate = soon},
            {.message = "m", .pictureName = "jet", .fireUtcDate = soon},
            {.message = "m", .titleColor = "red", .fireUtcDate = soon}};
    };
    Notifications::RegisterLocalScheduler("mine", provide);
    // Registering again under the same name must not double the notifications: the expected calls
    // contain each of them once.
    Notifications::RegisterLocalScheduler("mine", provide);
    world.OnPause(true);
    EXPECT_THAT(Take(),
                ElementsAre("Clear[]", R"(DisplayLater["a","T","plain",60])", R"(DisplayLater["","","event",60,120])",
                            R"(DisplayLaterWithUrlPicture["","","m",60,"http://p","",""])",
                            R"(DisplayLaterWithLocalPicture["","","m",60,"notification_jet","",""])",
                            AllOf(StartsWith("DisplayLaterWithCustomNotification"), HasSubstr("delayInSeconds")),
                            Reminder2, Reminder7));
    // Coming back withdraws what the scheduler had planned and sets only the reminders again.
    world.OnPause(false);
    EXPECT_THAT(Take(), ElementsAre("Clear[]", Reminder2, Reminder7));

    Notifications::ClearRegisterLocalSchedulers();
    // The game's own message replaces the configured one and serves both days, which makes two
    // calls. Quitting schedules them just as pausing does.
    Notifications::RegisterCustomRetentationMessages([] { return std::vector<GameNotification>{{.message = "Own"}}; });
    world.OnQuit();
    EXPECT_THAT(Take(), ElementsAre("Clear[]", HasSubstr("Own"), HasSubstr("Own")));
}

/// The game may not reach its server in this run, and then knows nothing that it could announce.
TEST_F(NotificationsTest, KeepsThoseOfTheLastRunUntilThereAreNewOnes) {
    // There is a day but no message, so no reminder can be made. A Clear would now remove the
    // earlier notifications and put nothing in their place.
    Start(R"({"RetentionDays": [2]})");
    world.OnPause(true);
    world.OnPause(false);
    EXPECT_THAT(Take(), Not(testing::Contains("Clear[]")));
    Notifications::RegisterCustomRetentationMessages([] { return std::vector<GameNotification>{{.message = "Fly!"}}; });
    // Now there is a message, so the old notifications may go. The single day gives a single
    // reminder.
    Notifications::StartManually();
    EXPECT_THAT(Take(), ElementsAre("Clear[]", Reminder2));
}

TEST_F(NotificationsTest, RegistersThePlayerForRemoteNotifications) {
    Start(R"({"LocalEnable": false, "MinSdkVersion": 21})");  // These settings concern only phones.
    Take();
    // Without a player id the opt-outs cause no call. The same update is repeated below, once the
    // id is known.
    Notifications::UpdateOptOuts({"news"});
    EXPECT_THAT(Take(), IsEmpty());
    PlayerProfile::SetPlayerId("me");
    Notifications::UpdateOptOuts({"news"});
    Notifications::SetUserPushData({"you", {"a"}});
    // The empty value of y is left out of the data that is sent.
    Notifications::SendRemoteNotificationToUser("you", "me", "hello", {{"x", "1"}, {"y", ""}});
    Notifications::AskForPermission();
    EXPECT_THAT(Take(),
                ElementsAre(R"(EnablePush["me"])", R"(EnablePush["me",["news"]])", R"(EnablePush["you",["a"]])",
                            R"(SendPush["you","me","hello",{"x":"1"}])", "HasPermission[]", "RequestPermission[]"));
}

TEST_F(NotificationsTest, RemovesItselfIfDisabled) {
    Start(R"({"Enable": false})");
    Notifications::RegisterLocalScheduler("mine", [] { return std::vector<GameNotification>(1); });
    world.OnPause(true);
    // Nothing was taken after Start, so this covers the start as well: not even Init may be
    // called.
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_FALSE(world.FindFirst<Notifications>());
}

TEST(NotificationsOnTheDesktop, AreShownToThePlayer) {
    Support::Desktop desktop;
    Engine::World world;
    Engine::DateTime now(2026, 1, 1);
    // The clock reads now by reference, so a later change of now moves the world's time.
    world.Time().SetWallClock([&now] { return now; });
    Engine::DesktopNotifications::Of(world).SetBusAddress(desktop.BusAddress());
    Notifications::Initialize();
    world.RunFrame(0.01);
    Notifications::RegisterLocalScheduler("mine", [&] {
        return std::vector<GameNotification>{
            {.message = "The jet is ready", .title = "T", .fireUtcDate = now.AddHours(1)},
            {.message = "Red", .titleColor = "red", .fireUtcDate = now.AddHours(2)}};
    });
    world.OnPause(true);
    // The provider ran at the pause and planned for one and two hours later. After three hours
    // both are due.
    now = now.AddHours(3);
    Support::RunUntil(world, [&] { return desktop.Notifications().size() == 2; });
    EXPECT_EQ(desktop.Notifications()[0].title, "T");
    EXPECT_EQ(desktop.Notifications()[0].text, "The jet is ready");
    EXPECT_EQ(desktop.Notifications()[1].text, "Red");
}
