#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/threading/PlatformThreading.h"
#include "platform/more/notifications/AndroidNotification.h"
#include "platform/more/notifications/NotificationAnalytics.h"

namespace Harrowen::Platform::Notifications {

/// The device's side of notifications: its permission, its channels, what it shows and when. Main thread only.
class AndroidNativeBridge {
public:
    /// Puts the game's channels in place of those that the device knows. Throws std::invalid_argument for one without
    /// id, name or description.
    AndroidNativeBridge(const std::vector<NotificationChannel>& channels, const PlatformDeviceInfo& deviceInfo,
                        const NotificationAnalytics& analytics);

    /// Shown while the game runs.
    Engine::Event<const NotificationData&>& NotificationReceived() const { return heard->received; }
    Engine::Event<Notifications::AuthorizationStatus, bool /*dontAskAgain*/>& AuthorizationChanged() const {
        return heard->authorized;
    }
    Engine::Event<const std::string&>& TokenRetrieved() const { return heard->token; }

    Notifications::AuthorizationStatus AuthorizationStatus() const;
    /// Nothing happens when the player has agreed already.
    void RequestAuthorization() const;
    void RefreshToken() const;

    /// Gives the id.
    std::string ScheduleLocalNotification(const Notification& notification) const;
    Result<> CancelScheduledNotification(const std::string& id) const;
    void CancelAllScheduledNotifications() const;
    NotificationStatus CheckNotificationStatus(const std::string& id) const;
    /// The device forgets it then.
    std::optional<Engine::DateTime> PopNotificationDeliveryTime(const std::string& id) const;
    void ClearNotificationsFromStatusBar() const;
    /// The one by which the player came back to the game.
    std::optional<NotificationData> TryToGetLastInteractedNotification() const;
    void OpenNotificationSettings() const;

private:
    struct Heard {
        Engine::Event<const NotificationData&> received;
        Engine::Event<Notifications::AuthorizationStatus, bool> authorized;
        Engine::Event<const std::string&> token;
    };
    /// The device reports on any thread, perhaps after this has ended.
    template <class Take>
    void Listen(const char* className, const char* method, const std::vector<Engine::Json>& arguments, Take take) const;
    void SynchronizeChannels(const std::vector<NotificationChannel>& channels,
                             const NotificationAnalytics& analytics) const;

    const PlatformDeviceInfo& deviceInfo;
    const PlatformThreading threading;
    const std::shared_ptr<Heard> heard = std::make_shared<Heard>();
};

AndroidNotification ToAndroidNotification(const Notification& notification);
/// Throws Engine::JsonError when the text that came back with it is damaged.
NotificationData ToNotificationData(const AndroidNotification& notification);

}  // namespace Harrowen::Platform::Notifications
