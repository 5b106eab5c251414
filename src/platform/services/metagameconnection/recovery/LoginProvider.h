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

/// An account elsewhere by which the player can be found again on another device.
class LoginProvider {
public:
    using Ask = std::function<Engine::Task<ProviderLogin>()>;

    /// One that this device can't offer.
    LoginProvider() = default;
    /// The name is the one that the metagame server knows; ask lets the player log in there. The player may be known
    /// from before; forget is called at the logout. Where tokens serve once, every login asks for new ones.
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
    /// Null while the player isn't logged in.
    const PlayerInfoFromProvider* Player() const { return player ? &*player : nullptr; }

    /// At once when the player is logged in already and his tokens still serve. Ends with the provider's owner.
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

/// The social network, by the login that comes with the device; not available where none does.
LoginProvider FacebookProvider();
/// The games service's account, by whoever can ask for it.
LoginProvider GooglePlayGamesProvider(LoginProvider::Ask ask);

}  // namespace Harrowen::AccountRecovery
