#pragma once

#include <functional>

#include "libs/persistence/FilePersistency.h"
#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Stands where this device has no such service: refuses everything, and tells the log why.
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

/// Knows the player by something that needs no sign-in: the installation itself, or what a test says.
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

/// For testers: an identity that they type in, kept in a file until they log out.
class DummyProvider final : public ILoginProvider {
public:
    /// Asks the tester. Without it, as in the game that players get, the provider is off.
    using Ask = std::function<Engine::Task<ProviderLogin>()>;
    DummyProvider(Ask ask, FilePersistency persistency);

    bool IsEnabled() const override { return bool(ask); }
    Engine::Task<ProviderLogin> Login() override;
    bool Logout() override;
    bool IsLogged() const override { return boundAccount.has_value(); }
    bool IsWaitingLoginResponse() const override { return waitingLogin; }
    const PlayerInfoFromProvider* Player() const override { return boundAccount ? &*boundAccount : nullptr; }

    /// From now on another account's file is the one. Who is logged in stays so.
    void UpdateStorage(FilePersistency value) { persistency = std::move(value); }

private:
    const Ask ask;
    FilePersistency persistency;
    std::optional<PlayerInfoFromProvider> boundAccount;
    bool waitingLogin = false;
};

}  // namespace Harrowen::Platform
