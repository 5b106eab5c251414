#include "platform/core/account/PlatformAccountManager.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "platform/core/account/AccountManagerState.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* NotPersisted = "Failed to deserialize server response. Account was not persisted.";

}  // namespace

/// The requests that make an account the current one: create it, log it in, or fetch it.
struct PlatformAccountManager::Requests {
    struct AccountReply {
        std::optional<PlayerAccount> Account;
        void Describe(Engine::Fields& f) { f("account", Account); }
    };
    static std::string Url(const State& state, std::initializer_list<std::string_view> path) {
        return ServiceUrl(state.networking.Hosts().AuthenticationHost, path);
    }

    /// Creates an account, or logs it in if it exists already.
    static Engine::Task<> Create(State& state, int login, std::string accountId, Answer answer) {
        if (state.IsNewest(login)) state.status = AuthenticationStatus::Authenticating;
        const Engine::Json body{{"tenantId", state.identification.TenantId()},
                                {"id", accountId},
                                {"accountData", Engine::ToJson(state.BuildAccountData())}};
        const PlatformNetworkResponse<AccountReply> reply =
            co_await Keep(state.storage, state.networking.SendRequest<AccountReply>(
                                             {Url(state, {"accounts"}), "POST", {}, Engine::JsonText(body), {}}));
        const auto error = ErrorOf(reply, NotPersisted);
        constexpr int IsThere = 409;
        if (reply.StatusCode == IsThere) {
            // A previous platform object requested this account, and its answer has only now been stored.
            if (auto known = state.storage.Load(accountId)) {
                Authenticate(state, login, std::move(*known), std::move(answer));
                co_return;
            }
        }
        if (!error) {
            Succeed(state, login, *reply.Data->Account, answer, state.created.get());
        } else if (Fail(state, login, *error, answer)) {
            state.creationFailures->Add(1, StatusCode(error->Code));
        }
    }

    /// Stores the new account even if the platform is destroyed meanwhile: the service sends its token only once.
    static Engine::Task<PlatformNetworkResponse<AccountReply>> Keep(
        AccountManagerStorage storage, Engine::Task<PlatformNetworkResponse<AccountReply>> sent) {
        const PlatformNetworkResponse<AccountReply> reply = co_await sent;
        if (!ErrorOf(reply, NotPersisted)) storage.Save(*reply.Data->Account);
        co_return reply;
    }

    static Engine::Task<> Authenticate(State& state, int login, PlayerAccount account, Answer answer) {
        if (state.IsNewest(login)) state.status = AuthenticationStatus::Authenticating;
        account.AccountData = state.BuildAccountData();
        const Engine::Json body{{"tenantId", state.identification.TenantId()},
                                {"accountId", account.Id},
                                {"securityToken", account.SecurityToken},
                                {"accountData", Engine::ToJson(account.AccountData)}};
        const std::string accounts = Url(state, {"accounts"});
        const auto sent = state.networking.SendRequest<Engine::Json>(
            {accounts.empty() ? accounts : accounts + ":authenticate", "POST", {}, Engine::JsonText(body), {}});
        const PlatformNetworkResponse<Engine::Json> reply = co_await sent;
        std::optional<PlatformAccountError> error;
        if (reply.Error) {
            error = ErrorOf(reply);
        } else if (!reply.Data) {
            error = {500, NotPersisted};
        }
        if (!error) {
            state.storage.Save(account);
            Succeed(state, login, std::move(account), answer, state.logins.get());
        } else if (Fail(state, login, *error, answer)) {
            state.loginFailures->Add(1, StatusCode(reply.StatusCode));
        }
    }

    /// Fetches an account whose token the caller has, and makes it the current one. The request is sent in the name of
    /// that account.
    static Engine::Task<> Fetch(State& state, int login, std::string accountId, std::string securityToken,
                                Answer answer) {
        PlatformRequest request{Url(state, {"accounts", accountId})};
        request.QueryParameters = {{"tenantId", state.identification.TenantId()}};
        request.Headers = {{PlatformHeaders::PlayerToken, securityToken}, {PlatformHeaders::PlayerId, accountId}};
        const PlatformNetworkResponse<AccountReply> reply = co_await state.networking.SendRequest<AccountReply>(
            std::move(request), PlatformNetworkingOptions{.OverridePlatformHeaders = true});
        const auto error = ErrorOf(reply, "Failed to deserialize server response.");
        if (error) {
            Fail(state, login, *error, answer);
            co_return;
        }
        PlayerAccount account = *reply.Data->Account;
        account.SecurityToken = securityToken;
        state.storage.Save(account);
        Succeed(state, login, std::move(account), answer, nullptr);
    }

    static PlatformAccountError ErrorOf(const PlatformResponse& reply) {
        return {reply.StatusCode, Engine::Format("{0} ({1})", *reply.Error, reply.StatusCode)};
    }
    static std::optional<PlatformAccountError> ErrorOf(const PlatformNetworkResponse<AccountReply>& reply,
                                                       const char* notReadable) {
        if (reply.Error) return ErrorOf(reply);
        const bool hasAccount = reply.Data && reply.Data->Account && !reply.Data->Account->Id.empty();
        return hasAccount ? std::nullopt : std::optional(PlatformAccountError{500, notReadable});
    }
    static MetricTags StatusCode(int code) { return {{"status_code", std::to_string(code)}}; }

    /// Calls the game's callback. If that throws, the login must still end, because the other services wait for it.
    static void Tell(const Answer& answer, const PlatformAuthenticationResult& result) {
        try {
            if (answer) answer(result);
        } catch (...) {
            Engine::LogCurrentException("in the game's callback after a login");
        }
    }

    static void Succeed(State& state, int login, PlayerAccount account, const Answer& answer, Counter* counter) {
        if (!state.IsNewest(login)) return Tell(answer, {&state.identification.Player(), {}});
        const Engine::Ref self = &state;  // an observer may destroy the state
        state.UpdateCurrentAccount(std::move(account));
        if (!self) return;
        Tell(answer, {&state.identification.Player(), {}});
        if (!self) return;
        if (!state.IsNewest(login)) return;  // the answer may have started another one
        state.status = AuthenticationStatus::Authenticated;
        state.EndWaiting();
        if (counter) counter->Add(1);
        state.authenticated.Raise();
    }
    /// Returns false if an observer has destroyed the state.
    static bool Fail(State& state, int login, const PlatformAccountError& error, const Answer& answer) {
        const Engine::Ref self = &state;
        Tell(answer, {nullptr, error});
        if (!self) return false;
        if (!state.IsNewest(login)) return true;
        state.status = AuthenticationStatus::Unauthenticated;
        state.EndWaiting();
        state.failed.Raise(error);
        return bool(self);
    }
};

PlatformAccountManager::State::State(const Services& services, const std::filesystem::path& storagePath)
    : networking(services.Networking),
      identification(services.Identification),
      device(services.DeviceInfo),
      logger(services.Logger.Extend("[AccountManager]")),
      storage(storagePath, services.Logger, services.Metrics),
      login(networking, identification.TenantId(), services.Logger) {
    auto counter = [&](const std::string& name, const std::string& description) {
        return services.Metrics.CreateCounter("harrowen.platform.sdk.account_manager." + name,
                                              "Account Manager SDK " + description);
    };
    created = counter("authentication.accounts_created", "created accounts");
    creationFailures = counter("authentication.account_creation_failures", "account creation failures");
    logins = counter("authentication.accounts_authenticated", "authenticated accounts");
    loginFailures = counter("authentication.account_authentication_failures", "account authentication failures");
    switched = counter("authentication.accounts_switched", "switched accounts");
    switchFailures = counter("authentication.account_switch_failures", "account switch failures");
    associated = counter("associated_providers", "associated accounts for each provider");
    associationFailures = counter("provider_association_failures", "account association failures for each provider");
    recovered = counter("accounts_recovered", "recovered accounts for each provider");
    recoveryFailures = counter("account_recovery_failures", "account recovery failures for each provider");
}

PlayerAccountData PlatformAccountManager::State::BuildAccountData() const {
    PlayerAccountData data;
    data.Fiu = identification.DeviceId();
    data.BundleId = identification.BundleId();
    data.Platform = Engine::ToLower(Engine::EnumName(device.System().Platform));
    data.BuildNumber = identification.GameBuildNumber();
    data.DeviceType = device.Model();
    data.ClientVersion = identification.GameVersion();
    data.Language = device.Region().LanguageCode;
    data.OsVersion = device.System().Version;
    data.Region = device.Region().CountryCode;
    return data;
}

void PlatformAccountManager::State::UpdateCurrentAccount(PlayerAccount value) {
    account = value;
    updated.Raise(value);
}

bool PlatformAccountManager::State::ReplaceRunningLogin(const PlayerAccount& recoveredAccount) {
    if (!isLoginRunning) return false;
    BeginLogin();
    account = recoveredAccount;
    EndWaiting();
    return true;
}

void PlatformAccountManager::State::EndWaiting() {
    isLoginRunning = false;
    for (const auto& one : std::exchange(waiting, {})) one.Complete(account);
}

void PlatformAccountManager::State::SwitchAccountInternal(const PlayerAccount& next,
                                                          const std::vector<ProviderUserInfo>& linked,
                                                          AccountSource source) {
    storage.Save(next);
    // Signing out deletes a provider's stored data. At this point that is still the old account's data.
    login.UpdateProvidersState(linked);
    if (const auto dummy = login.providers.find(ProviderType::Dummy); dummy != login.providers.end()) {
        if (auto* provider = dynamic_cast<DummyProvider*>(dummy->second.get())) {
            provider->UpdateStorage(storage.DummyProviderPersistence(next.Id));
        }
    }
    switched->Add(1, {{"source", std::string(Engine::EnumName(source))}});
}

void PlatformAccountManager::State::End() {
    EndLife();
    EndWaiting();
    ended.Raise();
    subscriptions.End();
}

PlatformAccountManager::~PlatformAccountManager() {
    state->End();
}

AuthenticationStatus PlatformAccountManager::Status() const {
    return state->status;
}
const std::optional<PlayerAccount>& PlatformAccountManager::Account() const {
    return state->account;
}
Engine::Event<const PlayerAccount&>& PlatformAccountManager::OnCurrentPlayerAccountUpdated() {
    return state->updated;
}
Engine::Event<>& PlatformAccountManager::OnAuthenticated() {
    return state->authenticated;
}
Engine::Event<const PlatformAccountError&>& PlatformAccountManager::OnFailedToAuthenticate() {
    return state->failed;
}
Engine::Event<>& PlatformAccountManager::OnEnded() {
    return state->ended;
}

void PlatformAccountManager::CreateOrAuthenticate(Answer answer) {
    if (state->status == AuthenticationStatus::Authenticated) {
        if (answer) answer({&state->identification.Player(), {}});
    } else if (auto known = state->StoredAccount()) {
        state->logger.LogInfo("Player account found. Authenticating account.");
        Requests::Authenticate(*state, state->BeginLogin(), std::move(*known), std::move(answer));
    } else {
        state->logger.LogInfo("Player account not found. Creating a new account.");
        Create(std::move(answer));
    }
}

Engine::Task<std::optional<PlayerAccount>> PlatformAccountManager::LoggedInAccount() {
    if (state->status == AuthenticationStatus::Unauthenticated && !state->isLoginRunning) CreateOrAuthenticate();
    const Engine::TaskSource<std::optional<PlayerAccount>> ended;
    if (state->isLoginRunning) {
        state->waiting.push_back(ended);
    } else {
        ended.Complete(state->account);
    }
    return ended.GetTask();
}

void PlatformAccountManager::Create(Answer answer) {
    Requests::Create(*state, state->BeginLogin(), state->PlayerId(), std::move(answer));
}

void PlatformAccountManager::Authenticate(Answer answer) {
    if (auto known = state->StoredAccount()) {
        Requests::Authenticate(*state, state->BeginLogin(), std::move(*known), std::move(answer));
        return;
    }
    state->loginFailures->Add(1, Requests::StatusCode(400));
    if (!answer) return;
    answer({nullptr,
            PlatformAccountError{400, "Account not found in device, it must be created prior to authentication."}});
}

void PlatformAccountManager::SwitchAccount(const std::string& accountId, const std::string& securityToken,
                                           Answer answer) {
    const std::optional<PlayerAccount> current = state->StoredAccount();
    if (securityToken.empty() && current && current->Id == accountId) {
        if (answer) answer({&state->identification.Player(), {}});
        return;
    }
    if (!Engine::IsUuid(accountId)) {
        // The next start would reject the id and replace the account by a new one.
        constexpr int BadRequest = 400;
        state->switchFailures->Add(1, Requests::StatusCode(BadRequest));
        if (answer) answer({nullptr, PlatformAccountError{BadRequest, "Player account ID should have UUID format."}});
        return;
    }
    const int login = state->BeginLogin();
    auto finish = [state = state.get(), login, before = state->status,
                   answer](const PlatformAuthenticationResult& result) {
        const bool decides = state->IsNewest(login);
        if (decides && result.Error) {
            state->switchFailures->Add(1, Requests::StatusCode(result.Error->Code));
            state->status = before;
        } else if (decides) {
            state->SwitchAccountInternal(*state->account, {}, State::AccountSource::Local);
        }
        if (answer) answer(result);
    };
    state->logger.LogInfo("Starting switch into account " + accountId + ".");
    state->status = AuthenticationStatus::Unauthenticated;
    if (!securityToken.empty()) {
        state->logger.LogInfo("Fetching account " + accountId + " and authenticating.");
        Requests::Fetch(*state, login, accountId, securityToken, finish);
    } else if (auto known = state->storage.Load(accountId)) {
        state->logger.LogInfo("Account " + accountId + " found. Authenticating account.");
        Requests::Authenticate(*state, login, std::move(*known), finish);
    } else {
        state->logger.LogInfo("Attempted to switch into account " + accountId +
                              " but it was not found on local storage. Creating a new account.");
        Requests::Create(*state, login, accountId, finish);
    }
}

void PlatformAccountManager::EnableAnalytics(IAnalytics& analytics) {
    state->analytics.emplace(state->identification, analytics);
}

}  // namespace Harrowen::Platform
