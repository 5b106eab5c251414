#pragma once

#include <string>
#include <string_view>

namespace Stratolance {

/// Information about the client that is sent to servers.
struct InfoUtils {
    static std::string GetPlatform() { return "android"; }
    static std::string GetClientVersion();
    static std::string GetStackName() { return "Prod"; }
    static std::string GetRegion();

    /// Returns the API level in the name of the operating system, such as 33 for "Android OS 13 / API-33 (…)". Returns
    /// 0 if there is none.
    static int ParseAndroidApiLevelFromOsString(std::string_view os);
};

}  // namespace Stratolance
