#pragma once

#include "engine/device/Device.h"

namespace Engine {

/// Returns the device class "DeviceInfo". Its methods, such as "getDeviceModel" and "getRegionCode", return facts about
/// this computer and the player's locale.
DeviceClass DeviceInfoClass(World& world);

/// Undoes the locale "C" with which Steam starts games, also for input methods and the programs that the game starts.
/// Does nothing if Steam hasn't started this program, or if the player has chosen a locale in its launch options. Call
/// it before other threads start, because it changes environment variables.
void RestoreLocaleAfterSteam();

}  // namespace Engine
