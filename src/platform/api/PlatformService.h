#pragma once

#include <string>
#include <vector>

namespace Harrowen::Platform {

/// All services of the platform. Analytics and the log use the enumerators' names.
enum class PlatformService {
    AccountManager,
    Adjust,
    Analytics,
    Audience,
    Chat,
    Clans,
    CloudSave,
    Configuration,
    CrossPromo,
    DeepLink,
    DeviceInfo,
    Friends,
    Identification,
    Leaderboards,
    Logging,
    Mailbox,
    MetagameConnection,
    Networking,
    NetworkRecorder,
    Notifications,
    PlayerConsent,
    PlayerJourney,
    PlayerProfile,
    Playtest,
    PopupOffers,
    Purchases,
    Singular,
    Store,
    Telemetry,
    TrackingTransparency,
    UserReport,
    Wallet,
};

struct PlatformServices {
    /// Returns the enumerator's name. Throws std::out_of_range if the value isn't an enumerator.
    static std::string ToCanonicalString(PlatformService service);
    /// Returns the services that every build of the platform contains.
    static std::vector<PlatformService> GetCoreServices();
};

}  // namespace Harrowen::Platform
