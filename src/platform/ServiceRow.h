#pragma once

#include <optional>

#include "platform/api/PlatformService.h"

namespace Harrowen::Platform {

class HarrowenPlatform;
struct HarrowenPlatformBuild;
struct OptionalServices;

/// How one service is made that games switch on. A new one needs its member in OptionalServices, a row in the table of
/// OptionalServices.cpp, or of MoreServices.cpp if our game has no use for it, and its place in the order there.
struct ServiceRow {
    /// None: it decides by itself whether the game asked for it.
    std::optional<PlatformService> service;
    /// Makes it if what it needs is there, and tells whether the build's analytics list it.
    bool (*make)(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services);
};

/// What the log says of a service that was asked for in vain.
void ReportUnavailable(const HarrowenPlatform& platform, PlatformService service);

}  // namespace Harrowen::Platform
