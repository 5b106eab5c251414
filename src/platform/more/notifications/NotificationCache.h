#pragma once

#include <filesystem>

#include "platform/api/notifications/Notification.h"

namespace Harrowen::Platform::Notifications {

/// The scheduled notifications that haven't been reported as shown yet, by id. They are stored in
/// "ScheduledNotifications.json" in the data folder; only Save and Clear change that file.
class NotificationCache {
public:
    /// Starts empty if the file is missing or damaged.
    explicit NotificationCache(std::filesystem::path file);

    using ByID = Engine::OrderedMap<std::string, ScheduledNotification>;
    const ByID& ScheduledNotifications() const { return notifications; }
    void Add(const std::string& id, ScheduledNotification notification) { notifications[id] = std::move(notification); }
    void Remove(const std::string& id) { notifications.erase(id); }
    /// Returns the ids of notifications whose time has passed.
    std::vector<std::string> GetExpiredNotifications() const;
    void ClearExpiredNotifications();
    /// Failures are only logged.
    void Save() const;
    void Clear();

private:
    const std::filesystem::path file;
    ByID notifications;
};

}  // namespace Harrowen::Platform::Notifications
