#pragma once

#include <map>

#include "platform/core/account/AccountErrors.h"
#include "platform/core/account/PlayerAccount.h"
#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// Signs the player in elsewhere, and asks the authentication service which account that identity is linked to. Main
/// thread only.
class LoginController : public Engine::Object {
public:
    using Providers = std::map<ProviderType, std::unique_ptr<ILoginProvider>>;

    LoginController(PlatformNetworking networking, std::string tenantId, const PlatformLogger& logger);

    Providers providers;

    /// False for a provider that isn't there.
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
    /// The account that the signed-in user is linked to. Code 404: to none.
    Engine::Task<AccountReply<LinkedAccount>> GetAccount(ProviderType type) const;
    /// Links the signed-in user to the account. Gives all providers that it is linked to then.
    Engine::Task<AccountReply<std::vector<ProviderType>>> AssociateAccount(std::string accountId, ProviderType type);
    /// None after success; the player is then signed out as well.
    Engine::Task<std::optional<PlatformAccountError>> DisassociateAccount(std::string accountId, ProviderType type);
    /// updatesState: the account is the current one, so the providers shall know.
    Engine::Task<AccountReply<std::vector<ProviderType>>> LoadAssociatedProviders(std::string accountId,
                                                                                  bool updatesState);

    /// Signs out who belongs to another account than the current one, which is linked to these.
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
    /// Why this provider's user can't be spoken for; none when he can.
    std::optional<PlatformAccountError> Refuse(ProviderType type) const;
    Engine::Task<Reply> Ask(ProviderType type, const char* method, const PlatformRequest& content) const;
    /// None for a good one.
    static std::optional<PlatformAccountError> ErrorOf(const Reply& reply);
    std::vector<ProviderUserInfo> ParseProviders(const std::vector<Provider>& told) const;
    static std::vector<ProviderType> TypesOf(const std::vector<ProviderUserInfo>& linked);

    const PlatformNetworking networking;
    const std::string tenantId;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform
