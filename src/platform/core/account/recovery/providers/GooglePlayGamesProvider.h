#pragma once

#include "platform/core/account/AccountErrors.h"
#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// Tokens that the authentication service returns for a code of Google Play Games. Secrets: never log or show them.
struct ExchangedTokenPayload {
    std::string Token, AccessToken;
    /// Null if the service sent none.
    Engine::Json Metadata;
    void Describe(Engine::Fields& f) { f("token", Token)("accessToken", AccessToken)("metadata", Metadata); }
};

class GooglePlayGamesTokenExchanger {
public:
    GooglePlayGamesTokenExchanger(PlatformNetworking networking, std::string tenantId, const PlatformLogger& logger)
        : networking(std::move(networking)), tenantId(std::move(tenantId)), logger(logger.Extend("[TokenExchanger]")) {}
    Engine::Task<AccountReply<ExchangedTokenPayload>> ExchangeToken(const std::string& authCode) const;

private:
    static Engine::Task<AccountReply<ExchangedTokenPayload>> Receive(
        Engine::Task<PlatformNetworkResponse<ExchangedTokenPayload>> sent);

    const PlatformNetworking networking;
    const std::string tenantId;
    const PlatformLogger logger;
};

/// Login with Google Play Games, through the device class "PlayGamesPlatform"; see Engine::Device. That class signs the
/// player in and returns a code, which the authentication service exchanges for tokens.
class GooglePlayGamesProvider final : public ILoginProvider {
public:
    /// Starts to sign in a player who was signed in before, without asking them.
    GooglePlayGamesProvider(const PlatformLogger& logger, GooglePlayGamesTokenExchanger tokenExchanger);

    bool IsEnabled() const override;
    Engine::Task<ProviderLogin> Login() override { return LoginWithScopes({}); }
    /// Requests additional scopes: "EMAIL", "PROFILE" or "OPEN_ID".
    Engine::Task<ProviderLogin> LoginWithScopes(std::vector<std::string> scopes);
    /// Does nothing, because players can only sign out in the Google Play Games app.
    bool Logout() override { return true; }
    bool IsLogged() const override;
    const PlayerInfoFromProvider* Player() const override { return playerInfo ? &*playerInfo : nullptr; }

private:
    const PlatformLogger logger;
    const GooglePlayGamesTokenExchanger tokenExchanger;
    std::optional<PlayerInfoFromProvider> playerInfo;
};

}  // namespace Harrowen::Platform
