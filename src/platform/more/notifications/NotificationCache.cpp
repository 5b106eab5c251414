/*
 * Holds the scheduled notifications in memory and mirrors them in a JSON file. The constructor
 * loads the file; later additions and removals reach it only through Save, while Clear empties the
 * memory and deletes the file at once.
 */
#include "platform/more/notifications/NotificationCache.h"

#include <system_error>

#include "engine/base/Files.h"
#include "engine/world/World.h"

namespace Harrowen::Platform::Notifications {

NotificationCache::NotificationCache(std::filesystem::path path) : file(std::move(path)) {
    try {
        if (const auto text = Engine::ReadFile(file)) notifications = Engine::FromJson<ByID>(*text);
    } catch (const std::exception&) {
        // Unreadable data counts as an empty cache, so that it can't keep the notification center
        // from starting.
        notifications.clear();
    }
}

std::vector<std::string> NotificationCache::GetExpiredNotifications() const {
    const Engine::DateTime now = Engine::World::Current().Time().UtcNow();
    std::vector<std::string> expired;
    for (const auto& [id, notification] : notifications) {
        if (notification.fireDate <= now) expired.push_back(id);
    }
    return expired;
}

void NotificationCache::ClearExpiredNotifications() {
    // The ids are copies in a separate list, so erasing entries doesn't disturb the loop.
    for (const std::string& id : GetExpiredNotifications()) Remove(id);
}

void NotificationCache::Save() const {
    try {
        std::filesystem::create_directories(file.parent_path());
        Engine::ReplaceFile(file, Engine::ToJsonText(notifications));
    } catch (const std::system_error& error) {
        Engine::Log(Engine::LogLevel::Warning,
                    std::string("[NotificationCenter] Failed to save data due to IO error: ") + error.what());
    }
}

void NotificationCache::Clear() {
    notifications.clear();
    std::error_code ignored;
    // The overload with an error code doesn't throw on file errors, such as a locked file.
    std::filesystem::remove(file, ignored);
}

}  // namespace Harrowen::Platform::Notifications
