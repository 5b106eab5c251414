#pragma once

#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// The sign-in to the player's account at the phone's maker, as far as a device has it.
class IGoogleSignInNativeBridge {
public:
    virtual ~IGoogleSignInNativeBridge() = default;
    virtual bool IsAvailable() const = 0;
    /// False when it can't be used.
    virtual bool Initialize() = 0;
    /// Always answers.
    virtual Engine::Task<ProviderLogin> SignIn() = 0;
    /// Gives why it failed; empty after success.
    virtual Engine::Task<std::string> SignOut() = 0;
    virtual bool IsSignedIn() const = 0;
    /// Of the player who is signed in; else empty, as the token.
    virtual std::string GetGoogleId() const = 0;
    virtual std::string GetIdToken() const = 0;
};

/// For runs in an editor, where nobody can sign in: refuses, and tells the log why.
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

/// By the device's class "GoogleSignInAndroidEntry".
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

/// The account at the phone's maker. No build of the platform has it by itself; who wants it gives it to the account
/// service.
class GoogleSignInProvider final : public ILoginProvider {
public:
    /// Without a bridge it is off.
    explicit GoogleSignInProvider(const PlatformLogger& logger,
                                  std::unique_ptr<IGoogleSignInNativeBridge> nativeBridge = nullptr);

    bool IsEnabled() const override { return isInitialized && nativeBridge->IsAvailable(); }
    Engine::Task<ProviderLogin> Login() override;
    /// The player stays known until the sign-out has succeeded.
    bool Logout() override;
    bool IsLogged() const override { return IsEnabled() && nativeBridge->IsSignedIn() && playerInfo; }
    bool IsWaitingLoginResponse() const override { return isWaitingLoginResponse; }
    const PlayerInfoFromProvider* Player() const override { return playerInfo ? &*playerInfo : nullptr; }

private:
    Engine::Task<> Forget(Engine::Task<std::string> signingOut);

    const PlatformLogger logger;
    const std::unique_ptr<IGoogleSignInNativeBridge> nativeBridge;
    std::optional<PlayerInfoFromProvider> playerInfo;
    bool isWaitingLoginResponse = false, isInitialized = false;
};

}  // namespace Harrowen::Platform
