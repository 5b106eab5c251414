#pragma once

#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// The device's native Google Sign-In. Each kind of device has its own implementation.
class IGoogleSignInNativeBridge {
public:
    virtual ~IGoogleSignInNativeBridge() = default;
    virtual bool IsAvailable() const = 0;
    /// Returns false if the sign-in can't be used.
    virtual bool Initialize() = 0;
    /// Always completes, even after a failure.
    virtual Engine::Task<ProviderLogin> SignIn() = 0;
    /// Returns the error message. Empty if it succeeded.
    virtual Engine::Task<std::string> SignOut() = 0;
    virtual bool IsSignedIn() const = 0;
    /// The id and the token are empty if nobody is signed in.
    virtual std::string GetGoogleId() const = 0;
    virtual std::string GetIdToken() const = 0;
};

/// For devices without Google Sign-In: refuses every call and logs a warning.
class GoogleSignInEditorBridge final : public IGoogleSignInNativeBridge {
public:
    explicit GoogleSignInEditorBridge(const PlatformLogger& logger) : logger(logger) {}

    bool IsAvailable() const override { return false; }
    bool Initialize() override;
    Engine::Task<ProviderLogin> SignIn() override;
    Engine::Task<std::string> SignOut() override;
    bool IsSignedIn() const override { return false; }
    std::string GetGoogleId() const override { return {}; }
    std::string GetIdToken() const override { return {}; }

private:
    void Refuse(const std::string& call) const;

    const PlatformLogger logger;
};

/// Google Sign-In on Android, through the device class "GoogleSignInAndroidEntry"; see Engine::Device.
class GoogleSignInAndroidBridge final : public IGoogleSignInNativeBridge {
public:
    explicit GoogleSignInAndroidBridge(const PlatformLogger& logger) : logger(logger) {}

    bool IsAvailable() const override;
    bool Initialize() override;
    Engine::Task<ProviderLogin> SignIn() override;
    Engine::Task<std::string> SignOut() override;
    bool IsSignedIn() const override;
    std::string GetGoogleId() const override { return Get("getGoogleId"); }
    std::string GetIdToken() const override { return Get("getIdToken"); }
    std::string GetAccessToken() const { return Get("getAccessToken"); }

private:
    std::string Get(std::string_view method) const;
    struct Pending {
        Engine::TaskSource<ProviderLogin> signIn;
        Engine::TaskSource<std::string> signOut;
    };

    const PlatformLogger logger;
    const PlatformThreading threading;
    const std::shared_ptr<Pending> pending = std::make_shared<Pending>();
    bool isInitialized = false;
};

/// Login with the player's Google account. The platform doesn't enable it by default: a game that wants it passes it to
/// PlatformAccountManager::SetProvider.
class GoogleSignInProvider final : public ILoginProvider {
public:
    /// Without a bridge, the provider is disabled.
    explicit GoogleSignInProvider(const PlatformLogger& logger,
                                  std::unique_ptr<IGoogleSignInNativeBridge> nativeBridge = nullptr);

    bool IsEnabled() const override { return isInitialized && nativeBridge->IsAvailable(); }
    Engine::Task<ProviderLogin> Login() override;
    /// Starts the sign-out. Player() returns the player until it has succeeded. Returns false if nobody is signed in.
    bool Logout() override;
    bool IsLogged() const override { return IsEnabled() && nativeBridge->IsSignedIn() && playerInfo; }
    bool IsWaitingLoginResponse() const override { return isWaitingLoginResponse; }
    const PlayerInfoFromProvider* Player() const override { return playerInfo ? &*playerInfo : nullptr; }

private:
    Engine::Task<> FinishLogout(Engine::Task<std::string> signingOut);

    const PlatformLogger logger;
    const std::unique_ptr<IGoogleSignInNativeBridge> nativeBridge;
    std::optional<PlayerInfoFromProvider> playerInfo;
    bool isWaitingLoginResponse = false, isInitialized = false;
};

}  // namespace Harrowen::Platform
