#pragma once

#include "platform/Runtime/Core/Account/PlatformAccountManager.h"
#include "platform/Runtime/Core/Identification/PlatformIdentification.h"
#include "platform/Runtime/Core/Telemetry/PlatformTelemetry.h"

namespace Harrowen::Platform {

/// What one build of the platform is made of besides the game's own options.
struct HarrowenPlatformBuild {
    HarrowenPlatformOptions options;
    /// Unset ones are not there: what needs them fails at once, without a word to the player.
    PlatformServiceHosts hosts;
    /// The account that the game knows the player by; empty for that of this installation.
    std::string playerAccountId;
    /// Empty: a folder of the environment in the world's data folder.
    std::filesystem::path storagePath;
    PlatformNetworkingOptions networking;
    TelemetryOptions telemetry;
};

/// The maker's platform: who plays, on which installation, and the way to the services. Built anew when the player
/// turns out to be another; what is under way when it ends touches nothing of the next one. Main thread only.
class HarrowenPlatform {
public:
    /// Begins to log the account in, unless the options say otherwise. Throws std::invalid_argument for an account id
    /// that is no UUID; nothing is left behind then.
    explicit HarrowenPlatform(const HarrowenPlatformBuild& build);

    const PlatformIdentification& Identification() const { return identification; }
    const PlatformLogger& Logger() const { return logger; }
    const PlatformThreading& Threading() const { return threading; }
    PlatformMetrics& Metrics() { return metrics; }
    PlatformTelemetry& Telemetry() { return telemetry; }
    PlatformNetworking& NetworkClient() { return networking; }
    PlatformAccountManager& Account() { return account; }

private:
    static std::filesystem::path StoragePath(const HarrowenPlatformBuild& build);

    PlatformThreading threading;
    PlatformIdentification identification;
    PlatformLogger logger;
    PlatformMetrics metrics;
    PlatformNetworking networking;
    PlatformTelemetry telemetry;
    PlatformAccountManager account;
    Engine::Subscription accountUpdated;
};

}  // namespace Harrowen::Platform
