#pragma once

#include "engine/device/Device.h"

namespace Engine {

/// Returns the device class "DeviceInfo". It answers "getDeviceModel", "getRegionCode" and similar methods with facts
/// about this machine and the player's locale.
DeviceClass DeviceInfoClass(World& world);

}  // namespace Engine
