#pragma once

#include <map>

#include "platform/core/account/AccountErrors.h"
#include "platform/core/account/PlayerAccount.h"
#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// Signs the player in at login providers, and manages the links between accounts and providers at the authentication
/// service. Main thread only.
class LoginController : public Engine::Object {
public:
    using Providers = std::map<ProviderType, std::unique_ptr<ILoginProvider>>;

    LoginController(PlatformNetworking networking, std::string tenantId, const PlatformLogger& logger);

    Providers providers;

    /// IsEnabled, IsLogged, IsAssociated and IsWaitingLoginResponse return false if the provider doesn't exist.
    bool IsEnabled(ProviderType type) const;
    bool IsLogged(ProviderType type) const;
    bool IsAssociated(ProviderType type) const;
    bool IsWaitingLoginResponse(ProviderType type) const;
    Engine::Task<AccountReply<PlayerInfoFromProvider>> Login(ProviderType type);
    bool Logout(ProviderType type) const;

    struct LinkedAccount {
        PlayerAccount Account;
        std::vector<ProviderUserInfo> Providers;
    };
    /// Returns the account that is linked to the user signed in at the provider. Fails with code 404 if there is none.
    Engine::Task<AccountReply<LinkedAccount>> GetAccount(ProviderType type) const;
    /// Links the user signed in at the provider to the account. Returns all providers that the account is then linked
    /// to.
    Engine::Task<AccountReply<std::vector<ProviderType>>> AssociateAccount(std::string accountId, ProviderType type);
    /// Unlinks the provider from the account and signs the player out there. Empty if it succeeded.
    Engine::Task<std::optional<PlatformAccountError>> DisassociateAccount(std::string accountId, ProviderType type);
    /// Returns the providers linked to the account. If it is the current account, set updatesState to call
    /// UpdateProvidersState with them.
    Engine::Task<AccountReply<std::vector<ProviderType>>> LoadAssociatedProviders(std::string accountId,
                                                                                  bool updatesState);

    /// Call this with the providers that the current account is linked to. Signs out users who are linked to another
    /// account, and updates IsAssociated.
    void UpdateProvidersState(const std::vector<ProviderUserInfo>& linked);

private:
    enum class LoginControllerError { NotAvailable, NotLoggedIn, FailedToLogin, ProviderNotFound };
    static PlatformAccountError ToAccountError(LoginControllerError error, ProviderType type,
                                               const std::string& additionalMessage = {});

    struct ProvidersReply {
        std::optional<PlayerAccount> Account;
        std::vector<Provider> Providers;
        void Describe(Engine::Fields& f) { f("account", Account)("providers", Providers); }
    };
    using Reply = PlatformNetworkResponse<ProvidersReply>;

    ILoginProvider* Find(ProviderType type) const;
    /// Returns an error if nobody is signed in at the provider, or if it can't be used. Empty if requests are possible.
    std::optional<PlatformAccountError> Refuse(ProviderType type) const;
    Engine::Task<Reply> Ask(ProviderType type, const char* method, const PlatformRequest& content) const;
    /// Empty if the reply holds readable data.
    static std::optional<PlatformAccountError> ErrorOf(const Reply& reply);
    std::vector<ProviderUserInfo> ParseProviders(const std::vector<Provider>& told) const;
    static std::vector<ProviderType> TypesOf(const std::vector<ProviderUserInfo>& linked);

    const PlatformNetworking networking;
    const std::string tenantId;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform
