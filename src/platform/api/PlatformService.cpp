/*
 * Gives services their canonical names and lists those that count as core.
 */
#include "platform/api/PlatformService.h"

#include <stdexcept>

#include "engine/base/EnumNames.h"

namespace Harrowen::Platform {

std::string PlatformServices::ToCanonicalString(PlatformService service) {
    const std::string_view name = Engine::EnumName(service);
    // The name is the enumerator's own spelling, so renaming an enumerator changes the canonical
    // name. A number without an enumerator has an empty name and throws.
    if (!name.empty()) return std::string(name);
    throw std::out_of_range("Could not find canonical service name for " + std::to_string(int(service)));
}

std::vector<PlatformService> PlatformServices::GetCoreServices() {
    using enum PlatformService;
    return {AccountManager, CloudSave,     DeviceInfo,    Identification, Logging,
            Networking,     PlayerConsent, PlayerProfile, Telemetry,      TrackingTransparency};
}

}  // namespace Harrowen::Platform
