#include "platform/core/account/recovery/providers/GooglePlayGamesProvider.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* GamesClass = "PlayGamesPlatform";
constexpr const char* SignInSuccess = "Success";

/// Calls a method of the device's games service. Returns the arguments of its callback, at least one.
Engine::Task<std::vector<Engine::Json>> CallGamesService(const char* method,
                                                         const std::vector<Engine::Json>& arguments = {}) {
    const Engine::TaskSource<std::vector<Engine::Json>> answered;
    Engine::Device::Current().Call(GamesClass, method, arguments,
                                   [answered](std::string_view, std::vector<Engine::Json> answer) {
                                       if (answer.empty()) answer.emplace_back();
                                       answered.Complete(std::move(answer));
                                       return Engine::Json();
                                   });
    return answered.GetTask();
}

std::string TextOf(const Engine::Json& answer) {
    return answer.is_string() ? answer.get<std::string>() : std::string();
}

/// Returns "key:value, …", or "null" without metadata.
std::string LogTextOf(const Engine::Json& metadata) {
    if (!metadata.is_object()) return "null";
    std::vector<std::string> entries;
    for (const auto& [key, value] : metadata.items()) {
        entries.push_back(key + ":" + (value.is_string() ? TextOf(value) : Engine::JsonText(value)));
    }
    return Engine::Join(entries, ", ");
}

LogFields GamesPlayer() {
    LogFields fields;
    for (const auto& [field, method] : {std::pair("gameId", "getGameId"), std::pair("id", "getUserId"),
                                        std::pair("username", "getUserDisplayName")}) {
        fields[field] = Engine::Device::Current().Get<std::string>(GamesClass, method);
    }
    return fields;
}

}  // namespace

Engine::Task<AccountReply<ExchangedTokenPayload>> GooglePlayGamesTokenExchanger::ExchangeToken(
    const std::string& authCode) const {
    const Engine::Json body{{"tenant_id", tenantId}, {"code", authCode}, {"provider", "googleplay"}};
    logger.LogDebug("Exchanging auth code for access token...");
    return Receive(networking.SendRequest<ExchangedTokenPayload>(
        {ServiceUrl(networking.Hosts().AuthenticationHost, {"exchange"}), "POST", {}, Engine::JsonText(body), {}}));
}

Engine::Task<AccountReply<ExchangedTokenPayload>> GooglePlayGamesTokenExchanger::Receive(
    Engine::Task<PlatformNetworkResponse<ExchangedTokenPayload>> sent) {
    const PlatformNetworkResponse<ExchangedTokenPayload> reply = co_await sent;
    if (reply.Error) {
        co_return PlatformAccountError{reply.StatusCode, Engine::Format("{0} ({1})", *reply.Error, reply.StatusCode)};
    }
    if (reply.Data) co_return *reply.Data;
    co_return PlatformAccountError{reply.StatusCode,
                                   "Failed to deserialize the server response. Error=" + reply.DeserializationError};
}

GooglePlayGamesProvider::GooglePlayGamesProvider(const PlatformLogger& parent,
                                                 GooglePlayGamesTokenExchanger tokenExchanger)
    : ILoginProvider(ProviderType::GooglePlayGames),
      logger(parent.Extend("[GooglePlayGames]")),
      tokenExchanger(std::move(tokenExchanger)) {
    if (!IsEnabled()) return;
    Engine::Device::Current().Call(
        GamesClass, "authenticate", {}, [logger = logger](std::string_view, const std::vector<Engine::Json>& answer) {
            const std::string status = answer.empty() ? std::string() : TextOf(answer[0]);
            logger.LogDebug(status == SignInSuccess ? "Continuing with Play Games Services"
                                                    : "Initial authentication failed with status: " + status);
            return Engine::Json();
        });
}

bool GooglePlayGamesProvider::IsEnabled() const {
    return Engine::Device::Current().HasClass(GamesClass);
}
bool GooglePlayGamesProvider::IsLogged() const {
    return Engine::Device::Current().Get<bool>(GamesClass, "isAuthenticated");
}

Engine::Task<ProviderLogin> GooglePlayGamesProvider::LoginWithScopes(std::vector<std::string> scopes) {
    if (IsLogged()) {
        logger.LogDebug("Player is already authenticated. Retrieving player credentials...", GamesPlayer());
    } else {
        const std::string status = TextOf((co_await CallGamesService("manuallyAuthenticate"))[0]);
        if (status != SignInSuccess) {
            logger.LogError("Failed to login. Error: " + status);
            co_return ProviderLogin{{}, status};
        }
        logger.LogDebug("Manual authentication succeeded. Retrieving player credentials...", GamesPlayer());
    }
    logger.LogDebug("Requesting auth code with the following additional scopes: [" + Engine::Join(scopes, ", ") + "]");
    constexpr bool forceRefresh = false;
    const std::vector<Engine::Json> granted =
        co_await CallGamesService("requestServerSideAccess", {forceRefresh, scopes});
    std::vector<std::string> grantedScopes;
    if (granted.size() > 1 && granted[1].is_array()) {
        for (const Engine::Json& scope : granted[1]) grantedScopes.push_back(TextOf(scope));
    }
    LogFields grant = GamesPlayer();
    grant["grantedScopes"] = Engine::Join(grantedScopes, ", ");
    logger.LogDebug("Auth code granted.", grant);

    const AccountReply<ExchangedTokenPayload> exchanged = co_await tokenExchanger.ExchangeToken(TextOf(granted[0]));
    if (const auto* error = std::get_if<PlatformAccountError>(&exchanged)) {
        logger.LogError("Failed to exchange auth code: " + error->Message);
        co_return ProviderLogin{{}, error->Message};
    }
    const auto& payload = std::get<ExchangedTokenPayload>(exchanged);
    logger.LogDebug("Auth code successfully exchanged", {{"metadata", LogTextOf(payload.Metadata)}});
    playerInfo = {Engine::Device::Current().Get<std::string>(GamesClass, "getUserId"), payload.Token,
                  payload.AccessToken};
    co_return ProviderLogin{playerInfo, {}};
}

}  // namespace Harrowen::Platform
