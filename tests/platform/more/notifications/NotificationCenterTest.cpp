/*
 * Tests the notification centre with a simulated device and a local HTTP listener. Calls to the
 * device's notification manager end in CallManager, which records them and gives the answers set
 * by the test, while the stored listeners let a test speak as the device. Start() builds the
 * centre anew over the same files, so calling it twice plays a restart. Reported() then shows
 * which analytics events were sent since it was last called.
 */
#include "platform/more/notifications/NotificationCenter.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/net/HttpListener.h"
#include "platform/core/Support.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Notifications;
using Engine::Json;
using testing::ElementsAre;

namespace {

// The world's clock stands still at this moment, so a trigger at Noon is due at once and one a day
// later stays pending.
const Engine::DateTime Noon(2026, 5, 1, 12);

/// The platform's services, and a device whose notification manager is controlled by the test.
struct NotificationCenterTest : testing::Test {
    Engine::World world;
    PlatformLogger logger = Support::QuietLogger();
    Engine::HttpAnswer answer{.body = "picture"};
    std::vector<Engine::HttpCall> asked;
    Engine::HttpListener server{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                    // Account requests are recorded too, so a test that looks for
                                    // another request has to skip them.
                                    asked.push_back(call);
                                    if (call.path == "/accounts") return Account(call);
                                    return answer;
                                }};
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    TrackingTransparencyService tracking{PlatformThreading()};
    PlatformMetrics metrics{{}, logger};
    UserAcquisition::Facebook facebook{logger};
    PlatformAccountManager account{{network, identification, device, metrics, logger, facebook, tracking},
                                   world.Options().data / "p"};
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();

    std::vector<std::string> calls;
    // Numbers handed out for scheduled notifications start at 1 and continue across Start(),
    // because the counter belongs to the fixture. The status and delivery time are what the
    // manager answers when the centre asks.
    int lastId = 0, status = 1;
    int64_t deliveredAt = -1;
    // Filled when the centre registers itself with the device. A test may call them only after
    // Start().
    Engine::DeviceListener manager, tokens;
    // Declared last and therefore destroyed first, while the services that the centre uses still
    // exist.
    std::unique_ptr<NotificationCenter> center;

    NotificationCenterTest() {
        world.Time().SetWallClock([] { return Noon; });
        Engine::Device& phone = Engine::Device::Of(world);
        phone.SetClass(NotificationManagerClass, [this](auto method, const auto& arguments, const auto& listener) {
            return CallManager(method, arguments, listener);
        });
        phone.SetClass(DeviceTokenRetrieverClass, [this](auto method, const auto&, const auto& listener) {
            // The listener has to be registered before a token is requested, because the token is
            // delivered within that request.
            if (method == "setTokenRetrievedCallback") tokens = listener;
            if (method == "updateDeviceToken") tokens("onTokenRetrieved", {"token"});
            return Json();
        });
    }
    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.PushApiHost = hosts.AuthenticationHost = server.Port() ? Url("") : "";
        return hosts;
    }
    std::string Url(const std::string& path) const {
        return "http://127.0.0.1:" + std::to_string(server.Port()) + path;
    }
    static Engine::HttpAnswer Account(const Engine::HttpCall& call) {
        // The account gets the id that the request asked for, so the player's id is still the same
        // when the device is registered.
        const Json account{{"id", Engine::ParseJson(call.body)["id"]}, {"securityToken", "secret"}};
        return {.body = Engine::JsonText({{"account", account}})};
    }
    Json CallManager(std::string_view method, const std::vector<Json>& arguments,
                     const Engine::DeviceListener& listener) {
        if (method == "getNotificationManagerImpl") manager = listener;
        if (method == "checkNotificationStatus") return status;
        if (method == "popNotificationDeliveryTime") return deliveredAt;
        if (method == "scheduleNotification") {
            const auto record = Engine::FromJson<AndroidNotification>(arguments.at(0));
            calls.push_back("schedule " + record.Title + " " + record.Channel +
                            (record.BigPicture ? " with picture" : ""));
            // The first notification gets 1. The centre hands such numbers to the game as text,
            // for example "1".
            return ++lastId;
        }
        // Covers the cancelling methods by their common beginning. With an argument the record
        // reads cancelPendingNotification 1, without one it is just the method's name.
        if (method.starts_with("cancel")) {
            calls.push_back(std::string(method) + (arguments.empty() ? "" : " " + Engine::JsonText(arguments[0])));
        }
        return {};
    }
    void Start(bool usesPush = false) {
        // The old centre has to be gone before the new one reads the stored files, as it would be
        // after a real restart.
        center.reset();
        NotificationCenterOptions options;
        // The only channel. Notifications that name none are sent to it, which is why the recorded
        // calls end in news.
        options.ChannelData = {{"news", "News", "All that is new"}};
        options.UsePushNotifications = usesPush;
        center = std::make_unique<NotificationCenter>(
            NotificationCenter::Services{network, logger, identification, device, tracking, account}, analytics,
            options);
    }
    static Notification At(Engine::DateTime time, const std::string& title = "Title") {
        return NotificationBuilder::Create(title, "Text").WithDateTimeTrigger(time).WithCustomId("id").Build().Value();
    }
    // Leaves out the status events that don't matter to these tests and cuts the prefix, so
    // notifications:NotificationOpened becomes NotificationOpened. The record is emptied
    // afterwards, so calling this also serves to discard earlier events.
    std::vector<std::string> Reported() const {
        std::vector<std::string> names;
        for (const auto& [name, events] : analytics->events) {
            if (name != "notifications:PermissionStatus" && name != "notifications:ChannelStatus") {
                names.push_back(name.substr(name.find(':') + 1));
            }
        }
        analytics->events.clear();
        return names;
    }
};

TEST_F(NotificationCenterTest, ReportsAtTheStartWhatWasShownMeanwhile) {
    // The device's answers at the restart and the events they must lead to. With status 2 the
    // missing delivery time makes the delivery abnormal, with status 1 it is abnormal in spite of
    // a time, and with status 0 nothing is reported.
    struct Case {
        int status;
        int64_t deliveredAt;
        std::vector<std::string> reported;
    } cases[] = {
        {2, Noon.ToUnixMilliseconds(), {"NotificationDelivered"}},
        {2, -1, {"NotificationDelivered", "NotificationDeliveredAbnormally"}},
        {1, Noon.ToUnixMilliseconds(), {"NotificationDelivered", "NotificationDeliveredAbnormally"}},
        {0, -1, {}},
    };
    for (const Case& one : cases) {
        Start();
        EXPECT_TRUE(center->ScheduleLocalNotification(At(Noon)).IsSuccessful());
        EXPECT_THAT(Reported(), ElementsAre("NotificationScheduled"));
        // Changed only after scheduling, so the new answers are first seen by the next start.
        status = one.status;
        deliveredAt = one.deliveredAt;
        Start();
        EXPECT_EQ(Reported(), one.reported);
        // Another start must stay silent, since a delivery is reported once.
        Start();
        EXPECT_THAT(Reported(), ElementsAre());
    }
}

TEST_F(NotificationCenterTest, SchedulesAllNotificationsOrNone) {
    Start();
    Notification withoutPicture = At(Noon.AddDays(1), "Second");
    // The picture was not downloaded beforehand, and by default a notification without its picture
    // can't be scheduled.
    withoutPicture.ImageURL = Url("/jet.png?size=2");
    std::vector<Notification> three{At(Noon.AddDays(1), "First"), withoutPicture, At(Noon.AddDays(1), "Third")};
    EXPECT_FALSE(center->ScheduleLocalNotifications(three).IsSuccessful());
    // The first notification got number 1 and is withdrawn when the second fails. The third is
    // never passed to the device, and no event reports the attempt.
    EXPECT_THAT(calls, ElementsAre("schedule First news", "cancelPendingNotification 1"));
    EXPECT_THAT(Reported(), ElementsAre());

    calls.clear();
    // With this strategy the second notification goes out without its picture, and the three get
    // the numbers 2, 3 and 4.
    three[1].NotificationImageFallbackStrategy = NotificationImageFallback::ShowWithoutImage;
    EXPECT_EQ(center->ScheduleLocalNotifications(three).Value().size(), 3u);
    EXPECT_THAT(calls, ElementsAre("schedule First news", "schedule Second news", "schedule Third news"));
    EXPECT_THAT(Reported(), ElementsAre("BulkNotificationScheduled"));

    // The number 77 is unknown and x is no number, so the whole call counts as failed and sends no
    // event. Number 2 is cancelled nevertheless, as the separate attempt below shows by failing.
    EXPECT_FALSE(center->CancelScheduledNotifications({"2", "77", "x"}).IsSuccessful());
    EXPECT_THAT(Reported(), ElementsAre());
    EXPECT_FALSE(center->CancelScheduledNotification("2").IsSuccessful());
    EXPECT_TRUE(center->CancelScheduledNotification("3").IsSuccessful());
    center->CancelAllScheduledNotifications();
    // The events don't appear in the order of time: number 3 was cancelled before the rest, yet
    // the bulk event is listed first.
    EXPECT_THAT(Reported(), ElementsAre("BulkNotificationCanceled", "NotificationCanceled"));
    EXPECT_FALSE(std::filesystem::exists(world.Options().data / "ScheduledNotifications.json"));
}

TEST_F(NotificationCenterTest, DownloadsPicturesBeforeScheduling) {
    Start();
    const std::string url = Url("/jet.png?size=2");
    answer.body = "<!DOCTYPE html> Log in to this hotspot";
    // Three ways to fail: a web page in place of a picture, an empty address and an address
    // without a file extension.
    auto images = center->PreloadRemoteImageURLs({url, "", Url("/word")});
    for (const auto& image : images) EXPECT_FALSE(Support::Await(world, image).IsSuccessful());

    answer.body = "picture";
    asked.clear();
    // Asking twice for one address leads to a single request, and both tasks give the same path.
    images = center->PreloadRemoteImageURLs({url, url});
    const std::string path = Support::Await(world, images[0]).Value();
    EXPECT_EQ(Support::Await(world, images[1]).Value(), path);
    EXPECT_EQ(asked.size(), 1u);
    EXPECT_EQ(Engine::ReadFile(path), "picture");
    // The extension is taken from the path of the address, without the query ?size=2 behind it.
    EXPECT_TRUE(path.ends_with(".png"));

    const std::string own = world.Options().data / "own.png";
    Engine::ReplaceFile(own, "picture");
    // A file on the device needs no download, so its path is returned unchanged.
    images = center->PreloadRemoteImageURLs({own});
    EXPECT_EQ(Support::Await(world, images[0]).Value(), own);

    Notification notification = At(Noon.AddDays(1));
    notification.ImageURL = url;
    EXPECT_TRUE(center->ScheduleLocalNotification(notification).IsSuccessful());
    EXPECT_THAT(calls, ElementsAre("schedule Title news with picture"));

    using std::chrono::hours;
    // The age of a stored picture is measured by its last write. It is set 31 days back from the
    // real clock, not from the fixed Noon, and the next start deletes the file.
    std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now() - hours(24 * 31));
    Start();
    EXPECT_FALSE(std::filesystem::exists(path));
}

TEST_F(NotificationCenterTest, ReportsNotificationsShownWhileTheGameRuns) {
    Start();
    const std::string id = center->ScheduleLocalNotification(At(Noon.AddDays(1))).Value();
    // Discards the event about scheduling, so that only the delivery is left to compare.
    Reported();
    AndroidNotification shown = ToAndroidNotification(At(Noon.AddDays(1)));
    shown.Id = std::stoi(id);
    std::vector<std::string> heard;
    center->NotificationReceived().Add([&](const NotificationData& data) { heard.push_back(data.CustomId); });
    // Damaged data from the device must be dropped without an exception and without an event. Only
    // the message after it is heard.
    manager("onSentNotification", {{{"Id", 5}, {"IntentData", "damaged"}}});
    manager("onSentNotification", {Engine::ToJson(shown)});
    world.RunFrame(0.01);
    EXPECT_THAT(heard, ElementsAre("id"));
    EXPECT_THAT(Reported(), ElementsAre("NotificationDelivered", "NotificationOpened"));
    // A notification that was shown is no longer on the list of scheduled ones, so it can't be
    // cancelled.
    EXPECT_FALSE(center->CancelScheduledNotification(id).IsSuccessful());
}

TEST_F(NotificationCenterTest, RegistersTheDeviceAfterTheLogin) {
    answer.body = "{}";
    Start(true);
    // The token is there as soon as it is requested, so only the missing login holds the
    // registration back during these frames.
    for (int frame = 0; frame < 3; ++frame) world.RunFrame(0.01);
    EXPECT_TRUE(asked.empty());
    account.CreateOrAuthenticate();
    // The login itself sends requests to /accounts, so the wait ends at the first request that
    // goes elsewhere.
    Support::RunUntil(world, [&] { return !asked.empty() && asked.back().path != "/accounts"; });
    EXPECT_EQ(asked.back().path, "/apps/dummy-token-id_production/notifiers/unknown/device");
    const Json body = Engine::ParseJson(asked.back().body);
    EXPECT_EQ(body["token"], "token");
    EXPECT_EQ(body["user_id"], identification.Player().AccountId());
}

TEST_F(NotificationCenterTest, StartsWithADamagedListOfNotifications) {
    // Valid JSON of the wrong kind, text that breaks off, and a list whose element is no record.
    // After each of them the centre must start and accept new notifications.
    for (const char* text : {"null", R"({"1": {"fireDate")", R"(["x"])"}) {
        Engine::ReplaceFile(world.Options().data / "ScheduledNotifications.json", text);
        Start();
        EXPECT_TRUE(center->ScheduleLocalNotification(At(Noon.AddDays(1))).IsSuccessful());
    }
}

}  // namespace
