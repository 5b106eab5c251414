/*
 * Runs the login at a provider and keeps the resulting player until the logout. Login calls the
 * provider's ask function and turns its exceptions into a problem text, so callers check the
 * player instead. The Facebook provider talks to a class on the device, while the Google Play one
 * wraps a function that its creator passes in.
 */
#include "platform/services/metagameconnection/recovery/LoginProvider.h"

#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "libs/logging/Logger.h"

namespace Harrowen::AccountRecovery {

Engine::Task<ProviderLogin> LoginProvider::Login(const Engine::Object&, LoginProvider& provider) {
    // Reuses the known player unless the tokens serve once; then ask runs again even for a player
    // who is logged in.
    if (provider.player && !provider.tokensServeOnce) co_return {provider.player, {}};
    if (!provider.ask) {
        const std::string problem = "Not available for the current platform";
        Logging::Logger::LogError("NotAvailableProvider: " + problem);
        co_return {{}, problem};
    }
    provider.waiting = true;
    ProviderLogin login;
    try {
        login = co_await provider.ask();
    } catch (const std::exception& error) {
        // Kept as a result, so that the waiting flag is still reset below.
        login = {{}, error.what()};
    }
    provider.waiting = false;
    // Replaces the player even after a failure: whoever was logged in before a cancelled login
    // isn't any more.
    provider.player = login.player;
    co_return login;
}

void LoginProvider::Logout() {
    player.reset();
    if (forget) forget();
}

namespace {

constexpr const char* FacebookClass = "FacebookSdk";

/// Reads the result of the device's login: {"error", "cancelled", "accessToken": {"tokenString", "userId"}}.
ProviderLogin ReadFacebookResult(const Engine::Json& result) {
    if (!result.is_object()) return {{}, "ILoginResult was null"};
    const auto text = [](const Engine::Json& record, const char* name) {
        const auto member = record.find(name);
        return member != record.end() && member->is_string() ? Engine::Trim(member->get<std::string>()) : std::string();
    };
    if (std::string error = text(result, "error"); !error.empty()) return {{}, error};
    if (result.value("cancelled", false)) return {{}, "Cancelled"};
    // A missing token becomes an empty object and is caught below by its empty tokenString; a null
    // one is caught by the next line.
    const Engine::Json token = result.value("accessToken", Engine::Json::object());
    if (!token.is_object()) return {{}, "Token was null"};
    PlayerInfoFromProvider player{text(token, "userId"), text(token, "tokenString"), {}};
    if (player.token.empty()) return {{}, "Token was null"};
    if (player.id.empty()) return {{}, "UserID was null"};
    return {std::move(player), {}};
}

Engine::Task<ProviderLogin> AskFacebook() {
    Engine::TaskSource<ProviderLogin> source;
    Engine::Device::Current().Call(FacebookClass, "logInWithReadPermissions",
                                   {Engine::Json::array({"public_profile", "email", "user_friends"})},
                                   [source](std::string_view, const std::vector<Engine::Json>& arguments) {
                                       source.Complete(ReadFacebookResult(arguments.empty() ? nullptr : arguments[0]));
                                       return Engine::Json();
                                   });
    return source.GetTask();
}

// Takes ask by value, so that the coroutine owns it while it waits.
Engine::Task<ProviderLogin> AskGooglePlayGames(LoginProvider::Ask ask) {
    ProviderLogin login = co_await ask();
    if (!login.player) Logging::Logger::LogError("GooglePlayGamesProvider: Failed to login: {0}", login.problem);
    co_return login;
}

}  // namespace

LoginProvider FacebookProvider() {
    if (!Engine::Device::Current().HasClass(FacebookClass)) return {};
    return {"facebook", AskFacebook, {}, [] { Engine::Device::Current().Call(FacebookClass, "logOut"); }};
}

LoginProvider GooglePlayGamesProvider(LoginProvider::Ask ask) {
    // The tokens serve once, so each Login runs ask again. There is no function to forget, so
    // Logout only clears the player.
    return {"googleplay", [ask = std::move(ask)] { return AskGooglePlayGames(ask); }, {}, {}, true};
}

}  // namespace Harrowen::AccountRecovery
