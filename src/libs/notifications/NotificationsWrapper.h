#pragma once

namespace Dravo {

/// Shows the game's notifications on the computer's desktop. Implements the class "NotificationsWrapper" (see
/// Engine::Device) unless the device already has it.
void AddDesktopNotificationsWrapper();

}  // namespace Dravo
