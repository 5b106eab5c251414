#pragma once

#include <functional>

#include "libs/persistence/FilePersistency.h"
#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Placeholder for a login provider that this device doesn't support. Refuses every call and logs the reason.
class UnavailableProvider final : public ILoginProvider {
public:
    UnavailableProvider(ProviderType type, const PlatformLogger& logger,
                        const std::string& additionalErrorLogMessage = {});

    bool IsEnabled() const override { return false; }
    Engine::Task<ProviderLogin> Login() override;
    bool Logout() override { return Refuse(); }
    bool IsLogged() const override { return Refuse(); }
    const PlayerInfoFromProvider* Player() const override { return nullptr; }

private:
    bool Refuse() const;

    PlatformLogger logger;
    std::string errorMessage;
};

/// Login that needs no input from the player: their identity is the installation's id, or a fixed one in tests.
class FixedProvider final : public ILoginProvider {
public:
    FixedProvider(ProviderType type, PlayerInfoFromProvider player) : ILoginProvider(type), known(std::move(player)) {}
    static std::unique_ptr<ILoginProvider> DeviceIdProvider(const std::string& deviceId);

    bool IsEnabled() const override { return true; }
    Engine::Task<ProviderLogin> Login() override;
    bool Logout() override;
    bool IsLogged() const override { return isLogged; }
    const PlayerInfoFromProvider* Player() const override { return isLogged ? &known : nullptr; }

private:
    const PlayerInfoFromProvider known;
    bool isLogged = false;
};

/// Login for testers, who type in an identity. It is stored in a file until they log out.
class DummyProvider final : public ILoginProvider {
public:
    /// Asks the tester for an identity. If it is unset, as in builds for players, the provider is disabled.
    using Ask = std::function<Engine::Task<ProviderLogin>()>;
    DummyProvider(Ask ask, FilePersistency persistency);

    bool IsEnabled() const override { return bool(ask); }
    Engine::Task<ProviderLogin> Login() override;
    bool Logout() override;
    bool IsLogged() const override { return boundAccount.has_value(); }
    bool IsWaitingLoginResponse() const override { return waitingLogin; }
    const PlayerInfoFromProvider* Player() const override { return boundAccount ? &*boundAccount : nullptr; }

    /// Uses another account's file from now on. The tester stays logged in.
    void UpdateStorage(FilePersistency value) { persistency = std::move(value); }

private:
    const Ask ask;
    FilePersistency persistency;
    std::optional<PlayerInfoFromProvider> boundAccount;
    bool waitingLogin = false;
};

}  // namespace Harrowen::Platform
