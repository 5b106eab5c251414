#pragma once

namespace Dravo {

/// Shows the game's notifications on this machine's desktop. Does nothing if the device has a class
/// "NotificationsWrapper" of its own.
void AddDesktopNotificationsWrapper();

}  // namespace Dravo
