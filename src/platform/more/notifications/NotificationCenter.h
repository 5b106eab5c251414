#pragma once

#include "platform/core/account/PlatformAccountManager.h"
#include "platform/more/notifications/AndroidNativeBridge.h"
#include "platform/more/notifications/NotificationCache.h"
#include "platform/more/notifications/NotificationImages.h"
#include "platform/more/notifications/PushApiClient.h"

namespace Harrowen::Platform::Notifications {

/// What the player's device tells him while he is away from the game, and how servers reach it. Main thread only.
class NotificationCenter {
public:
    /// What it needs of the platform. All of them outlive it.
    struct Services {
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const TrackingTransparencyService& TrackingTransparency;
        PlatformAccountManager& Account;
    };
    /// Reports what was shown while the game wasn't running. Throws std::invalid_argument for a channel without id,
    /// name or description.
    NotificationCenter(const Services& services, std::shared_ptr<IAnalytics> analytics,
                       NotificationCenterOptions options);
    NotificationCenter(const NotificationCenter&) = delete;
    NotificationCenter& operator=(const NotificationCenter&) = delete;

    Notifications::AuthorizationStatus AuthorizationStatus() const { return bridge.AuthorizationStatus(); }
    void RequestAuthorization() const;
    Engine::Event<Notifications::AuthorizationStatus> AuthorizationChanged;
    /// Shown while the game runs.
    Engine::Event<const NotificationData&>& NotificationReceived() const { return bridge.NotificationReceived(); }
    /// The one by which the player came back to the game.
    std::optional<NotificationData> TryGetLastInteractedNotification() const {
        return bridge.TryToGetLastInteractedNotification();
    }

    /// Gives the id. The picture has to be on the device already.
    Result<std::string> ScheduleLocalNotification(const Notification& notification);
    /// All or none.
    Result<std::vector<std::string>> ScheduleLocalNotifications(std::vector<Notification> notifications);
    Result<> CancelScheduledNotification(const std::string& id);
    /// Those that can be cancelled are, also when it fails for others.
    Result<> CancelScheduledNotifications(const std::vector<std::string>& ids);
    void CancelAllScheduledNotifications();
    void ClearNotificationsFromStatusBar() const { bridge.ClearNotificationsFromStatusBar(); }
    void OpenSettings() const { bridge.OpenNotificationSettings(); }

    /// Each gives the path of the picture.
    std::vector<NotificationImageHandler::Image> PreloadRemoteImageURLs(const std::vector<std::string>& urls);
    void ClearCachedImages() const { images.ClearCachedImages(); }

private:
    void ReportLastInteraction() const;
    void ReportMissed() const;
    void TakeAuthorization(Notifications::AuthorizationStatus status, bool dontAskAgain);
    void TakeReceived(const NotificationData& notification);
    void TakeToken(const std::string& token);
    static Engine::Task<> Register(PlatformLogger logger, Engine::Task<Result<>> sent);

    Result<std::vector<std::string>> Schedule(std::vector<Notification>& notifications);
    /// Puts the file in place of the address. Throws when the notification is not to be shown without.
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
    /// The service takes none before the player is logged in.
    std::vector<std::string> waitingTokens;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Notifications
