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
    /// Set only on Android.
    std::optional<SystemAndroidInfo> Android;

    std::string ToString() const;
};

struct RegionInfo {
    std::string CountryCode, LanguageCode;
    /// Offset from UTC, such as "+02:00".
    std::string TimeZoneOffset;

    std::string ToString() const;
};

/// Information about the device for the platform's services. Updated whenever the game returns to the foreground,
/// because the player may have changed their region. Main thread only.
class PlatformDeviceInfo {
public:
    explicit PlatformDeviceInfo(PlatformApplicationEvents& events);
    PlatformDeviceInfo(const PlatformDeviceInfo&) = delete;
    PlatformDeviceInfo& operator=(const PlatformDeviceInfo&) = delete;

    const SystemInfo& System() const { return system; }
    const RegionInfo& Region() const { return region; }
    const std::string& Model() const { return model; }
    /// Returns the studio's games that are installed on this device.
    std::vector<HarrowenApp> FetchInstalledHarrowenApps() const;

    /// Sends an event with details of the device's hardware.
    void EnableAnalytics(IAnalytics& analytics) const;

private:
    void Refresh();

    SystemInfo system;
    RegionInfo region;
    std::string model;
    Engine::Subscription foreground;
};

}  // namespace Harrowen::Platform
