#pragma once

#include "platform/core/account/PlatformAccountManager.h"
#include "platform/more/notifications/AndroidNativeBridge.h"
#include "platform/more/notifications/NotificationCache.h"
#include "platform/more/notifications/NotificationImages.h"
#include "platform/more/notifications/PushApiClient.h"

namespace Harrowen::Platform::Notifications {

/// Schedules notifications that the device shows while the player isn't in the game, and registers the device for push
/// notifications. Use it only on the main thread.
///
/// On a computer, they appear on the player's desktop, but only if the program has a window. A program without one must
/// name the bus itself: DesktopNotifications::Of(world).SetBusAddress(SessionBus::DefaultAddress()).
class NotificationCenter {
public:
    /// Services of the platform that this class uses until End.
    struct Services {
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const TrackingTransparencyService& TrackingTransparency;
        PlatformAccountManager& Account;
    };
    /// Sends analytics events about notifications that were shown while the game wasn't running. Throws
    /// std::invalid_argument if a channel has no id, name or description.
    NotificationCenter(const Services& services, std::shared_ptr<IAnalytics> analytics,
                       NotificationCenterOptions options);
    NotificationCenter(const NotificationCenter&) = delete;
    NotificationCenter& operator=(const NotificationCenter&) = delete;
    /// Leaves the device's notifications to the next platform. From now on, all calls fail or do nothing.
    void End();

    /// Denied after End.
    Notifications::AuthorizationStatus AuthorizationStatus() const;
    void RequestAuthorization() const;
    Engine::Event<Notifications::AuthorizationStatus> AuthorizationChanged;
    /// Raised when a notification is shown while the game is running.
    Engine::Event<const NotificationData&>& NotificationReceived() const { return bridge.NotificationReceived(); }
    /// Returns the notification that the player tapped to open the game, if any.
    std::optional<NotificationData> TryGetLastInteractedNotification() const {
        return hasEnded ? std::nullopt : bridge.TryToGetLastInteractedNotification();
    }

    /// Returns the notification's id. Download its image first with PreloadRemoteImageURLs.
    Result<std::string> ScheduleLocalNotification(const Notification& notification);
    /// Schedules all notifications, or none if one fails.
    Result<std::vector<std::string>> ScheduleLocalNotifications(std::vector<Notification> notifications);
    Result<> CancelScheduledNotification(const std::string& id);
    /// Cancels as many as possible, even if it fails for some of them.
    Result<> CancelScheduledNotifications(const std::vector<std::string>& ids);
    void CancelAllScheduledNotifications();
    void ClearNotificationsFromStatusBar() const {
        if (!hasEnded) bridge.ClearNotificationsFromStatusBar();
    }
    void OpenSettings() const {
        if (!hasEnded) bridge.OpenNotificationSettings();
    }

    /// Downloads images for later notifications. Each task returns the path of the image's file.
    std::vector<NotificationImageHandler::Image> PreloadRemoteImageURLs(const std::vector<std::string>& urls);
    void ClearCachedImages() const {
        if (!hasEnded) images.ClearCachedImages();
    }

private:
    void ReportLastInteraction() const;
    void ReportMissed() const;
    void TakeAuthorization(Notifications::AuthorizationStatus status, bool dontAskAgain);
    void TakeReceived(const NotificationData& notification);
    void TakeToken(const std::string& token);
    static Engine::Task<> Register(PlatformLogger logger, Engine::Task<Result<>> sent);

    Result<std::vector<std::string>> Schedule(std::vector<Notification>& notifications);
    /// Replaces the image's URL with the path of the downloaded file. If the file is missing, either removes the image
    /// or throws, as the notification's options say.
    void ResolveImage(Notification& notification) const;
    Result<> Cancel(const std::vector<std::string>& ids);

    const Services services;
    const PlatformLogger logger;
    const NotificationCenterOptions options;
    const NotificationAnalytics analytics;
    NotificationCache cache;
    NotificationImageHandler images;
    const PushApiClient push;
    const AndroidNativeBridge bridge;
    /// Push tokens received before the login. They are registered after it.
    std::vector<std::string> waitingTokens;
    bool hasEnded = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Notifications
