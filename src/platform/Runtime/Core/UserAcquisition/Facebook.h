#pragma once

#include <optional>

#include "platform/Runtime/Core/Logging/PlatformLogger.h"

namespace Harrowen::Platform::UserAcquisition {

struct FacebookAccessToken {
    /// A secret: never log or show it.
    std::string TokenString;
    std::string UserId, GraphDomain;
    std::vector<std::string> Permissions;
    std::optional<Engine::DateTime> ExpirationTime, LastRefresh;
    void Describe(Engine::Fields& fields);
};

struct FacebookLoginResult {
    /// None without a login.
    std::optional<FacebookAccessToken> AccessToken;
    bool Cancelled = false;
    /// Empty unless the login failed.
    std::string Error;
    void Describe(Engine::Fields& fields);
};

/// The only way to the social network's own library, which the device's class "FacebookSdk" is. Whoever needs it calls
/// Init; it is started once for all. Without that class nobody is logged in and logins fail. Main thread only.
class Facebook {
public:
    explicit Facebook(const PlatformLogger& logger);

    /// Calls it once the library is ready: now, if it is.
    void Init(std::function<void()> completed = {});
    /// Whether the library itself is, perhaps by an earlier build of the platform.
    bool IsInitialized() const;
    bool IsLoggedIn() const;
    /// None while the game has no id at the network.
    std::optional<std::string> AppId() const;
    std::optional<FacebookAccessToken> GetCurrentAccessToken() const;

    void ActivateApp() const;
    void SetAdvertiserTrackingEnabled(bool enabled) const;
    /// Always answers.
    void LogInWithReadPermissions(const std::vector<std::string>& permissions,
                                  std::function<void(const FacebookLoginResult&)> answer) const;
    void LogOut() const;

    /// The library's own screens cover the game, or no longer.
    Engine::Event<bool>& GameHidden() { return state->gameHidden; }

private:
    enum class InitState { Uninitialized, InitCalled, InitFinished };
    struct State {
        InitState initState = InitState::Uninitialized;
        std::vector<std::function<void()>> waiting;
        Engine::Event<bool> gameHidden;
    };

    const PlatformLogger logger;
    const PlatformThreading threading;
    std::shared_ptr<State> state = std::make_shared<State>();
};

}  // namespace Harrowen::Platform::UserAcquisition
