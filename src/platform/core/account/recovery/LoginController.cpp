/*
 * Signs players in and out at login providers and keeps the links between those identities and an
 * account at the authentication service. Requests about one provider are checked locally, sent
 * through Ask, and have their reply turned into an error or data by ErrorOf. Lists of linked
 * providers pass through ParseProviders, and UpdateProvidersState then brings the local providers
 * in line with them. A provider's IsLogged and IsAssociated are separate states: a player can be
 * signed in at a provider that the account isn't linked to.
 */
#include "platform/core/account/recovery/LoginController.h"

#include <algorithm>

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Harrowen::Platform {
namespace {

using QueryParameters = std::vector<std::pair<std::string, std::string>>;

/// Returns a JSON object for the body of a request.
std::string JsonOf(const QueryParameters& members) {
    Engine::Json body;
    for (const auto& [name, value] : members) body[name] = value;
    return Engine::JsonText(body);
}

/// Returns parameters that prove to the authentication service who is signed in at the provider.
QueryParameters ProofOf(const std::string& tenantId, const ILoginProvider& provider) {
    // Both callers run Refuse first, so the id and token are read only from a provider that
    // exists, is enabled and is logged in.
    return {{"tenantId", tenantId},
            {"providerUserId", provider.GetUserId()},
            {"providerUserToken", provider.GetUserToken()}};
}

}  // namespace

LoginController::LoginController(PlatformNetworking networking, std::string tenantId, const PlatformLogger& parent)
    : networking(std::move(networking)), tenantId(std::move(tenantId)), logger(parent.Extend("[LoginController]")) {}

PlatformAccountError LoginController::ToAccountError(LoginControllerError error, ProviderType type,
                                                     const std::string& additionalMessage) {
    // The statuses below are set on the device, without a reply from the service. The additional
    // message is used only for a failed login and a missing provider.
    const std::string name(Engine::EnumName(type));
    switch (error) {
        case LoginControllerError::NotAvailable:
            return {400, name + " not available for current platform."};
        case LoginControllerError::NotLoggedIn:
            return {400, name + ": User not logged in."};
        case LoginControllerError::FailedToLogin:
            return {400, name + ": Failed to log in. " + additionalMessage};
        case LoginControllerError::ProviderNotFound:
            return {400, "Unable to retrieve provider. " + additionalMessage};
    }
    return {400, "Unknown error during request."};
}

// Null if no provider of this type is registered. The game can replace a provider while a request
// runs, so look it up again after an await instead of keeping the pointer.
ILoginProvider* LoginController::Find(ProviderType type) const {
    const auto found = providers.find(type);
    return found == providers.end() ? nullptr : found->second.get();
}

bool LoginController::IsEnabled(ProviderType type) const {
    const ILoginProvider* provider = Find(type);
    return provider && provider->IsEnabled();
}
bool LoginController::IsLogged(ProviderType type) const {
    // IsEnabled is false for a missing provider, so the second lookup is never dereferenced when
    // null. The two methods below rely on the same order.
    return IsEnabled(type) && Find(type)->IsLogged();
}
bool LoginController::IsAssociated(ProviderType type) const {
    return IsEnabled(type) && Find(type)->IsAssociated;
}
bool LoginController::IsWaitingLoginResponse(ProviderType type) const {
    return IsEnabled(type) && Find(type)->IsWaitingLoginResponse();
}

Engine::Task<AccountReply<PlayerInfoFromProvider>> LoginController::Login(ProviderType type) {
    ILoginProvider* provider = Find(type);
    // Refuse doesn't fit here, because it would also reject a player who isn't signed in yet.
    if (!provider) co_return ToAccountError(LoginControllerError::ProviderNotFound, type);
    if (!provider->IsEnabled()) co_return ToAccountError(LoginControllerError::NotAvailable, type);
    const ProviderLogin login = co_await provider->Login();
    if (login.player) co_return *login.player;
    co_return ToAccountError(LoginControllerError::FailedToLogin, type, login.problem);
}

// Returns false if the provider is missing or disabled, otherwise what the provider itself
// answers. It leaves IsAssociated as it was; callers change that themselves.
bool LoginController::Logout(ProviderType type) const {
    if (ILoginProvider* provider = Find(type); !provider) {
        logger.LogWarning("Trying to logout from a provider that is not initialized.");
    } else if (!provider->IsEnabled()) {
        logger.LogWarning("Cannot logout because provider is not available for the current platform");
    } else {
        return provider->Logout();
    }
    return false;
}

// Returns the reason why a request that needs the player's identity can't be sent, or empty if it
// can. The order matters: the null check must precede the calls on the provider, and the most
// basic obstacle is reported first.
std::optional<PlatformAccountError> LoginController::Refuse(ProviderType type) const {
    const ILoginProvider* provider = Find(type);
    if (!provider) return ToAccountError(LoginControllerError::ProviderNotFound, type);
    if (!provider->IsEnabled()) return ToAccountError(LoginControllerError::NotAvailable, type);
    if (!provider->IsLogged()) return ToAccountError(LoginControllerError::NotLoggedIn, type);
    // Google Play Games requests also carry an access token. Trimming makes a token of only spaces
    // count as missing, so no request is sent with it.
    if (type == ProviderType::GooglePlayGames && Engine::Trim(provider->GetUserAccessToken()).empty()) {
        return PlatformAccountError{400, std::string(Engine::EnumName(type)) + ": missing access token"};
    }
    return std::nullopt;
}

Engine::Task<LoginController::Reply> LoginController::Ask(ProviderType type, const char* method,
                                                          const PlatformRequest& content) const {
    // Works on a copy, keeping the caller's query or body and setting only the address and method.
    // The provider must exist, since the lookup below isn't checked; callers make sure of that
    // first.
    PlatformRequest request = content;
    request.Url =
        ServiceUrl(networking.Hosts().AuthenticationHost, {"providers", Find(type)->GetProviderName(), "accounts"});
    request.Method = method;
    return networking.SendRequest<ProvidersReply>(std::move(request));
}

std::optional<PlatformAccountError> LoginController::ErrorOf(const Reply& reply) {
    // An error takes precedence over data. For example, the error "Forbidden" with status 403
    // becomes "Forbidden (403)".
    if (reply.Error)
        return PlatformAccountError{reply.StatusCode, Engine::Format("{0} ({1})", *reply.Error, reply.StatusCode)};
    // Without an error, missing data means that the reply couldn't be read. After an empty result
    // from here, callers may dereference Data.
    if (reply.Data) return std::nullopt;
    return PlatformAccountError{reply.StatusCode,
                                "Failed to deserialize the server response. Error=" + reply.DeserializationError};
}

// Looks up the account linked to the signed-in identity without changing any provider's state, so
// a caller can still decide whether to switch to it.
Engine::Task<AccountReply<LoginController::LinkedAccount>> LoginController::GetAccount(ProviderType type) const {
    if (const auto refusal = Refuse(type)) co_return *refusal;
    const ILoginProvider& provider = *Find(type);
    PlatformRequest request;
    request.QueryParameters = ProofOf(tenantId, provider);
    if (type == ProviderType::GooglePlayGames) {
        request.QueryParameters.emplace_back("providerUserAccessToken", provider.GetUserAccessToken());
    }
    const Reply reply = co_await Ask(type, "GET", request);
    if (const auto error = ErrorOf(reply)) co_return *error;
    // A readable reply may still lack an account or its id. It is reported as status 500, whatever
    // status the reply had.
    if (!reply.Data->Account || reply.Data->Account->Id.empty()) {
        co_return PlatformAccountError{500, "The server response holds no account."};
    }
    co_return LinkedAccount{*reply.Data->Account, ParseProviders(reply.Data->Providers)};
}

// The account id is taken by value because the coroutine keeps using its parameters after the
// caller may have gone on; a reference could dangle.
Engine::Task<AccountReply<std::vector<ProviderType>>> LoginController::AssociateAccount(std::string accountId,
                                                                                        ProviderType type) {
    if (const auto refusal = Refuse(type)) co_return *refusal;
    const ILoginProvider& provider = *Find(type);
    QueryParameters members = ProofOf(tenantId, provider);
    members.emplace_back("accountId", accountId);
    if (type == ProviderType::GooglePlayGames) {
        members.emplace_back("providerUserAccessToken", provider.GetUserAccessToken());
    }
    PlatformRequest request;
    request.Body = JsonOf(members);
    const Reply reply = co_await Ask(type, "POST", request);
    if (const auto error = ErrorOf(reply)) co_return *error;
    const auto linked = ParseProviders(reply.Data->Providers);
    // The reply lists the account's linked providers, so this updates all enabled providers, not
    // just the one being linked.
    UpdateProvidersState(linked);
    co_return TypesOf(linked);
}

Engine::Task<std::optional<PlatformAccountError>> LoginController::DisassociateAccount(std::string accountId,
                                                                                       ProviderType type) {
    // Being logged in isn't required, because the request identifies the link by tenant, account
    // and provider, without the player's token.
    const ILoginProvider* provider = Find(type);
    if (!provider) co_return ToAccountError(LoginControllerError::ProviderNotFound, type);
    if (!provider->IsEnabled()) co_return ToAccountError(LoginControllerError::NotAvailable, type);
    PlatformRequest request;
    request.Body = JsonOf({{"tenantId", tenantId}, {"accountId", accountId}});
    const Reply reply = co_await Ask(type, "PUT", request);
    // Returns the service's error text unchanged, whereas ErrorOf would append the status in
    // brackets.
    if (reply.Error) co_return PlatformAccountError{reply.StatusCode, *reply.Error};
    if (const auto error = ErrorOf(reply)) co_return error;
    // The game may have replaced the provider meanwhile.
    if (ILoginProvider* current = Find(type)) current->IsAssociated = false;
    // The link is already gone at the service, so a failed logout is only logged and the call
    // still succeeds.
    if (!Logout(type)) logger.LogWarning("Account was disassociated, but player could not be logged out.");
    co_return std::nullopt;
}

Engine::Task<AccountReply<std::vector<ProviderType>>> LoginController::LoadAssociatedProviders(std::string accountId,
                                                                                               bool updatesState) {
    PlatformRequest request{ServiceUrl(networking.Hosts().AuthenticationHost, {"accounts", accountId, "providers"})};
    request.QueryParameters = {{"tenantId", tenantId}};
    const Reply reply = co_await networking.SendRequest<ProvidersReply>(std::move(request));
    if (const auto error = ErrorOf(reply)) co_return *error;
    const auto linked = ParseProviders(reply.Data->Providers);
    // With updatesState false this only reads the list, and nobody is signed out as a side effect.
    if (updatesState) UpdateProvidersState(linked);
    co_return TypesOf(linked);
}

void LoginController::UpdateProvidersState(const std::vector<ProviderUserInfo>& linked) {
    for (const auto& [type, provider] : providers) {
        // Disabled providers keep their state, even if the list names them.
        if (!provider->IsEnabled()) continue;
        const std::string name(Engine::EnumName(type));
        // Searches from the back, so the last entry counts if a type occurs twice. With Facebook
        // ids "a" and then "b", a player signed in as "a" is logged out.
        const auto entry = std::find_if(linked.rbegin(), linked.rend(),
                                        [type = type](const auto& info) { return info.ProviderType == type; });
        if (entry != linked.rend()) {
            logger.LogDebug("Provider " + name + " is associated to the new player account, checking what to do");
            if (provider->IsLogged() && provider->GetUserId() != entry->UserId) {
                logger.LogDebug("Logging out from provider " + name +
                                " since the logged in provider account is associated to the previous player account.");
                provider->Logout();
            }
            logger.LogDebug("Marking provider " + name + " as associated");
            // Set even after the logout above: the account is linked to this provider, though
            // under another identity than the one that was signed in.
            provider->IsAssociated = true;
        } else if (provider->IsAssociated) {
            logger.LogDebug("Logging out from " + name +
                            " since the logged in provider account is not associated to the current account");
            provider->Logout();
            logger.LogDebug("Marking provider " + name + " as not associated");
            provider->IsAssociated = false;
        }
    }
}

std::vector<ProviderUserInfo> LoginController::ParseProviders(const std::vector<Provider>& told) const {
    std::vector<ProviderUserInfo> known;
    for (const Provider& provider : told) {
        // An unknown name is logged and skipped, so one unfamiliar provider doesn't make the whole
        // request fail. Order and duplicates are kept, which the search from the back in
        // UpdateProvidersState depends on.
        if (const auto info = ProviderUserInfo::FromProvider(provider)) {
            known.push_back(*info);
        } else {
            logger.LogError("LoginController: Provider \"" + provider.ProviderName + "\" could not be parsed.");
        }
    }
    return known;
}

// Drops the user ids and keeps the order; a type that is listed twice also appears twice in the
// result.
std::vector<ProviderType> LoginController::TypesOf(const std::vector<ProviderUserInfo>& linked) {
    std::vector<ProviderType> types;
    for (const ProviderUserInfo& info : linked) types.push_back(info.ProviderType);
    return types;
}

}  // namespace Harrowen::Platform
