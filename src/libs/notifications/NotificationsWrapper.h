#pragma once

namespace Dravo {

/// Lets this machine's desktop show the game's reminders, unless the device has a class "NotificationsWrapper".
void AddDesktopNotificationsWrapper();

}  // namespace Dravo
