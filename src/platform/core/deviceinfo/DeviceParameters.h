#pragma once

#include <string>

#include "platform/api/IAnalytics.h"

namespace Harrowen::Platform {

/// What this device is made of, for analytics. The group is the store's name for devices of its kind.
AnalyticsParameters DeviceParameters(const std::string& deviceGroup);

}  // namespace Harrowen::Platform
