#pragma once

#include "platform/Runtime/Core/Account/AccountManagerStorage.h"
#include "platform/Runtime/Core/Networking/PlatformNetworking.h"

namespace Harrowen::Platform {

enum class AuthenticationStatus { Unauthenticated, Authenticating, Authenticated };

/// Gives this installation an account at the authentication service and logs it in. Main thread only.
class PlatformAccountManager {
public:
    struct Identity {
        std::string TenantId, AccountId;
        PlayerAccountData AccountData;
    };
    PlatformAccountManager(const PlatformNetworking& networking, AccountManagerStorage storage,
                           const PlatformLogger& logger, PlatformMetrics& metrics, Identity identity);
    /// An account that the service makes later is still kept for the next start: its token is told only once.
    ~PlatformAccountManager();
    PlatformAccountManager(const PlatformAccountManager&) = delete;
    PlatformAccountManager& operator=(const PlatformAccountManager&) = delete;

    AuthenticationStatus Status() const { return state->status; }
    /// None until the first login of this run.
    const std::optional<PlayerAccount>& Account() const { return state->account; }

    /// Logs the stored account in, or has one made. The events tell how it ended; nothing happens after a login.
    void CreateOrAuthenticate();

    // In this order after a success
    Engine::Event<const PlayerAccount&>& OnCurrentPlayerAccountUpdated() { return state->updated; }
    Engine::Event<>& OnAuthenticated() { return state->authenticated; }
    Engine::Event<const PlatformAccountError&>& OnFailedToAuthenticate() { return state->failed; }

private:
    struct State {
        AccountManagerStorage storage;
        PlatformLogger logger;
        Identity identity;
        std::shared_ptr<Counter> created, creationFailures, logins, loginFailures;
        bool isDisposed = false;
        AuthenticationStatus status = AuthenticationStatus::Unauthenticated;
        std::optional<PlayerAccount> account;
        Engine::Event<const PlayerAccount&> updated;
        Engine::Event<> authenticated;
        Engine::Event<const PlatformAccountError&> failed;

        void Succeed(PlayerAccount value, Counter& counter);
        void Fail(const PlatformAccountError& error, Counter& counter);
    };
    struct CreateResponse {
        std::optional<PlayerAccount> Account;
        void Describe(Engine::Fields& f) { f("account", Account); }
    };
    static Engine::Task<> Create(std::shared_ptr<State> state,
                                 Engine::Task<PlatformNetworkResponse<CreateResponse>> sent);
    static Engine::Task<> Authenticate(std::shared_ptr<State> state, PlayerAccount account,
                                       Engine::Task<PlatformResponse> sent);

    const PlatformNetworking& networking;
    std::shared_ptr<State> state;
};

}  // namespace Harrowen::Platform
