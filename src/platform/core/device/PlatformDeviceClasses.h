#pragma once

#include "engine/device/Device.h"

namespace Harrowen::Platform {

/// Answers on this machine for the classes that the platform's services ask on a phone, unless somebody else already
/// does. Classes that are missing here as well, such as those of shops and sign-ins, report themselves unavailable.
void AddPlatformDeviceClasses(Engine::Device& device);

}  // namespace Harrowen::Platform
