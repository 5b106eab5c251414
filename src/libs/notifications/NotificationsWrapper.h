#pragma once

namespace Dravo {

/// Shows the game's notifications on the desktop of this computer. Does nothing if the device has a class
/// "NotificationsWrapper" of its own.
void AddDesktopNotificationsWrapper();

}  // namespace Dravo
