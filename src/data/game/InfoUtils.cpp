/*
 * Provides the client's version and region and extracts the Android API level from the system's
 * name.
 */
#include "data/game/InfoUtils.h"

#include "engine/base/Expression.h"
#include "engine/base/Format.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/logging/Logger.h"

namespace Stratolance {

std::string InfoUtils::GetClientVersion() {
    return Dravo::BuildInfo::AppVersion();
}
std::string InfoUtils::GetRegion() {
    return Dravo::Region::Id();
}

int InfoUtils::ParseAndroidApiLevelFromOsString(std::string_view os) {
    // Names that don't begin with "A" give 0 without a log entry.
    if (!os.starts_with('A')) return 0;
    // The digits must be followed by white space, so a name that ends right after them doesn't
    // match and is logged as an error.
    static const Engine::Expression level(R"(API-(\d+)\s)");
    auto match = level.Find(os);
    std::string digits = match ? match->Group(1) : "";
    if (auto number = Engine::ParseInteger(digits)) return *number;
    Logger::LogError("OS: {0}\nString to parse: {1}\nError: {2}", os, digits, "not a 32-bit number");
    return 0;
}

}  // namespace Stratolance
