#pragma once

#include "platform/api/Result.h"
#include "platform/core/account/AccountErrors.h"
#include "platform/core/account/AccountManagerAnalytics.h"
#include "platform/core/account/recovery/providers/SimpleProviders.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/core/useracquisition/Facebook.h"

namespace Harrowen::Platform {

enum class AuthenticationStatus { Unauthenticated, Authenticating, Authenticated };

/// How a login of the platform account ended.
struct PlatformAuthenticationResult {
    /// Null after a failure.
    const PlatformPlayer* Player = nullptr;
    std::optional<PlatformAccountError> Error;
};

struct GooglePlayGamesOptions {
    /// Links the account to the games service after the first login, once.
    bool EnableAutoAssociation = false;
    /// Hears how that ended; a failure carries an AutoAssociationException.
    std::function<void(const Result<>&)> OnAutoAssociationCompleted;
};

struct PlatformAccountManagerOptions {
    /// What the social network is asked for; empty for the usual.
    std::vector<std::string> FacebookLoginPermissions;
    /// Once the social network's library is ready.
    std::function<void()> FacebookInitializationHandler;
    Platform::GooglePlayGamesOptions GooglePlayGamesOptions;
    /// Lets a tester say who he is. Absent in the game that players get.
    Platform::DummyProvider::Ask AskTester;
    /// No account is made or authenticated by itself.
    bool DisableAutomaticAuthentication = false;
};

/// Gives this installation an account at the authentication service and logs it in; links it to identities elsewhere,
/// by which the player finds it again on another device. Main thread only.
class PlatformAccountManager {
public:
    /// What it needs of the platform. All of them outlive it.
    struct Services {
        const PlatformNetworking& Networking;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        PlatformMetrics& Metrics;
        const PlatformLogger& Logger;
        const UserAcquisition::Facebook& Facebook;
        const TrackingTransparencyService& TrackingTransparency;
    };
    PlatformAccountManager(const Services& services, const std::filesystem::path& storagePath,
                           PlatformAccountManagerOptions options = {});
    /// An account that the service makes later is still kept for the next start: its token is told only once. Nothing
    /// else happens any more, but for answers to sign-ins.
    ~PlatformAccountManager();
    PlatformAccountManager(const PlatformAccountManager&) = delete;
    PlatformAccountManager& operator=(const PlatformAccountManager&) = delete;

    AuthenticationStatus Status() const;
    /// None until the first login of this run.
    const std::optional<PlayerAccount>& Account() const;

    // In this order after a success; the caller hears before the last one, also of a failure.
    Engine::Event<const PlayerAccount&>& OnCurrentPlayerAccountUpdated();
    Engine::Event<>& OnAuthenticated();
    Engine::Event<const PlatformAccountError&>& OnFailedToAuthenticate();

    using Answer = std::function<void(const PlatformAuthenticationResult&)>;
    /// Logs the stored account in, or has one made. Does nothing but answer after a login.
    void CreateOrAuthenticate(Answer answer = {});
    /// For requests that need the player: waits until a login that is under way has ended, and begins one if there is
    /// none. Gives the account that is logged in then, and also answers when the platform ends.
    Engine::Task<std::optional<PlayerAccount>> LoggedInAccount();
    /// Has an account made for the current player's id.
    void Create(Answer answer = {});
    /// Logs the stored account in; without one, only the caller hears of the failure.
    void Authenticate(Answer answer = {});
    /// Goes over to another account: one that this device knows, one whose token the caller has, or a new one.
    void SwitchAccount(const std::string& accountId, const std::string& securityToken = {}, Answer answer = {});

    /// Only signs the player in.
    Engine::Task<AccountReply<PlayerInfoFromProvider>> LoginWithProvider(ProviderType type);
    /// Signs him in and links the current account to that identity. None after success, as in the next two.
    Engine::Task<std::optional<AccountAssociationError>> AssociateAccountWithProvider(ProviderType type);
    /// The same without the player's doing, perhaps at each start: a link that is there already is no news.
    Engine::Task<std::optional<AccountAssociationError>> KeepAssociatedWithProvider(ProviderType type);
    Engine::Task<std::optional<AccountDisassociationError>> DisassociateAccountFromProvider(ProviderType type);
    /// Signs him in and goes over to the account that this identity is linked to.
    Engine::Task<std::optional<AccountRecoveryError>> RecoverAccountFromProvider(ProviderType type);
    /// What the current account is linked to.
    Engine::Task<std::variant<std::vector<ProviderType>, ProviderAssociationLoadError>> LoadAssociatedProviders();

    bool Logout(ProviderType type);
    bool IsLogged(ProviderType type) const;
    bool IsAssociated(ProviderType type) const;
    bool IsProviderEnabled(ProviderType type) const;
    /// Empty for a provider that isn't there, and while nobody is signed in.
    std::string GetProviderUserId(ProviderType type) const;
    /// Puts another provider in place of the one of this type.
    void SetProvider(ProviderType type, std::unique_ptr<ILoginProvider> provider);

    /// From now on changes of the account are reported.
    void EnableAnalytics(IAnalytics& analytics);

private:
    struct State;
    struct Requests;
    struct Recovery;

    std::shared_ptr<State> state;
};

}  // namespace Harrowen::Platform
