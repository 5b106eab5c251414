#pragma once

namespace Harrowen::Platform::Notifications {

/// Shows notifications on this machine's desktop. Does nothing if the device has a notification manager of its own.
void AddDesktopNotificationManager();

}  // namespace Harrowen::Platform::Notifications
