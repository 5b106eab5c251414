#pragma once

#include <string>
#include <vector>

#include "engine/device/Device.h"

namespace Dravo {

/// Information about the device. Values are empty or 0 if the device doesn't provide them.
class DeviceInfo {
public:
    static std::string Model() { return Get<std::string>("getDeviceModel"); }
    static std::string SystemVersion() { return Get<std::string>("getSystemVersion"); }
    /// True if the device is rooted, so that the player has full control of its system.
    static bool Smart() { return Get<bool>("isRooted"); }
    /// Android API level. 0 if the device isn't a phone.
    static int SystemSdkInt() { return Get<int>("getSystemSdkInt"); }
    /// True if the phone has at least this API level, or if the device isn't a phone.
    static bool HasSdk(int level) { return SystemSdkInt() == 0 || SystemSdkInt() >= level; }

private:
    friend class Region;
    template <class T>
    static T Get(std::string_view method) {
        return Engine::Device::Current().Get<T>("DeviceInfo", method);
    }
};

/// The player's region, according to the device's settings.
class Region {
public:
    /// Country code, such as "BR".
    static std::string Id() { return DeviceInfo::Get<std::string>("getRegionCode"); }
    /// Language code, such as "pt".
    static std::string Locale() { return DeviceInfo::Get<std::string>("getLanguageCode"); }
    /// Codes of all languages that the player understands, best first, such as "pt-BR" or "es".
    static std::vector<std::string> Locales() { return DeviceInfo::Get<std::vector<std::string>>("getLanguageCodes"); }
    /// Offset from UTC, such as "-03:00".
    static std::string TimeZone() { return DeviceInfo::Get<std::string>("getRegionTimezone"); }
};

}  // namespace Dravo
