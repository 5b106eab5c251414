#pragma once

#include <optional>

#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform::UserAcquisition {

struct FacebookAccessToken {
    /// A secret: never log or show it.
    std::string TokenString;
    std::string UserId, GraphDomain;
    std::vector<std::string> Permissions;
    std::optional<Engine::DateTime> ExpirationTime, LastRefresh;
    void Describe(Engine::Fields& fields);
};

/// Proves to another server who logged in, where the access token may not be used.
struct FacebookAuthenticationToken {
    /// A secret too.
    std::string TokenString;
    std::string Nonce;
    void Describe(Engine::Fields& fields);
};

/// As far as the player shares it.
struct FacebookProfile {
    std::string UserID, FirstName, MiddleName, LastName, Name, Email, ImageURL, LinkURL, Gender;
    std::vector<std::string> FriendIDs;
    std::optional<Engine::DateTime> Birthday;
    /// In the network's own form.
    Engine::Json AgeRange, Hometown, Location;
    void Describe(Engine::Fields& fields);
};

/// What the network may do with a login: a limited one gives an authentication token instead of an access token.
enum class FacebookLoginTracking { ENABLED, LIMITED };

struct FacebookLoginResult {
    /// None without a login, or after a limited one.
    std::optional<FacebookAccessToken> AccessToken;
    std::optional<FacebookAuthenticationToken> AuthenticationToken;
    bool Cancelled = false;
    /// Empty unless the login failed.
    std::string Error;
    void Describe(Engine::Fields& fields);
};

/// The only way to the social network's own library, which the device's class "FacebookSdk" is. Whoever needs it calls
/// Init; it is started once for all. Without that class nobody is logged in and logins fail. Copies are alike. Main
/// thread only.
class Facebook {
public:
    explicit Facebook(const PlatformLogger& logger);

    /// Whether the device has the library at all.
    bool IsAvailable() const;
    /// Calls it once the library is ready: now, if it is.
    void Init(std::function<void()> completed = {});
    /// Whether the library itself is, perhaps by an earlier build of the platform.
    bool IsInitialized() const;
    bool IsLoggedIn() const;
    /// None while the game has no id at the network.
    std::optional<std::string> AppId() const;
    std::optional<FacebookAccessToken> GetCurrentAccessToken() const;
    std::optional<FacebookAuthenticationToken> GetMobileCurrentAuthenticationToken() const;
    std::optional<FacebookProfile> GetMobileCurrentProfile() const;

    void ActivateApp() const;
    void SetAdvertiserTrackingEnabled(bool enabled) const;
    using LoginHandler = std::function<void(const FacebookLoginResult&)>;
    /// Always answers.
    void LogInWithReadPermissions(const std::vector<std::string>& permissions, LoginHandler answer) const;
    void LoginWithTrackingPreference(FacebookLoginTracking tracking, const std::vector<std::string>& permissions,
                                     LoginHandler answer) const;
    void LogOut() const;

    /// The library's own screens cover the game, or no longer.
    Engine::Event<bool>& GameHidden() { return state->gameHidden; }

private:
    void LogIn(const char* method, const std::vector<Engine::Json>& arguments, LoginHandler answer) const;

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
