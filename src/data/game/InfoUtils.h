#pragma once

#include <string>
#include <string_view>

namespace Stratolance {

/// Facts about the client that servers are told.
struct InfoUtils {
    static std::string GetPlatform() { return "android"; }
    static std::string GetClientVersion();
    static std::string GetStackName() { return "Prod"; }
    static std::string GetRegion();

    /// 33 for "Android OS 13 / API-33 (…)"; 0 for other texts.
    static int ParseAndroidApiLevelFromOsString(std::string_view os);
};

}  // namespace Stratolance
