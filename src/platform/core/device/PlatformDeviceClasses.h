#pragma once

#include "engine/device/Device.h"

namespace Harrowen::Platform {

/// Registers replacements for device classes that the platform's services use, but that only phones provide. Keeps
/// classes that are registered already. Some classes have no replacement, such as those for app stores and sign-ins;
/// the services treat them as unavailable.
void AddPlatformDeviceClasses(Engine::Device& device);

}  // namespace Harrowen::Platform
