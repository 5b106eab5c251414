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
    return "unknown";
}

}  // namespace Harrowen::Platform
