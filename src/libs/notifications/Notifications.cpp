/*
 * Schedules local notifications on the device and passes on the player's push settings. OnCreate
 * sets up the device side and subscribes to pausing, quitting and changes of the player ID. When
 * the game is paused or quits, Reschedule replaces the pending notifications with those of the
 * registered schedulers and the retention messages; when it returns, only the retention messages
 * are scheduled again. Both kinds end in ScheduleLocalNotification, which picks the device method.
 */
#include "libs/notifications/Notifications.h"

#include "engine/device/Device.h"
#include "libs/analytics/Analytics.h"
#include "libs/clock/AppDateTime.h"
#include "libs/installation/AndroidUtils.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/PlayerProfile.h"
#include "libs/notifications/NotificationsWrapper.h"
#include "libs/remoteconfig/RemoteConfig.h"
#include "libs/settings/ModuleData.h"

namespace Dravo {
namespace {

const Engine::RegisterComponents<Notifications> registered;

// `config` is the local value that Config hands to RemoteConfig. The other settings are read
// directly from here.
struct NotificationsData : ModuleData<NotificationsData> {
    NotificationsConfig config;
    std::string projectId, googleCloudManagerAppId;
    bool disableAutomaticStartup = false;
    void Describe(Engine::Fields& fields) {
        fields("config", config)("projectId", projectId)("googleCloudManagerAppId", googleCloudManagerAppId);
        fields("disableAutomaticStartup", disableAutomaticStartup);
    }
};

/// A notification that the device draws with its own colours and images.
struct AndroidCustomNotification {
    // ScheduleLocalNotification fills these fields by position. Nearly all are strings, so the
    // compiler wouldn't notice if two of them were swapped.
    std::string backgroundImage, backgroundIcon, notificationIcon, title, titleColor, description, descriptionColor,
        tag;
    int delayInSeconds = 0;
    // The names become the keys of the JSON text that is sent to the device, so renaming one
    // changes what arrives there.
    void Describe(Engine::Fields& fields) {
        fields("backgroundImage", backgroundImage)("backgroundIcon", backgroundIcon);
        fields("notificationIcon", notificationIcon)("title", title)("titleColor", titleColor);
        fields("description", description)("descriptionColor", descriptionColor)("tag", tag);
        fields("delayInSeconds", delayInSeconds);
    }
};

// All calls to the device in this file pass through here. Methods are chosen by text and arguments
// are untyped, so the compiler can't catch a wrong name or order.
Engine::Json CallDevice(std::string_view method, const std::vector<Engine::Json>& arguments = {}) {
    return Engine::Device::Current().Call("NotificationsWrapper", method, arguments);
}

std::string Resource(const std::string& name) {
    return "notification_" + name;
}

/// Null if notifications aren't enabled.
Notifications* Running() {
    return Notifications::IsEnabled() ? Notifications::Instance() : nullptr;
}

// Does nothing while there is no player ID. That's why OnCreate calls it once for an ID that is
// already known and also subscribes it to later changes.
void UpdatePlayerId() {
    std::string player = PlayerProfile::PlayerId();
    if (Notifications::Config().pushEnable && !player.empty()) CallDevice("EnablePush", {player});
}

}  // namespace

// For retention messages, the values of AnalyticsId and FireUtcDate don't matter, because
// ScheduleRetationNotifications overwrites them.
void GameNotification::Describe(Engine::Fields& fields) {
    fields("Message", message)("Title", title)("AnalyticsId", analyticsId)("PictureTitle", pictureTitle);
    fields("PictureText", pictureText)("PictureUrl", pictureUrl)("PictureName", pictureName);
    fields("BackgroundImage", backgroundImage)("BackgroundIcon", backgroundIcon)("NotificationIcon", notificationIcon);
    fields("TitleColor", titleColor)("DescriptionColor", descriptionColor)("FireUtcDate", fireUtcDate);
}

void NotificationsConfig::Describe(Engine::Fields& fields) {
    fields("Enable", enable)("PushEnable", pushEnable)("LocalEnable", localEnable)("RetentionEnable", retentionEnable);
    fields.As<WholeList<GameNotification>>("RetentionNotifications", retentionNotifications);
    fields.As<WholeList<int>>("RetentionDays", retentionDays)("MinSdkVersion", minSdkVersion);
}

// Nothing is cached here: each call asks RemoteConfig again, so the checks in this file use what
// it holds at that moment.
NotificationsConfig Notifications::Config() {
    return RemoteConfig::Get("DravoNotifications", NotificationsData::Data().config);
}

bool Notifications::IsEnabled() {
    NotificationsConfig config = Config();
    return config.enable && DeviceInfo::HasSdk(config.minSdkVersion);
}

// Start and pause

void Notifications::OnCreate() {
    AutoCreateManager::OnCreate();
    // Leaves before anything is sent to the device or subscribed.
    if (!IsEnabled()) return Owner().Destroy();
    if (Analytics::IsInstalled()) Analytics::Initialize();
    if (!RemoteConfig::Initialized()) RemoteConfig::Initialize();
    auto& settings = NotificationsData::Data();
    AddDesktopNotificationsWrapper();
    CallDevice("Init", {settings.projectId, settings.googleCloudManagerAppId, false});
    CallDevice("EnablePush", {"user-id"});
    UpdatePlayerId();
    subscriptions += PlayerProfile::PlayerIdChanged().Subscribe(UpdatePlayerId);
    // The functions capture `this`, so the subscriptions are kept in a member of the module and
    // not beyond it.
    subscriptions += GetWorld().OnPause.Subscribe([this](bool paused) { HandleApplicationStateChange(paused); });
    // Quitting counts as a pause, so notifications are scheduled in that case too.
    subscriptions += GetWorld().OnQuit.Subscribe([this] { HandleApplicationStateChange(true); });
}

void Notifications::OnStart() {
    if (NotificationsData::Data().disableAutomaticStartup) return;
    didStartup = true;
    StartManually();
}

void Notifications::StartManually() {
    // False because the game is running: the schedulers' notifications are only wanted once the
    // player leaves.
    if (Notifications* module = Running()) module->Reschedule(false);
}

void Notifications::HandleApplicationStateChange(bool scheduleNotifications) {
    // Ignores pauses that come before OnStart has set didStartup.
    if (didStartup) Reschedule(scheduleNotifications);
}

// Replaces everything that is pending. With false, the schedulers aren't asked, and the retention
// messages are counted anew from the current time.
void Notifications::Reschedule(bool scheduleNotifications) {
    if (schedulers.empty() && RetentionMessages().empty()) return;
    // Has to come first, or it would also drop the notifications scheduled below.
    CallDevice("Clear");
    if (scheduleNotifications) {
        for (auto& [name, scheduler] : schedulers) {
            // Schedulers are called only now, not when they are registered, so they can describe
            // the state in which the player leaves the game.
            for (const GameNotification& notification : scheduler()) {
                // Skips dates that have passed, whose delay would be zero or negative.
                // ScheduleLocalNotification doesn't check this itself.
                if (notification.fireUtcDate > AppDateTime::UtcNow()) ScheduleLocalNotification(notification);
            }
        }
    }
    ScheduleRetationNotifications();
}

// Scheduling

void Notifications::RegisterLocalScheduler(const std::string& name, Provider scheduler) {
    // A second scheduler with the same name replaces the first. It is used from the next
    // Reschedule on; if notifications are disabled, it is dropped.
    if (Notifications* module = Running()) module->schedulers[name] = std::move(scheduler);
}

void Notifications::ClearRegisterLocalSchedulers() {
    if (Notifications* module = Running()) module->schedulers.clear();
}

void Notifications::RegisterCustomRetentationMessages(Provider customRetentationMessages) {
    // An empty function brings back the messages from the config.
    if (Notifications* module = Running()) module->customRetentationMessages = std::move(customRetentationMessages);
}

// An empty result means that there is nothing to schedule. Providers should be cheap and free of
// side effects, because without schedulers one Reschedule calls them twice.
std::vector<GameNotification> Notifications::RetentionMessages() const {
    const NotificationsConfig config = Config();
    if (!config.retentionEnable) return {};
    return customRetentationMessages ? customRetentationMessages() : config.retentionNotifications;
}

void Notifications::ScheduleRetationNotifications() {
    const std::vector<GameNotification> messages = RetentionMessages();
    // Also needed for the random choice below, which has no valid index in an empty list.
    if (messages.empty()) return;
    for (int day : Config().retentionDays) {
        // Chosen separately for each day, and copied because the ID and date are changed. The days
        // 1, 3 and 7 give "retention1", "retention3" and "retention7", possibly with the same
        // text.
        GameNotification message = messages[size_t(GetWorld().Randoms().Range(0, int(messages.size())))];
        message.analyticsId = "retention" + std::to_string(day);
        message.fireUtcDate = AppDateTime::UtcNow() + Engine::TimeSpan::FromDays(day);
        ScheduleLocalNotification(message);
    }
}

// The first matching kind wins: picture by URL, picture by name, custom colours or background,
// then plain text. If a notification has both pictures, the named one is ignored.
void Notifications::ScheduleLocalNotification(const GameNotification& it) {
    if (!Config().localEnable) return;
    // Takes the current time once, so that delay and end are measured from the same moment. A
    // notification due in 90 seconds that ends in ten minutes gives 90 and 600.
    const auto secondsUntil = [now = AppDateTime::UtcNow()](Engine::DateTime date) {
        return Engine::Saturate<int>((date - now).TotalSeconds());
    };
    const int delay = secondsUntil(it.fireUtcDate);
    if (!it.pictureUrl.empty()) {
        std::vector<Engine::Json> arguments{it.analyticsId, it.title,        it.message,    delay,
                                            it.pictureUrl,  it.pictureTitle, it.pictureText};
        // The end is an optional last argument. Without a date, the list is simply shorter.
        if (it.endUtcDate) arguments.emplace_back(secondsUntil(*it.endUtcDate));
        CallDevice("DisplayLaterWithUrlPicture", arguments);
    } else if (!it.pictureName.empty()) {
        CallDevice("DisplayLaterWithLocalPicture", {it.analyticsId, it.title, it.message, delay,
                                                    Resource(it.pictureName), it.pictureTitle, it.pictureText});
    } else if (!it.backgroundImage.empty() || !it.titleColor.empty() || !it.descriptionColor.empty()) {
        AndroidCustomNotification custom{Resource(it.backgroundImage),
                                         Resource(it.backgroundIcon),
                                         Resource(it.notificationIcon),
                                         it.title,
                                         it.titleColor,
                                         it.message,
                                         it.descriptionColor,
                                         it.analyticsId,
                                         delay};
        CallDevice("DisplayLaterWithCustomNotification", {Engine::ToJsonText(custom)});
    } else {
        std::vector<Engine::Json> arguments{it.analyticsId, it.title, it.message, delay};
        if (it.endUtcDate) arguments.emplace_back(secondsUntil(*it.endUtcDate));
        CallDevice("DisplayLater", arguments);
    }
}

// Push notifications

void Notifications::AskForPermission() {
    Engine::Json granted = CallDevice("HasPermission");
    // Asks the player only after a clear "false". If the device answers with something other than
    // a boolean, no request is made.
    if (granted.is_boolean() && !granted.get<bool>()) CallDevice("RequestPermission");
}

void Notifications::UpdateOptOuts(const std::vector<std::string>& optOuts) {
    std::string player = PlayerProfile::PlayerId();
    // An empty list sends nothing here, whereas SetUserPushData passes its list on even if it is
    // empty.
    if (Config().pushEnable && !optOuts.empty() && !player.empty()) CallDevice("EnablePush", {player, optOuts});
}

void Notifications::SetUserPushData(const UserData& value) {
    if (Config().pushEnable && !value.userId.empty()) CallDevice("EnablePush", {value.userId, value.optOuts});
}

void Notifications::SendRemoteNotificationToUser(const std::string& receiverId, const std::string& senderName,
                                                 const std::string& message,
                                                 const Engine::OrderedMap<std::string, std::string>& parameters) {
    // Depends on the module being enabled, not on pushEnable as in the two methods above.
    if (!IsEnabled()) return;
    CallDevice("SendPush", {receiverId, senderName, message, AndroidUtils::HashMapFromDictionary(parameters)});
}

}  // namespace Dravo
