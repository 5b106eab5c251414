#pragma once

#include "engine/device/Device.h"

namespace Harrowen::Platform {

/// Registers classes for this machine that the platform's services otherwise find on a phone, unless they are
/// registered already. Classes that have no counterpart here, such as app stores and sign-ins, count as unavailable.
void AddPlatformDeviceClasses(Engine::Device& device);

}  // namespace Harrowen::Platform
