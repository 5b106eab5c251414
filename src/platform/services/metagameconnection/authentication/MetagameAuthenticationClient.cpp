#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"

#include "libs/logging/Logger.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/authenticate_response.pb.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"

namespace Harrowen::Authentication {

namespace {
MetagameError LoginError(std::string message) {
    return {"QV-AUTH-500", std::move(message), {}};
}
}  // namespace

Engine::Task<MetagameReply<Player>> MetagameAuthenticationClient::Authenticate() {
    std::optional<Player> player;
    try {
        player = persistency.Read<Player>();
    } catch (const std::exception& error) {
        co_return {{}, LoginError(error.what())};
    }
    if (!player || player->id.empty()) co_return {{}, LoginError("There is no player to log in")};
    if (auto error = co_await Authenticate(*player)) co_return {{}, std::move(error)};
    co_return {std::move(player), {}};
}

Engine::Task<std::optional<MetagameError>> MetagameAuthenticationClient::Authenticate(Player player) {
    protos::login::AuthenticateArgs args;
    args.set_id(player.id);
    args.set_security_token(player.securityToken);
    args.set_additional_args(authenticateArgHooks.CallHooks({}, player));
    const auto reply = co_await client.Request<protos::login::AuthenticateResponse>(
        "metagame.authenticationHandler.authenticate", std::move(args));
    if (!reply) co_return reply.error;
    co_return HandleLoginReply(authenticateHooks, reply->additional_payload(), player, reply->time());
}

std::optional<MetagameError> MetagameAuthenticationClient::Store(const Player& player) {
    try {
        persistency.Write(player);
        unstored.reset();
        return std::nullopt;
    } catch (const std::exception& error) {
        unstored = player;
        MetagameError failure = LoginError(std::string("The new account can't be stored: ") + error.what());
        failure.metadata["problem"] = "notStored";
        return failure;
    }
}

Engine::Task<MetagameReply<Player>> MetagameAuthenticationClient::Create() {
    if (const std::optional<Player> created = unstored) {
        if (auto error = Store(*created)) co_return {{}, std::move(error)};
        co_return co_await Authenticate();
    }
    protos::login::CreateAccountArgs args;
    args.set_additional_args(createArgHooks.CallHooks({}));
    const auto reply = co_await client.Request<protos::login::CreateAccountResponse>(
        "metagame.authenticationHandler.createAccount", std::move(args));
    if (!reply) co_return {{}, reply.error};

    Player player{reply->id(), reply->security_token()};
    if (player.id.empty() || player.securityToken.empty()) {
        co_return {{}, LoginError("The server returned no account: " + reply->code())};
    }
    if (auto error = Store(player)) co_return {{}, std::move(error)};
    if (auto error = HandleLoginReply(createHooks, reply->additional_payload(), player, reply->time())) {
        co_return {{}, std::move(error)};
    }
    co_return {std::move(player), {}};
}

std::optional<MetagameError> MetagameAuthenticationClient::HandleLoginReply(const HookPool& hooks,
                                                                            const std::string& payload,
                                                                            const Player& player, int64_t time) const {
    try {
        hooks.CallHooks(payload, player, time);
        return std::nullopt;
    } catch (const std::exception& error) {
        Logging::Logger::LogError(error, "The login's reply can't be used");
        return LoginError(error.what());
    }
}

void Player::Describe(Engine::Fields& fields) {
    fields("Id", id)("SecurityToken", securityToken);
}

}  // namespace Harrowen::Authentication
