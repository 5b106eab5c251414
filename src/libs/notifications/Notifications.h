#pragma once

#include "libs/singletons/SingleInstance.h"

namespace Dravo {

/// A notification that the device shows while the game isn't running. Empty fields aren't used.
struct GameNotification {
    std::string message, title;
    /// Identifies the notification on the device and in analytics events.
    std::string analyticsId;
    std::string pictureTitle, pictureText, pictureUrl, pictureName;
    std::string backgroundImage, backgroundIcon, notificationIcon, titleColor, descriptionColor;
    Engine::DateTime fireUtcDate;
    /// Time from which the message is no longer true, for example because an event is over. It isn't shown after that.
    std::optional<Engine::DateTime> endUtcDate;

    void Describe(Engine::Fields& fields);
};

/// Settings from the section "DravoNotifications" of the remote configuration. Missing settings come from
/// settings/NotificationsData.json.
struct NotificationsConfig {
    bool enable = true, pushEnable = true, localEnable = true, retentionEnable = true;
    std::vector<GameNotification> retentionNotifications;
    std::vector<int> retentionDays{1, 2, 3, 4, 5, 6, 7, 8};
    int minSdkVersion = 0;

    void Describe(Engine::Fields& fields);
};

/// Schedules notifications on the device and registers the player for push notifications. Each time the game is paused
/// or ends, all notifications are scheduled again: those of the registered schedulers, and reminders for players who
/// don't return for days. If there is nothing to schedule yet, those of the last run stay. Does nothing on devices
/// without notifications.
class Notifications : public AutoCreateManager<Notifications> {
public:
    using Provider = std::function<std::vector<GameNotification>()>;
    struct UserData {
        std::string userId;
        std::vector<std::string> optOuts;
    };

    /// Call it when the first scene has been loaded.
    static void Initialize() { Create(); }
    static NotificationsConfig Config();
    static bool IsEnabled();

    // The following functions do nothing unless notifications are enabled
    /// Replaces a scheduler with the same name.
    static void RegisterLocalScheduler(const std::string& name, Provider scheduler);
    static void ClearRegisterLocalSchedulers();
    /// Replaces the messages of the configured reminders. Each reminder uses a random one.
    static void RegisterCustomRetentationMessages(Provider customRetentationMessages);
    /// Cancels the notifications of the last run and schedules the reminders for players who don't return.
    static void StartManually();
    static void SendRemoteNotificationToUser(const std::string& receiverId, const std::string& senderName,
                                             const std::string& message,
                                             const Engine::OrderedMap<std::string, std::string>& parameters);

    static void AskForPermission();
    static void UpdateOptOuts(const std::vector<std::string>& optOuts);
    static void SetUserPushData(const UserData& value);

    void OnCreate() override;
    void OnStart() override;

private:
    /// Returns the messages for players who don't return for days.
    std::vector<GameNotification> RetentionMessages() const;
    void HandleApplicationStateChange(bool scheduleNotifications);
    /// Replaces the scheduled notifications. Keeps them if there is nothing to schedule yet.
    void Reschedule(bool scheduleNotifications);
    void ScheduleRetationNotifications();
    void ScheduleLocalNotification(const GameNotification& notification);

    Engine::OrderedMap<std::string, Provider> schedulers;
    Provider customRetentationMessages;
    bool didStartup = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo
