#pragma once

#include "engine/device/Device.h"

namespace Harrowen::Platform {

/// Registers desktop implementations of device classes that the platform's services use; see Engine::Device. Keeps
/// classes that are registered already. Some classes are only available on phones, such as those for app stores and
/// sign-ins; without them, the services treat these features as unavailable.
void AddPlatformDeviceClasses(Engine::Device& device);

}  // namespace Harrowen::Platform
