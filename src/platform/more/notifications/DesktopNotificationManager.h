#pragma once

namespace Harrowen::Platform::Notifications {

/// Lets this machine's desktop stand for the phone's manager of notifications, unless the device has one.
void AddDesktopNotificationManager();

}  // namespace Harrowen::Platform::Notifications
