#pragma once

#include <filesystem>

#include "platform/api/notifications/Notification.h"

namespace Harrowen::Platform::Notifications {

/// The notifications that the device was given and that nobody has accounted for yet, by id. Kept in
/// "ScheduledNotifications.json" of the data folder; only Save and Clear touch that file.
class NotificationCache {
public:
    /// A damaged file counts as none.
    explicit NotificationCache(std::filesystem::path file);

    using ByID = Engine::OrderedMap<std::string, ScheduledNotification>;
    const ByID& ScheduledNotifications() const { return notifications; }
    void Add(const std::string& id, ScheduledNotification notification) { notifications[id] = std::move(notification); }
    void Remove(const std::string& id) { notifications.erase(id); }
    /// Their time has come.
    std::vector<std::string> GetExpiredNotifications() const;
    void ClearExpiredNotifications();
    /// A failure is only logged.
    void Save() const;
    void Clear();

private:
    const std::filesystem::path file;
    ByID notifications;
};

}  // namespace Harrowen::Platform::Notifications
