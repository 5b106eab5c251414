#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Harrowen::Platform {

/// Environment of the platform's services that the game connects to.
enum class PlatformEnvironment { Sandbox, Internal, Alpha, Development, Staging, Production };

/// Returns the services' name for the environment. Sandbox and Internal share the names of Development and Staging.
std::string_view ToLowercaseString(PlatformEnvironment environment);
/// Returns the environments that developers can choose from.
std::vector<PlatformEnvironment> AvailableEnvironments();

/// Determines the environment from the kind of build. The defaults describe a build for players, which uses Production.
struct PlatformEnvironmentEvaluator {
    bool IsDevelopment = false, IsStaging = false, IsAlpha = false, IsProduction = false, IsRetailBuild = true;

    PlatformEnvironment DetermineEnvironment() const;
};

/// Identifies the game to the platform.
struct HarrowenPlatformOptions {
    std::string ProjectId = "dummy-token-id";
    PlatformEnvironment Environment = PlatformEnvironmentEvaluator().DetermineEnvironment();
    /// If true, building the platform neither creates an account nor logs one in.
    bool ShouldSkipAuthentication = false;
};

}  // namespace Harrowen::Platform
