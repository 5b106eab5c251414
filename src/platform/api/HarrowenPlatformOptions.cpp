/*
 * Translates environments into the services' names and chooses an environment from the flags of a
 * build.
 */
#include "platform/api/HarrowenPlatformOptions.h"

namespace Harrowen::Platform {

std::string_view ToLowercaseString(PlatformEnvironment environment) {
    switch (environment) {
        case PlatformEnvironment::Sandbox:
        case PlatformEnvironment::Development:
            return "development";
        case PlatformEnvironment::Internal:
        case PlatformEnvironment::Staging:
            return "staging";
        case PlatformEnvironment::Alpha:
            return "alpha";
        case PlatformEnvironment::Production:
            return "production";
    }
    // Reached only by a number cast to the enum that matches no enumerator.
    return "unknown";
}

std::vector<PlatformEnvironment> AvailableEnvironments() {
    return {PlatformEnvironment::Development, PlatformEnvironment::Staging, PlatformEnvironment::Production};
}

PlatformEnvironment PlatformEnvironmentEvaluator::DetermineEnvironment() const {
    // The first flag set wins. IsRetailBuild is true by default, so it has to come last: otherwise
    // setting just IsDevelopment would still give Production. With every flag false, the result is
    // Staging.
    if (IsDevelopment) return PlatformEnvironment::Development;
    if (IsStaging) return PlatformEnvironment::Staging;
    if (IsAlpha) return PlatformEnvironment::Alpha;
    return IsProduction || IsRetailBuild ? PlatformEnvironment::Production : PlatformEnvironment::Staging;
}

}  // namespace Harrowen::Platform
