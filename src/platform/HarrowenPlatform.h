#pragma once

#include "platform/core/account/PlatformAccountManager.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/IdentificationInstrumentation.h"
#include "platform/core/playerconsent/PlatformPlayerConsent.h"
#include "platform/core/telemetry/PlatformTelemetry.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/core/useracquisition/Facebook.h"
#include "platform/services/playerprofile/PlayerProfileManager.h"

namespace Harrowen::Platform {

class ABTest;
class Adjust;
class Audiences;
class ChatClient;
class ChatManagementClient;
class ClansCenter;
class CrossPromoService;
class DeepLinkService;
class FriendsService;
class HarrowenPlatform;
class LeaderboardsService;
class MailboxService;
class MetagameConnection;
class PlatformSingular;
class PopupOffers;
class Purchases;
class RemoteConfig;
class UserReport;
class Wallet;
struct HarrowenPlatformBuild;
namespace Configuration {
class ConfigurationManager;
}
namespace Journeys {
class PlayerJourneyManager;
}
namespace Notifications {
class NotificationCenter;
}
namespace Playtest {
class IPlaytest;
}
namespace RemoteActions {
class RemoteActions;
}
namespace Store {
class IStore;
}

/// Called after each attempt to log the platform account in, whether it succeeded or failed. Never called if the
/// options disable the automatic login.
using AuthenticationResultHandler = std::function<void(HarrowenPlatform&, const PlatformAuthenticationResult&)>;

/// Services that a game enables through HarrowenPlatformBuilder. A member is null if the game didn't enable the
/// service, or if something that the service needs is missing.
struct OptionalServices {
    std::shared_ptr<IAnalytics> Analytics;
    std::shared_ptr<Platform::Adjust> Adjust;
    std::shared_ptr<PlatformSingular> Singular;
    std::shared_ptr<Platform::DeepLinkService> DeepLink;
    std::shared_ptr<Platform::UserReport> UserReport;
    std::shared_ptr<MailboxService> Mailbox;
    std::shared_ptr<ChatClient> Chat;
    std::shared_ptr<ChatManagementClient> ChatManagement;
    std::shared_ptr<Platform::MetagameConnection> MetagameConnection;
    std::shared_ptr<Platform::Purchases> Purchases;
    std::shared_ptr<Platform::PopupOffers> PopupOffers;
    /// Shows popups according to rules. Declared after PopupOffers, which it uses, so that it is destroyed first.
    std::shared_ptr<Platform::RemoteActions::RemoteActions> RemoteActions;
    std::shared_ptr<Notifications::NotificationCenter> NotificationCenter;
    std::shared_ptr<Configuration::ConfigurationManager> Configuration;
    std::shared_ptr<Platform::RemoteConfig> RemoteConfig;
    /// Declared after RemoteConfig, which it reads, so that it is destroyed first.
    std::shared_ptr<Platform::ABTest> ABTest;
    std::shared_ptr<Platform::Audiences> Audiences;
    std::shared_ptr<LeaderboardsService> Leaderboards;
    std::shared_ptr<FriendsService> Friends;
    std::shared_ptr<ClansCenter> Clans;
    std::shared_ptr<Platform::Wallet> Wallet;
    std::shared_ptr<Platform::Store::IStore> Store;
    std::shared_ptr<Platform::Playtest::IPlaytest> Playtest;
    std::shared_ptr<Journeys::PlayerJourneyManager> PlayerJourney;
    /// Declared after PlayerJourney, which it uses, so that it is destroyed first.
    std::shared_ptr<CrossPromoService> CrossPromo;
    /// Subscriptions to logins of the account, for services that only start once the player is logged in.
    Engine::Subscriptions Logins;
    /// Raised when the platform is destroyed. Ends services that the game may keep, but that need the platform.
    Engine::Event<> PlatformEnds;
};

/// The studio's platform SDK: identifies the player and the installation, and gives access to the services. Created by
/// HarrowenPlatformBuilder. When the player changes, the game destroys it and builds a new one; requests that are still
/// running don't affect the new one. Main thread only.
class HarrowenPlatform : public Engine::Object {
public:
    explicit HarrowenPlatform(const HarrowenPlatformBuild& build);
    ~HarrowenPlatform() override;

    /// Returns the current platform. Null if none is built.
    static HarrowenPlatform* SharedInstance();
    /// Forgets the current platform without ending it, so that another one can be built.
    static void ResetState();

    const PlatformThreading& Threading() const { return threading; }
    const TrackingTransparencyService& TrackingTransparency() const { return tracking; }
    PlatformIdentification& Identification() { return identification; }
    const PlatformLogger& Logger() const { return logger; }
    PlatformApplicationEvents& ApplicationEvents() { return application; }
    const PlatformDeviceInfo& DeviceInfo() const { return device; }
    PlatformPlayerConsent& PlayerConsent() { return consent; }
    PlatformMetrics& Metrics() { return metrics; }
    const IdentificationAlternateInstrumentation& IdentificationInstrumentation() const {
        return identificationInstrumentation;
    }
    PlatformNetworking& NetworkClient() { return networking; }
    PlatformTelemetry& Telemetry() { return telemetry; }
    UserAcquisition::Facebook& Facebook() { return facebook; }
    PlatformAccountManager& Account() { return account; }
    const CloudSave::CloudSaveClient& CloudSave() const { return cloudSave; }
    PlayerProfileManager& PlayerProfiles() { return playerProfiles; }
    const OptionalServices& Services() const { return services; }

private:
    friend class HarrowenPlatformBuilder;
    void Authenticate(const std::vector<AuthenticationResultHandler>& resultHandlers);

    PlatformThreading threading;
    PlatformIdentification identification;
    TrackingTransparencyService tracking;
    std::shared_ptr<LogIdentity> logIdentity;
    PlatformLogger logger;
    PlatformApplicationEvents application;
    PlatformDeviceInfo device;
    PlatformPlayerConsent consent;
    PlatformMetrics metrics;
    IdentificationAlternateInstrumentation identificationInstrumentation{metrics};
    PlatformNetworking networking;
    PlatformTelemetry telemetry;
    UserAcquisition::Facebook facebook;
    PlatformAccountManager account;
    CloudSave::CloudSaveClient cloudSave;
    PlayerProfileManager playerProfiles;
    Engine::Subscriptions subscriptions;
    OptionalServices services;
};

}  // namespace Harrowen::Platform
