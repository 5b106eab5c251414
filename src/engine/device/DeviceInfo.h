#pragma once

#include "engine/device/Device.h"

namespace Engine {

/// Returns the device class "DeviceInfo". Its methods, such as "getDeviceModel" and "getRegionCode", return facts about
/// this computer and the player's locale.
DeviceClass DeviceInfoClass(World& world);

}  // namespace Engine
