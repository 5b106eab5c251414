/*
 * Compares the running version with the configured one; equal versions or a disabled configuration
 * mean that there is no update.
 */
#include "data/game/UpdateData.h"

#include "engine/base/Version.h"
#include "libs/installation/BuildInfo.h"

namespace Stratolance {

bool UpdateData::HasUpdateAvailable() const {
    if (!Enabled()) return false;
    auto latest = Engine::Version::Parse(LatestVersion());
    auto running = Engine::Version::Parse(Dravo::BuildInfo::AppVersion());
    return latest && running && *running < *latest;
}

}  // namespace Stratolance
