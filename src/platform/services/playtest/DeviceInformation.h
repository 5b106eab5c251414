#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"

namespace Harrowen::Platform::Playtest {

/// What the play-test service learns of the device and the installation.
struct DeviceInformation {
    /// "2024-03-05"
    std::string ActivationDate;
    std::string FirstInstallId;
    /// In lower case; empty as long as the device hasn't told.
    std::string AdvertisingId;
    std::string LanguageCode, DeviceModel, RegionCode, AppVersion, TenantId, OSVersion;
    /// "android", "linux"…
    std::string Platform;
    std::string PlayerId, SDKVersion;

    DeviceInformation() = default;
    DeviceInformation(const PlatformDeviceInfo& device, const PlatformIdentification& identification,
                      const TrackingTransparencyService& tracking);
};

}  // namespace Harrowen::Platform::Playtest
