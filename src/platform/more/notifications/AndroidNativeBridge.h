#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/threading/PlatformThreading.h"
#include "platform/more/notifications/AndroidNotification.h"
#include "platform/more/notifications/NotificationAnalytics.h"

namespace Harrowen::Platform::Notifications {

/// Schedules and manages notifications on the device, including its permission and channels. Use it only on the main
/// thread.
class AndroidNativeBridge {
public:
    /// Replaces the channels on the device with these. Throws std::invalid_argument if a channel has no id, name or
    /// description.
    AndroidNativeBridge(const std::vector<NotificationChannel>& channels, const PlatformDeviceInfo& deviceInfo,
                        const NotificationAnalytics& analytics);

    /// Raised when a notification is shown while the game is running.
    Engine::Event<const NotificationData&>& NotificationReceived() const { return heard->received; }
    Engine::Event<Notifications::AuthorizationStatus, bool /*dontAskAgain*/>& AuthorizationChanged() const {
        return heard->authorized;
    }
    Engine::Event<const std::string&>& TokenRetrieved() const { return heard->token; }

    Notifications::AuthorizationStatus AuthorizationStatus() const;
    /// Does nothing if the player has already given permission.
    void RequestAuthorization() const;
    void RefreshToken() const;

    /// Returns the notification's id.
    std::string ScheduleLocalNotification(const Notification& notification) const;
    Result<> CancelScheduledNotification(const std::string& id) const;
    void CancelAllScheduledNotifications() const;
    NotificationStatus CheckNotificationStatus(const std::string& id) const;
    /// Returns when the notification was shown and deletes the time from the device. Null if it wasn't shown.
    std::optional<Engine::DateTime> PopNotificationDeliveryTime(const std::string& id) const;
    void ClearNotificationsFromStatusBar() const;
    /// Returns the notification that the player tapped to open the game. Null if there is none.
    std::optional<NotificationData> TryToGetLastInteractedNotification() const;
    void OpenNotificationSettings() const;

private:
    struct Heard {
        Engine::Event<const NotificationData&> received;
        Engine::Event<Notifications::AuthorizationStatus, bool> authorized;
        Engine::Event<const std::string&> token;
    };
    /// Calls the device and passes its reports to `take` on the main thread. Reports that arrive after this object was
    /// destroyed are ignored.
    template <class Take>
    void Listen(const char* className, const char* method, const std::vector<Engine::Json>& arguments, Take take) const;
    void SynchronizeChannels(const std::vector<NotificationChannel>& channels,
                             const NotificationAnalytics& analytics) const;

    const PlatformDeviceInfo& deviceInfo;
    const PlatformThreading threading;
    const std::shared_ptr<Heard> heard = std::make_shared<Heard>();
};

AndroidNotification ToAndroidNotification(const Notification& notification);
/// Throws Engine::JsonError if the notification's IntentData is damaged.
NotificationData ToNotificationData(const AndroidNotification& notification);

}  // namespace Harrowen::Platform::Notifications
