#pragma once

#include "platform/core/account/AccountManagerStorage.h"
#include "platform/core/account/PlatformAccountManager.h"
#include "platform/core/account/recovery/LoginController.h"

namespace Harrowen::Platform {

/// What takes it by reference ends with the account service. Sign-ins keep it: they are answered also after that.
struct PlatformAccountManager::State : Engine::Object {
    State(const Services& services, const std::filesystem::path& storagePath);
    void End();

    const PlatformNetworking networking;
    // Not after the end
    const PlatformIdentification& identification;
    const PlatformDeviceInfo& device;
    std::optional<AccountManagerAnalytics> analytics;

    const PlatformLogger logger;
    const AccountManagerStorage storage;
    LoginController login;
    AuthenticationStatus status = AuthenticationStatus::Unauthenticated;
    std::optional<PlayerAccount> account;
    Engine::Event<const PlayerAccount&> updated;
    Engine::Event<> authenticated;
    Engine::Event<const PlatformAccountError&> failed;
    /// Who waits for the end of a login.
    std::vector<Engine::TaskSource<std::optional<PlayerAccount>>> waiting;
    Engine::Subscriptions subscriptions;
    std::shared_ptr<Counter> created, creationFailures, logins, loginFailures, switched, switchFailures, associated,
        associationFailures, recovered, recoveryFailures;

    const std::string& PlayerId() const { return identification.Player().AccountId(); }
    std::optional<PlayerAccount> StoredAccount() const { return storage.Load(PlayerId()); }
    PlayerAccountData BuildAccountData() const;
    void UpdateCurrentAccount(PlayerAccount value);
    void EndWaiting();
    enum class AccountSource { Local, AccountRecovery };
    void SwitchAccountInternal(const PlayerAccount& next, const std::vector<ProviderUserInfo>& linked,
                               AccountSource source);
};

}  // namespace Harrowen::Platform
