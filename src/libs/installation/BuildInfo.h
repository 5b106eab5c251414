#pragma once

#include <string>
#include <string_view>

#include "engine/base/Describe.h"

namespace Dravo {

struct BuildInfoData {
    std::string appVersion, buildNumber, buildDate, companyName, productName, bundleIdentifier;
    bool isRetail = false;
    bool isEngineDevelopment = false;

    /// "[BuildInfo]", then lines such as "AppVersion: 1.2.0". Throws std::runtime_error for any other text.
    static BuildInfoData Load(std::string_view content);
    void Describe(Engine::Fields& fields);
};

/// Which build of the game this is. It comes from content/BuildInfo.txt; all is empty without that file.
class BuildInfo {
public:
    static const BuildInfoData& Data();
    static const std::string& AppVersion() { return Data().appVersion; }
    static const std::string& BuildNumber() { return Data().buildNumber; }

    /// Of the run before this one; empty in the first.
    static const std::string& LastRunBuildNumber();
    static bool HasBuildNumberChanged() { return LastRunBuildNumber() != BuildNumber(); }
};

}  // namespace Dravo
