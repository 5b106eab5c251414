#pragma once

#include <string>

#include "engine/device/Device.h"

namespace Dravo {

/// Facts of the device; empty or 0 where it doesn't tell.
class DeviceInfo {
public:
    static std::string Model() { return Get<std::string>("getDeviceModel"); }
    static std::string SystemVersion() { return Get<std::string>("getSystemVersion"); }
    /// Whether the player has taken over the system.
    static bool Smart() { return Get<bool>("isRooted"); }
    /// The level of the phone's programming interface.
    static int SystemSdkInt() { return Get<int>("getSystemSdkInt"); }
    /// True also for a device that is no phone.
    static bool HasSdk(int level) { return SystemSdkInt() == 0 || SystemSdkInt() >= level; }

private:
    friend class Region;
    template <class T>
    static T Get(std::string_view method) {
        return Engine::Device::Current().Get<T>("DeviceInfo", method);
    }
};

/// Where the player is, as the device knows it.
class Region {
public:
    /// The country: "BR"
    static std::string Id() { return DeviceInfo::Get<std::string>("getRegionCode"); }
    /// The language: "pt"
    static std::string Locale() { return DeviceInfo::Get<std::string>("getLanguageCode"); }
    /// Ahead of UTC: "-03:00"
    static std::string TimeZone() { return DeviceInfo::Get<std::string>("getRegionTimezone"); }
};

}  // namespace Dravo
