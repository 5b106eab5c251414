#pragma once

#include <map>

#include "platform/services/metagameconnection/Hooks.h"
#include "platform/services/metagameconnection/IMetagameRequestHandler.h"
#include "platform/services/metagameconnection/recovery/LoginProvider.h"
#include "protocol/platform/account_recovery/multiple_game_center_accounts.pb.h"
#include "protocol/platform/account_recovery/player_info_response.pb.h"
#include "protocol/platform/account_recovery/simple_response.pb.h"

namespace Harrowen::AccountRecovery {

using MetagameBase::HookPool;
using MetagameBase::MetagameError;
using MetagameBase::MetagameReply;

/// Links the player's metagame account to accounts at login providers, through which they can recover it.
class LoginController : public Engine::Object {
public:
    using Providers = std::map<ProviderType, LoginProvider>;

    LoginController(MetagameBase::IMetagameRequestHandler& requests, Providers providers)
        : requests(requests), providers(std::move(providers)) {}
    /// Returns the providers that the game offers. `googlePlay` signs in through the platform's account service.
    static Providers DefaultProviders(LoginProvider googlePlay = {});

    /// Methods that are called after an account was recovered or linked. Their parameters are messages from the
    /// server's reply.
    HookPool recoverAccountHooks, associatedAccountHooks;

    /// IsEnabled, IsLogged and IsWaitingLoginResponse return false if the provider doesn't exist.
    bool IsEnabled(ProviderType type) const { return Find(type).IsEnabled(); }
    bool IsLogged(ProviderType type) const { return Find(type).IsLogged(); }
    bool IsWaitingLoginResponse(ProviderType type) const { return Find(type).IsWaitingLoginResponse(); }
    /// Empty if the player isn't logged in.
    std::string GetUserId(ProviderType type) const { return IsLogged(type) ? Find(type).Player()->id : std::string(); }
    Engine::Task<MetagameReply<PlayerInfoFromProvider>> Login(ProviderType type);
    void Logout(ProviderType type);

    /// Returns the player whose account is linked to the identity at this provider. The player's id is empty if there
    /// is none.
    Engine::Task<MetagameReply<protos::PlayerInfoResponse>> RecoverAccount(ProviderType type);
    Engine::Task<std::optional<MetagameError>> AssociateAccountToPlayer(ProviderType type);
    Engine::Task<MetagameReply<protos::SimpleResponse>> DissociateAccountFromPlayer(ProviderType type,
                                                                                    std::string playerId);
    Engine::Task<MetagameReply<protos::GameCenterAccounts>> GetGameCenterAccounts();

private:
    const LoginProvider& Find(ProviderType type) const;
    /// Returns an error if nobody is signed in at the provider, or if it can't be used. Empty if requests are possible.
    std::optional<MetagameError> Refuse(ProviderType type) const;

    MetagameBase::IMetagameRequestHandler& requests;
    Providers providers;
};

}  // namespace Harrowen::AccountRecovery
