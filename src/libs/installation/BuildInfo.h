#pragma once

#include <string>
#include <string_view>

#include "engine/base/Describe.h"

namespace Dravo {

struct BuildInfoData {
    std::string appVersion, buildNumber, buildDate, companyName, productName, bundleIdentifier;
    bool isRetail = false;
    bool isEngineDevelopment = false;

    /// Parses a text that begins with "[BuildInfo]", followed by lines such as "AppVersion: 1.2.0". Throws
    /// std::runtime_error if the first line is different.
    static BuildInfoData Load(std::string_view content);
    void Describe(Engine::Fields& fields);
};

/// Version and name of this build, from content/BuildInfo.txt. All values are empty if the file is missing.
class BuildInfo {
public:
    static const BuildInfoData& Data();
    static const std::string& AppVersion() { return Data().appVersion; }
    static const std::string& BuildNumber() { return Data().buildNumber; }

    /// Build number of the previous run. Empty in the first run.
    static const std::string& LastRunBuildNumber();
    static bool HasBuildNumberChanged() { return LastRunBuildNumber() != BuildNumber(); }
};

}  // namespace Dravo
