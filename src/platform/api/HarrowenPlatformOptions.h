#pragma once

#include <string>
#include <string_view>

namespace Harrowen::Platform {

/// Where the platform's services run.
enum class PlatformEnvironment { Sandbox, Internal, Alpha, Development, Staging, Production };

/// As the services call it; Sandbox and Internal share theirs with Development and Staging.
std::string_view ToLowercaseString(PlatformEnvironment environment);

/// What the game tells the platform about itself.
struct HarrowenPlatformOptions {
    std::string ProjectId = "dummy-token-id";
    PlatformEnvironment Environment = PlatformEnvironment::Production;
    /// No account is made or authenticated by itself.
    bool ShouldSkipAuthentication = false;
};

}  // namespace Harrowen::Platform
