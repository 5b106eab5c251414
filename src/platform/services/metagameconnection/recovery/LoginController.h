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

/// Ties the player's metagame account to accounts elsewhere, and finds it by them.
class LoginController : public Engine::Object {
public:
    using Providers = std::map<ProviderType, LoginProvider>;

    LoginController(MetagameBase::IMetagameRequestHandler& requests, Providers providers)
        : requests(requests), providers(std::move(providers)) {}
    /// Those that the game offers. The games service is asked through the platform's account service.
    static Providers DefaultProviders(LoginProvider googlePlay = {});

    /// Methods that take messages of the replies, as far as they want them.
    HookPool recoverAccountHooks, associatedAccountHooks;

    /// Of a type that isn't there, everything answers as one that is not available.
    bool IsEnabled(ProviderType type) const { return Find(type).IsEnabled(); }
    bool IsLogged(ProviderType type) const { return Find(type).IsLogged(); }
    bool IsWaitingLoginResponse(ProviderType type) const { return Find(type).IsWaitingLoginResponse(); }
    /// Empty while the player isn't logged in.
    std::string GetUserId(ProviderType type) const { return IsLogged(type) ? Find(type).Player()->id : std::string(); }
    Engine::Task<MetagameReply<PlayerInfoFromProvider>> Login(ProviderType type);
    void Logout(ProviderType type);

    /// The player whose account was tied to this identity; its id is empty when there is none.
    Engine::Task<MetagameReply<protos::PlayerInfoResponse>> RecoverAccount(ProviderType type);
    Engine::Task<std::optional<MetagameError>> AssociateAccountToPlayer(ProviderType type);
    Engine::Task<MetagameReply<protos::SimpleResponse>> DissociateAccountFromPlayer(ProviderType type,
                                                                                    std::string playerId);
    Engine::Task<MetagameReply<protos::GameCenterAccounts>> GetGameCenterAccounts();

private:
    const LoginProvider& Find(ProviderType type) const;
    /// Why a request by this provider makes no sense; none when it does.
    std::optional<MetagameError> Refuse(ProviderType type) const;

    MetagameBase::IMetagameRequestHandler& requests;
    Providers providers;
};

}  // namespace Harrowen::AccountRecovery
