#pragma once

namespace Harrowen::Platform::Notifications {

/// Registers a notification manager that shows notifications on the computer's desktop. Does nothing if the device
/// already has one.
void AddDesktopNotificationManager();

}  // namespace Harrowen::Platform::Notifications
