#pragma once

#include <optional>
#include <string_view>

#include "platform/api/PlatformService.h"

namespace Harrowen::Platform {

class HarrowenPlatform;
struct HarrowenPlatformBuild;
struct OptionalServices;

/// Describes how the builder creates one optional service. To add a service, give it a member in OptionalServices, a
/// row in OptionalServices.cpp (or in MoreServices.cpp if our game doesn't use it), and a place in the creation order
/// in OptionalServices.cpp.
struct ServiceRow {
    /// Empty if `make` itself checks whether the game enabled the service.
    std::optional<PlatformService> service;
    /// Creates the service if everything that it needs is available. Returns whether the analytics event
    /// "PlatformSDKInitialized" lists the service as enabled.
    bool (*make)(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services);
};

/// Logs a warning that a service which the game enabled isn't available. `missing` says what it needs.
void ReportUnavailable(const HarrowenPlatform& platform, std::string_view service, std::string_view missing);

}  // namespace Harrowen::Platform
