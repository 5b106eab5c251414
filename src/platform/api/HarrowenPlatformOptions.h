#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Harrowen::Platform {

/// Where the platform's services run.
enum class PlatformEnvironment { Sandbox, Internal, Alpha, Development, Staging, Production };

/// As the services call it; Sandbox and Internal share theirs with Development and Staging.
std::string_view ToLowercaseString(PlatformEnvironment environment);
/// Those in which a game can be tried.
std::vector<PlatformEnvironment> AvailableEnvironments();

/// Finds the environment by what kind of build the game is. By itself it is one that players get.
struct PlatformEnvironmentEvaluator {
    bool IsDevelopment = false, IsStaging = false, IsAlpha = false, IsProduction = false, IsRetailBuild = true;

    PlatformEnvironment DetermineEnvironment() const;
};

/// What the game tells the platform about itself.
struct HarrowenPlatformOptions {
    std::string ProjectId = "dummy-token-id";
    PlatformEnvironment Environment = PlatformEnvironmentEvaluator().DetermineEnvironment();
    /// No account is made or authenticated by itself.
    bool ShouldSkipAuthentication = false;
};

}  // namespace Harrowen::Platform
