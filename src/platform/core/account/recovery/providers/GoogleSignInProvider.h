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

private:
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
    GoogleSignInProvider(const PlatformLogger& logger, std::unique_ptr<IGoogleSignInNativeBridge> nativeBridge);

    bool IsEnabled() const override { return isInitialized && nativeBridge->IsAvailable(); }
    Engine::Task<ProviderLogin> Login() override;
    /// The player stays known until the sign-out has succeeded.
    bool Logout() override;
    bool IsLogged() const override { return IsEnabled() && nativeBridge->IsSignedIn() && playerInfo; }
    bool IsWaitingLoginResponse() const override { return isWaitingLoginResponse; }
    const PlayerInfoFromProvider* Player() const override { return playerInfo ? &*playerInfo : nullptr; }

private:
    static Engine::Task<> Forget(std::weak_ptr<GoogleSignInProvider*> provider, Engine::Task<std::string> signingOut);

    const PlatformLogger logger;
    const std::unique_ptr<IGoogleSignInNativeBridge> nativeBridge;
    std::optional<PlayerInfoFromProvider> playerInfo;
    bool isWaitingLoginResponse = false, isInitialized = false;
    const std::shared_ptr<GoogleSignInProvider*> self = std::make_shared<GoogleSignInProvider*>(this);
};

}  // namespace Harrowen::Platform
