#pragma once

#include <string>

#include "platform/api/IAnalytics.h"

namespace Harrowen::Platform {

/// Returns details of the device's hardware and graphics for analytics. `deviceGroup` is the app store's name for this
/// kind of device.
AnalyticsParameters DeviceParameters(const std::string& deviceGroup);

}  // namespace Harrowen::Platform
