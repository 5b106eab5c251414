#pragma once

#include "libs/singletons/SingleInstance.h"

namespace Dravo {

/// A message that the device shows while the game is away. What is empty is left out.
struct GameNotification {
    std::string message, title;
    /// Marks it in analytics and on the device.
    std::string analyticsId;
    std::string pictureTitle, pictureText, pictureUrl, pictureName;
    std::string backgroundImage, backgroundIcon, notificationIcon, titleColor, descriptionColor;
    Engine::DateTime fireUtcDate;

    void Describe(Engine::Fields& fields);
};

/// The section "DravoNotifications" of the remote configuration, and the defaults in settings/NotificationsData.json.
struct NotificationsConfig {
    bool enable = true, pushEnable = true, localEnable = true, retentionEnable = true;
    std::vector<GameNotification> retentionNotifications;
    std::vector<int> retentionDays{1, 2, 3, 4, 5, 6, 7, 8};
    int minSdkVersion = 0;

    void Describe(Engine::Fields& fields);
};

/// The device's notifications and the player's registration for messages from outside. Whenever the game goes to the
/// background or ends, everything is scheduled anew: what the registered providers want, and some reminders for players
/// who don't come back. On a device that knows no notifications nothing happens.
class Notifications : public AutoCreateManager<Notifications> {
public:
    using Provider = std::function<std::vector<GameNotification>()>;
    struct UserData {
        std::string userId;
        std::vector<std::string> optOuts;
    };

    /// When the first scene is there.
    static void Initialize() { Create(); }
    static NotificationsConfig Config();
    static bool IsEnabled();

    // While they are not enabled, these do nothing.
    /// Takes the place of one with the same name.
    static void RegisterLocalScheduler(const std::string& name, Provider scheduler);
    static void ClearRegisterLocalSchedulers();
    /// Its messages replace the configured reminders; one by chance for each day.
    static void RegisterCustomRetentationMessages(Provider customRetentationMessages);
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
    void HandleApplicationStateChange(bool scheduleNotifications);
    void ScheduleRetationNotifications();
    void ScheduleLocalNotification(const GameNotification& notification);

    Engine::OrderedMap<std::string, Provider> schedulers;
    Provider customRetentationMessages;
    bool didStartup = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo
