#pragma once

#include <string>
#include <vector>

namespace Harrowen::Platform {

/// Every service of the platform. Analytics and the log know them by these names.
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
    /// Throws std::out_of_range for what is no service.
    static std::string ToCanonicalString(PlatformService service);
    /// What every build of the platform has.
    static std::vector<PlatformService> GetCoreServices();
};

}  // namespace Harrowen::Platform
