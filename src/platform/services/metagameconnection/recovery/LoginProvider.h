#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/world/Task.h"
#include "platform/api/PlayerInfoFromProvider.h"

namespace Harrowen::AccountRecovery {

enum class ProviderType { GameCenter = 0, GooglePlay = 1, Facebook = 2, SignInWithApple = 3, Dummy = 99, Test = 100 };

using Platform::PlayerInfoFromProvider;
using Platform::ProviderLogin;

/// A service at which players can log in to recover their account on another device.
class LoginProvider {
public:
    using Ask = std::function<Engine::Task<ProviderLogin>()>;

    /// Creates a provider that isn't available on this device.
    LoginProvider() = default;
    /// `name` identifies the provider to the metagame server, and `ask` lets the player log in. Pass `player` if they
    /// are logged in already. `forget` is called at the logout. If tokensServeOnce is true, each login requests new
    /// tokens.
    LoginProvider(std::string name, Ask ask, std::optional<PlayerInfoFromProvider> player = {},
                  std::function<void()> forget = {}, bool tokensServeOnce = false)
        : name(std::move(name)),
          ask(std::move(ask)),
          forget(std::move(forget)),
          player(std::move(player)),
          tokensServeOnce(tokensServeOnce) {}

    const std::string& Name() const { return name; }
    bool IsEnabled() const { return bool(ask); }
    bool IsLogged() const { return player.has_value(); }
    bool IsWaitingLoginResponse() const { return waiting; }
    /// Null if the player isn't logged in.
    const PlayerInfoFromProvider* Player() const { return player ? &*player : nullptr; }

    /// Returns immediately if the player is logged in and their tokens can be used again. `owner` must own the
    /// provider; the task ends when `owner` is destroyed.
    static Engine::Task<ProviderLogin> Login(const Engine::Object& owner, LoginProvider& provider);
    void Logout();

private:
    std::string name;
    Ask ask;
    std::function<void()> forget;
    std::optional<PlayerInfoFromProvider> player;
    bool tokensServeOnce = false;
    bool waiting = false;
};

/// Login with Facebook. Not available if the device doesn't support it.
LoginProvider FacebookProvider();
/// Login with Google Play Games. `ask` performs the login.
LoginProvider GooglePlayGamesProvider(LoginProvider::Ask ask);

}  // namespace Harrowen::AccountRecovery
