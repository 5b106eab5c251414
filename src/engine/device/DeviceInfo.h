#pragma once

#include "engine/device/Device.h"

namespace Engine {

/// Answers "getDeviceModel", "getRegionCode" and the like with the facts of this machine and the player's locale.
DeviceClass DeviceInfoClass(World& world);

}  // namespace Engine
