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

/// Result of a login of the platform account.
struct PlatformAuthenticationResult {
    /// Null if the login failed.
    const PlatformPlayer* Player = nullptr;
    std::optional<PlatformAccountError> Error;
};

struct GooglePlayGamesOptions {
    /// Links the account to Google Play Games automatically, once after the first login.
    bool EnableAutoAssociation = false;
    /// Called with the result of linking. A failure holds an AutoAssociationException.
    std::function<void(const Result<>&)> OnAutoAssociationCompleted;
};

struct PlatformAccountManagerOptions {
    /// Permissions to request from Facebook. Empty for the default ones.
    std::vector<std::string> FacebookLoginPermissions;
    /// Called when the Facebook library is ready.
    std::function<void()> FacebookInitializationHandler;
    Platform::GooglePlayGamesOptions GooglePlayGamesOptions;
    /// Asks a tester for an identity to log in with. Must be unset in builds for players.
    Platform::DummyProvider::Ask AskTester;
    /// If true, building the platform neither creates an account nor logs one in.
    bool DisableAutomaticAuthentication = false;
};

/// Creates an account for this installation at the authentication service and logs it in. Also links it to login
/// providers, so that the player can recover it on another device. Main thread only.
class PlatformAccountManager {
public:
    /// Services of the platform that the manager uses. All must outlive it.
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
    /// Cancels all operations, with two exceptions. An account that is being created is still stored for the next
    /// start, because the service sends its token only once. Running sign-ins at a provider still return their result.
    ~PlatformAccountManager();
    PlatformAccountManager(const PlatformAccountManager&) = delete;
    PlatformAccountManager& operator=(const PlatformAccountManager&) = delete;

    AuthenticationStatus Status() const;
    /// Empty until the first successful login since the game started.
    const std::optional<PlayerAccount>& Account() const;

    // A successful login raises OnCurrentPlayerAccountUpdated, calls the caller's Answer, then raises OnAuthenticated.
    // A failed login calls the Answer first, then raises OnFailedToAuthenticate.
    Engine::Event<const PlayerAccount&>& OnCurrentPlayerAccountUpdated();
    Engine::Event<>& OnAuthenticated();
    Engine::Event<const PlatformAccountError&>& OnFailedToAuthenticate();
    /// Raised while the platform is being destroyed. Handlers must not use it or its services.
    Engine::Event<>& OnEnded();

    using Answer = std::function<void(const PlatformAuthenticationResult&)>;
    /// Logs in the stored account, or creates one. If the player is logged in already, it only calls `answer`.
    void CreateOrAuthenticate(Answer answer = {});
    /// Returns the logged-in account, for requests that need the player. Waits for a running login, and starts one if
    /// necessary. Empty if no login has succeeded. Also completes when the platform is destroyed.
    Engine::Task<std::optional<PlayerAccount>> LoggedInAccount();
    /// Creates an account with the current player's id.
    void Create(Answer answer = {});
    /// Logs in the stored account. If none is stored, only `answer` gets the error; no event is raised.
    void Authenticate(Answer answer = {});
    /// Switches to the account with this id, which must be a UUID. Without a token, the account is loaded from this
    /// device, or created if it isn't stored here. If the service refuses, the player is logged out; call
    /// Authenticate to log the previous account in again.
    void SwitchAccount(const std::string& accountId, const std::string& securityToken = {}, Answer answer = {});

    /// Signs the player in at the provider without linking their account.
    Engine::Task<AccountReply<PlayerInfoFromProvider>> LoginWithProvider(ProviderType type);
    /// Signs the player in at the provider and links the current account to that identity. Returns the error; empty if
    /// it succeeded.
    Engine::Task<std::optional<AccountAssociationError>> AssociateAccountWithProvider(ProviderType type);
    Engine::Task<std::optional<AccountDisassociationError>> DisassociateAccountFromProvider(ProviderType type);
    /// Signs the player in at the provider and switches to the account that is linked to that identity. Returns the
    /// error; empty if it succeeded.
    Engine::Task<std::optional<AccountRecoveryError>> RecoverAccountFromProvider(ProviderType type);
    /// Returns the providers that the current account is linked to.
    Engine::Task<std::variant<std::vector<ProviderType>, ProviderAssociationLoadError>> LoadAssociatedProviders();

    bool Logout(ProviderType type);
    bool IsLogged(ProviderType type) const;
    bool IsAssociated(ProviderType type) const;
    bool IsProviderEnabled(ProviderType type) const;
    /// Empty if the provider doesn't exist, or if nobody is signed in.
    std::string GetProviderUserId(ProviderType type) const;
    /// Replaces the provider of this type.
    void SetProvider(ProviderType type, std::unique_ptr<ILoginProvider> provider);

    /// Sends analytics events about account changes from now on.
    void EnableAnalytics(IAnalytics& analytics);

private:
    struct State;
    struct Requests;
    struct Recovery;

    std::shared_ptr<State> state;
};

}  // namespace Harrowen::Platform
