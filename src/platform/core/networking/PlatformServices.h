#pragma once

#include "libs/settings/ModuleData.h"
#include "platform/core/networking/PlatformServiceHosts.h"

namespace Harrowen::Platform::Settings {

/// What the installation says of the platform's services: nothing, unless they are to be used.
struct PlatformServices : Dravo::ModuleData<PlatformServices> {
    /// The game's at the platform; empty for the usual one.
    std::string projectId;
    PlatformServiceHosts hosts;
    /// Secrets of the live-ops services.
    std::string liveOpsToken, offersToken;
    /// The player tests the game and knows that he is filmed.
    bool recordsPlaytests = false;

    void Describe(Engine::Fields& f) {
        f("projectId", projectId)("liveOpsToken", liveOpsToken)("offersToken", offersToken);
        f("recordsPlaytests", recordsPlaytests);
        hosts.Describe(f);
    }
};

}  // namespace Harrowen::Platform::Settings
