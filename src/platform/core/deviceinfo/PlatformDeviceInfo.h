#pragma once

#include <optional>

#include "platform/api/IAnalytics.h"
#include "platform/core/applicationevents/PlatformApplicationEvents.h"
#include "platform/core/deviceinfo/HarrowenApps.h"

namespace Harrowen::Platform {

enum class PlatformType { Android, Editor, iOS, Linux, Mac, Windows };

struct SystemAndroidInfo {
    int APILevel = 0;
    std::string Brand, Device, AndroidId;
    bool IsGooglePlayServicesAvailable = false;
};

struct SystemInfo {
    PlatformType Platform = PlatformType::Linux;
    std::string Version;
    int TotalMemorySize = 0;  // MB
    std::string GPUName;
    /// Only where the device has such a system.
    std::optional<SystemAndroidInfo> Android;

    std::string ToString() const;
};

struct RegionInfo {
    std::string CountryCode, LanguageCode;
    /// "+02:00"
    std::string TimeZoneOffset;

    std::string ToString() const;
};

/// What the services learn of the device. Read when the platform is built and whenever the game comes to the
/// foreground, since the player may have changed his region meanwhile. Main thread only.
class PlatformDeviceInfo {
public:
    explicit PlatformDeviceInfo(PlatformApplicationEvents& events);
    PlatformDeviceInfo(const PlatformDeviceInfo&) = delete;
    PlatformDeviceInfo& operator=(const PlatformDeviceInfo&) = delete;

    const SystemInfo& System() const { return system; }
    const RegionInfo& Region() const { return region; }
    const std::string& Model() const { return model; }
    /// The maker's other games on this device.
    std::vector<HarrowenApp> FetchInstalledHarrowenApps() const;

    /// Reports what the device is made of.
    void EnableAnalytics(IAnalytics& analytics) const;

private:
    void Refresh();

    SystemInfo system;
    RegionInfo region;
    std::string model;
    Engine::Subscription foreground;
};

}  // namespace Harrowen::Platform
