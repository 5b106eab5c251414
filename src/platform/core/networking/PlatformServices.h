#pragma once

#include "libs/settings/ModuleData.h"
#include "platform/core/networking/PlatformServiceHosts.h"

namespace Harrowen::Platform::Settings {

/// Settings of this installation for the platform's services. By default they are empty, and no service is used.
struct PlatformServices : Dravo::ModuleData<PlatformServices> {
    /// Id of the game at the platform. Empty for the default one.
    std::string projectId;
    PlatformServiceHosts hosts;
    /// Secrets for the live-ops services: never log or show them.
    std::string liveOpsToken, offersToken;
    /// Fraction of the players whose metrics are sent to the TelemetryHost, from 0 to 1.
    double telemetrySamplingRate = 0.05;

    void Describe(Engine::Fields& f) {
        f("projectId", projectId)("liveOpsToken", liveOpsToken)("offersToken", offersToken);
        f("telemetrySamplingRate", telemetrySamplingRate);
        hosts.Describe(f);
    }
};

}  // namespace Harrowen::Platform::Settings
