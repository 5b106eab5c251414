#pragma once

#include <optional>

#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform::UserAcquisition {

struct FacebookAccessToken {
    /// Secret: never log or show it.
    std::string TokenString;
    std::string UserId, GraphDomain;
    std::vector<std::string> Permissions;
    std::optional<Engine::DateTime> ExpirationTime, LastRefresh;
    void Describe(Engine::Fields& fields);
};

/// Proves the player's identity to another server after a limited login, which provides no access token.
struct FacebookAuthenticationToken {
    /// Secret: never log or show it.
    std::string TokenString;
    std::string Nonce;
    void Describe(Engine::Fields& fields);
};

/// Contains only what the player shares with the game.
struct FacebookProfile {
    std::string UserID, FirstName, MiddleName, LastName, Name, Email, ImageURL, LinkURL, Gender;
    std::vector<std::string> FriendIDs;
    std::optional<Engine::DateTime> Birthday;
    /// JSON in the format of Facebook's library.
    Engine::Json AgeRange, Hometown, Location;
    void Describe(Engine::Fields& fields);
};

/// Whether Facebook may track the player after a login. A limited login provides an authentication token instead of an
/// access token.
enum class FacebookLoginTracking { ENABLED, LIMITED };

struct FacebookLoginResult {
    /// Empty if the login failed or was limited.
    std::optional<FacebookAccessToken> AccessToken;
    std::optional<FacebookAuthenticationToken> AuthenticationToken;
    bool Cancelled = false;
    /// Empty if the login succeeded or was cancelled.
    std::string Error;
    void Describe(Engine::Fields& fields);
};

/// Access to Facebook's library, through the device class "FacebookSdk"; see Engine::Device. Call Init() before using
/// it; the library is started only once. On a device without it, nobody is logged in and every login fails. Copies
/// share their state. Main thread only.
class Facebook {
public:
    explicit Facebook(const PlatformLogger& logger);

    /// Whether the device has the library.
    bool IsAvailable() const;
    /// Starts the library if necessary. Calls `completed` when it is ready, or immediately if it already is.
    void Init(std::function<void()> completed = {});
    /// Whether the library is ready. An earlier platform object may have started it.
    bool IsInitialized() const;
    bool IsLoggedIn() const;
    /// Empty if the game isn't registered with Facebook.
    std::optional<std::string> AppId() const;
    std::optional<FacebookAccessToken> GetCurrentAccessToken() const;
    std::optional<FacebookAuthenticationToken> GetMobileCurrentAuthenticationToken() const;
    std::optional<FacebookProfile> GetMobileCurrentProfile() const;

    void ActivateApp() const;
    void SetAdvertiserTrackingEnabled(bool enabled) const;
    using LoginHandler = std::function<void(const FacebookLoginResult&)>;
    /// Always calls `answer`, even after a failure.
    void LogInWithReadPermissions(const std::vector<std::string>& permissions, LoginHandler answer) const;
    void LoginWithTrackingPreference(FacebookLoginTracking tracking, const std::vector<std::string>& permissions,
                                     LoginHandler answer) const;
    void LogOut() const;

    /// Raised with false when a screen of the library covers the game, and with true when the game is visible again.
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
