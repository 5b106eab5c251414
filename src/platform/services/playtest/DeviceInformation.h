#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"

namespace Harrowen::Platform::Playtest {

/// Information about the device and the installation for the play-test service.
struct DeviceInformation {
    /// Date of the first installation, such as "2024-03-05".
    std::string ActivationDate;
    std::string FirstInstallId;
    /// In lower case. The nil UUID if the device has no advertising id.
    std::string AdvertisingId;
    std::string LanguageCode, DeviceModel, RegionCode, AppVersion, TenantId, OSVersion;
    /// Operating system in lower case, such as "android" or "linux".
    std::string Platform;
    std::string PlayerId, SDKVersion;

    DeviceInformation() = default;
    DeviceInformation(const PlatformDeviceInfo& device, const PlatformIdentification& identification,
                      const TrackingTransparencyService& tracking);
};

}  // namespace Harrowen::Platform::Playtest
