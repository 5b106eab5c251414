#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/api/notifications/Notification.h"
#include "platform/api/notifications/NotificationCenterOptions.h"
#include "platform/api/notifications/NotificationData.h"

namespace Harrowen::Platform::Notifications {

/// Key of a preference that is true if the player doesn't want to be asked for permission again.
constexpr const char* DontAskAgainKey = "Harrowen.Platform.Notifications.DontAskAgain";

/// Sends analytics events about notifications, if the game's options enable them. The parameter `background` is true
/// for everything that happened while the game wasn't running.
class NotificationAnalytics {
public:
    using Date = Engine::DateTime;
    NotificationAnalytics(std::shared_ptr<IAnalytics> analytics, const NotificationCenterOptions& options);

    void PermissionStatus(AuthorizationStatus status) const;
    void ChannelStatus(const std::vector<NotificationChannel>& channels) const;
    void NotificationCanceled(const std::string& id) const;
    void BulkNotificationsCanceled(const std::vector<std::string>& ids) const;
    void NotificationScheduled(const std::string& id, const ScheduledNotification& notification) const;
    /// Both lists must have the same length.
    void BulkNotificationsScheduled(const std::vector<std::string>& ids,
                                    const std::vector<Notification>& notifications) const;
    void NotificationDelivered(const std::string& id, const ScheduledNotification& notification, Date deliveryDate,
                               bool background) const;
    void NotificationOpened(const std::string& id, const ScheduledNotification& notification, Date deliveryDate,
                            Date openedDate, bool background) const;
    /// Reports that the device contradicts itself about whether the notification was shown.
    void NotificationDeliveredAbnormally(const std::string& id, const ScheduledNotification& notification,
                                         NotificationStatus status, std::optional<Date> deliveryDate,
                                         bool background) const;

private:
    void Send(bool isWanted, const char* eventId, const AnalyticsParameters& parameters) const;

    const std::shared_ptr<IAnalytics> analytics;
    const NotificationCenterAnalyticsOptions wanted;
};

}  // namespace Harrowen::Platform::Notifications
