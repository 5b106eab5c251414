#pragma once

#include "platform/core/account/AccountErrors.h"
#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// What the authentication service gives for a code of the games service. Secrets: never log or show them.
struct ExchangedTokenPayload {
    std::string Token, AccessToken;
    /// Null when there is none.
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

/// The games service of the phone's maker, which the device's class "PlayGamesPlatform" is: it signs the player in and
/// hands out a code, for which the authentication service gives the tokens.
class GooglePlayGamesProvider final : public ILoginProvider {
public:
    /// Begins to sign in who did so before, without a question to him.
    GooglePlayGamesProvider(const PlatformLogger& logger, GooglePlayGamesTokenExchanger tokenExchanger);

    bool IsEnabled() const override;
    Engine::Task<ProviderLogin> Login() override { return LoginWithScopes({}); }
    /// With more rights than the usual: "EMAIL", "PROFILE" or "OPEN_ID".
    Engine::Task<ProviderLogin> LoginWithScopes(std::vector<std::string> scopes);
    /// The player signs out in the games service's own program.
    bool Logout() override { return true; }
    bool IsLogged() const override;
    const PlayerInfoFromProvider* Player() const override { return playerInfo ? &*playerInfo : nullptr; }

private:
    const PlatformLogger logger;
    const GooglePlayGamesTokenExchanger tokenExchanger;
    std::optional<PlayerInfoFromProvider> playerInfo;
};

}  // namespace Harrowen::Platform
