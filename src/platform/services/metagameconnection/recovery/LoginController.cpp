/*
 * Checks whether a provider can be used and then sends requests about the player's identity there
 * to the metagame server. Login and Logout change the providers in the map; the server requests
 * read them through Find and start with Refuse, so they need an enabled provider at which the
 * player is logged in. RecoverAccount and AssociateAccountToPlayer pass a payload in the reply to
 * their hooks before the caller gets the result.
 */
#include "platform/services/metagameconnection/recovery/LoginController.h"

#include "libs/logging/Logger.h"
#include "protocol/platform/account_recovery/associate_account_response.pb.h"
#include "protocol/platform/account_recovery/associate_account_to_player_args.pb.h"
#include "protocol/platform/account_recovery/dissociate_account_from_player_args.pb.h"
#include "protocol/platform/account_recovery/get_game_center_accounts_args.pb.h"
#include "protocol/platform/account_recovery/get_player_by_provider_args.pb.h"

namespace Harrowen::AccountRecovery {

using Logging::Logger;

namespace {

constexpr std::string_view NotAvailable = " not available for current platform. ";

/// The caller shows the error. A restart would take it away, and isn't needed: these requests change no cache.
constexpr MetagameBase::RequestOptions CallerHandlesError{.shouldHandleError = false};

// Joins the parts without separators, so the texts bring their own spaces and colons. A cancelled
// Facebook login gives "Facebook: Failed to log in. Cancelled".
MetagameError ProviderError(ProviderType type, std::string_view problem, std::string_view detail = {}) {
    return {"400", std::string(Engine::EnumName(type)) + std::string(problem) + std::string(detail), {}};
}

/// Returns the player's identity at the provider in the format of the server. Call it only when the request is sent.
template <class Args>
Args IdentityAt(const LoginProvider& provider) {
    Args args;
    args.set_provider_name(provider.Name());
    // The player may have logged out since the request was made. Then the message holds only the
    // provider's name.
    if (const auto* player = provider.Player()) {
        args.set_provider_user_id(player->id);
        args.set_provider_user_token(player->token);
        args.set_provider_user_access_token(player->accessToken);
    }
    return args;
}

}  // namespace

LoginController::Providers LoginController::DefaultProviders(LoginProvider googlePlay) {
    // GameCenter isn't in this map, so GetGameCenterAccounts is refused with these providers. A
    // default googlePlay is in it, but disabled.
    return {{ProviderType::Facebook, FacebookProvider()}, {ProviderType::GooglePlay, std::move(googlePlay)}};
}

// Unknown types share one empty provider, which is neither enabled nor logged in, so callers need
// no null check. References to map entries stay valid after a login, because it changes the entry
// in place.
const LoginProvider& LoginController::Find(ProviderType type) const {
    static const LoginProvider notAvailable;
    const auto found = providers.find(type);
    return found == providers.end() ? notAvailable : found->second;
}

std::optional<MetagameError> LoginController::Refuse(ProviderType type) const {
    // Must come before the login check: a missing provider isn't logged in either and would get
    // the wrong message.
    if (!IsEnabled(type)) return ProviderError(type, NotAvailable);
    if (!IsLogged(type)) return ProviderError(type, ": User not logged in. ");
    return std::nullopt;
}

Engine::Task<MetagameReply<PlayerInfoFromProvider>> LoginController::Login(ProviderType type) {
    const auto found = providers.find(type);
    if (found == providers.end()) co_return {{}, ProviderError(type, NotAvailable)};
    // The controller owns the map entry, so its destruction has to end the task. A disabled entry
    // gets this far and fails with the problem text from LoginProvider.
    ProviderLogin login = co_await LoginProvider::Login(*this, found->second);
    if (!login.player) co_return {{}, ProviderError(type, ": Failed to log in. ", login.problem)};
    co_return {std::move(login.player), {}};
}

void LoginController::Logout(ProviderType type) {
    const auto found = providers.find(type);
    if (found != providers.end()) found->second.Logout();
}

Engine::Task<MetagameReply<protos::PlayerInfoResponse>> LoginController::RecoverAccount(ProviderType type) {
    if (auto refusal = Refuse(type)) co_return {{}, std::move(refusal)};
    // Passes a function instead of a finished message, so the tokens are those that the provider
    // holds when the request is sent. It keeps a reference to the map entry.
    auto request = requests.Request<protos::PlayerInfoResponse>(
        "metagame.accountRecoveryHandler.getPlayerByProvider",
        [&provider = Find(type)] { return IdentityAt<protos::GetPlayerByProviderArgs>(provider); }, CallerHandlesError);
    auto reply = co_await request.GetAwaitable();
    if (!reply) {
        Logger::LogError("LoginController: Failed to recover account. {0}", reply.error->msg);
    } else if (!reply->additional_payload().empty()) {
        recoverAccountHooks.CallHooks(reply->additional_payload());
    }
    co_return reply;
}

Engine::Task<std::optional<MetagameError>> LoginController::AssociateAccountToPlayer(ProviderType type) {
    if (auto refusal = Refuse(type)) co_return refusal;
    auto request = requests.Request<protos::AssociateAccountResponse>(
        "metagame.accountRecoveryHandler.associateAccountToPlayer",
        [&provider = Find(type)] { return IdentityAt<protos::AssociateAccountToPlayerArgs>(provider); },
        CallerHandlesError);
    const auto reply = co_await request.GetAwaitable();
    if (!reply) {
        Logger::LogError("LoginController: Failed to associate account. {0}", reply.error->msg);
    } else if (!reply->additional_payload().empty()) {
        associatedAccountHooks.CallHooks(reply->additional_payload());
    }
    // Empty on success, because the caller gets the error alone and not the reply.
    co_return reply.error;
}

Engine::Task<MetagameReply<protos::SimpleResponse>> LoginController::DissociateAccountFromPlayer(ProviderType type,
                                                                                                 std::string playerId) {
    if (Refuse(type)) co_return {{}, ProviderError(type, NotAvailable)};
    // Needs no tokens, so the message is built right away and captured by value. No options are
    // passed, so the request keeps the default error handling.
    protos::DissociateAccountFromPlayerArgs args;
    args.set_provider_name(Find(type).Name());
    args.set_player_id(playerId);
    auto request = requests.Request<protos::SimpleResponse>(
        "metagame.accountRecoveryHandler.dissociateAccountFromPlayer", [args] { return args; });
    co_return co_await request.GetAwaitable();
}

Engine::Task<MetagameReply<protos::GameCenterAccounts>> LoginController::GetGameCenterAccounts() {
    if (auto refusal = Refuse(ProviderType::GameCenter)) co_return {{}, std::move(refusal)};
    // Refuse has just found a player and nothing suspends in between, so the pointer isn't null.
    const PlayerInfoFromProvider& player = *Find(ProviderType::GameCenter).Player();
    protos::GetGameCenterAccountsArgs args;
    args.set_gcid(player.id);
    args.set_provider_user_token(player.token);
    auto request = requests.Request<protos::GameCenterAccounts>("metagame.accountRecoveryHandler.getGameCenterAccounts",
                                                                [args] { return args; });
    auto reply = co_await request.GetAwaitable();
    if (!reply) Logger::LogError("LoginController: Failed to recover account. {0}", reply.error->msg);
    co_return reply;
}

}  // namespace Harrowen::AccountRecovery
