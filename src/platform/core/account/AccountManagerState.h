#pragma once

#include "platform/core/account/AccountManagerStorage.h"
#include "platform/core/account/PlatformAccountManager.h"
#include "platform/core/account/recovery/LoginController.h"

namespace Harrowen::Platform {

/// Everything that PlatformAccountManager holds. Running sign-ins share it, so that they still get their result after
/// the manager was destroyed.
struct PlatformAccountManager::State : Engine::Object {
    State(const Services& services, const std::filesystem::path& storagePath);
    void End();

    const PlatformNetworking networking;
    // These must not be used after End()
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
    Engine::Event<> ended;
    /// Callers of LoggedInAccount() that are waiting for a login to end.
    std::vector<Engine::TaskSource<std::optional<PlayerAccount>>> waiting;
    /// Number of the latest login. If several run at once, only this one decides which account is the current one.
    int newestLogin = 0;
    bool isLoginRunning = false;
    Engine::Subscriptions subscriptions;
    std::shared_ptr<Counter> created, creationFailures, logins, loginFailures, switched, switchFailures, associated,
        associationFailures, recovered, recoveryFailures;

    const std::string& PlayerId() const { return identification.Player().AccountId(); }
    std::optional<PlayerAccount> StoredAccount() const { return storage.Load(PlayerId()); }
    PlayerAccountData BuildAccountData() const;
    int BeginLogin() {
        isLoginRunning = true;
        return ++newestLogin;
    }
    bool IsNewest(int login) const { return login == newestLogin; }
    /// Prevents a login that is still running from making its account the current one again. Returns false if none is.
    bool ReplaceRunningLogin(const PlayerAccount& recoveredAccount);
    void UpdateCurrentAccount(PlayerAccount value);
    void EndWaiting();
    enum class AccountSource { Local, AccountRecovery };
    void SwitchAccountInternal(const PlayerAccount& next, const std::vector<ProviderUserInfo>& linked,
                               AccountSource source);
};

}  // namespace Harrowen::Platform
