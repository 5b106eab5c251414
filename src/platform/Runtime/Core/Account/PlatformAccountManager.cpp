/*
 * Logs the stored account in, or asks the service to create one, and reports the outcome through
 * events and counters. CreateOrAuthenticate picks the request and hands it to one of two
 * coroutines, which await the response and end in State::Succeed or State::Fail. The coroutines
 * share ownership of the State and use nothing else of the manager, so a response may arrive after
 * the manager is gone.
 */
#include "platform/Runtime/Core/Account/PlatformAccountManager.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* NotReadable = "Failed to deserialize server response. Account was not persisted.";

// Call it only when the response has an Error, which is dereferenced unchecked. Status 404 with
// the text "Not found" gives "Not found (404)".
PlatformAccountError AccountErrorOf(const PlatformResponse& response) {
    return {response.StatusCode, *response.Error + " (" + std::to_string(response.StatusCode) + ")"};
}

std::shared_ptr<Counter> AccountCounter(PlatformMetrics& metrics, const std::string& name, const char* description) {
    return metrics.CreateCounter("harrowen.platform.sdk.account_manager.authentication." + name, description);
}

}  // namespace

// State is an aggregate, so these values follow the order of its fields. Two counters swapped here
// would still compile and count the wrong thing.
PlatformAccountManager::PlatformAccountManager(const PlatformNetworking& networking, AccountManagerStorage storage,
                                               const PlatformLogger& logger, PlatformMetrics& metrics,
                                               Identity identity)
    : networking(networking),
      state(new State{
          std::move(storage), logger.Extend("[AccountManager]"), std::move(identity),
          AccountCounter(metrics, "accounts_created", "Account Manager SDK created accounts"),
          AccountCounter(metrics, "account_creation_failures", "Account Manager SDK account creation failures"),
          AccountCounter(metrics, "accounts_authenticated", "Account Manager SDK authenticated accounts"),
          AccountCounter(metrics, "account_authentication_failures",
                         "Account Manager SDK account authentication failures")}) {}

PlatformAccountManager::~PlatformAccountManager() {
    // Only a mark, since a waiting coroutine may still hold the state. Succeed and Fail look at it
    // before they change the status or raise events.
    state->isDisposed = true;
}

void PlatformAccountManager::CreateOrAuthenticate() {
    if (state->status == AuthenticationStatus::Authenticated) return;
    state->status = AuthenticationStatus::Authenticating;
    const Identity& identity = state->identity;
    const std::string& host = networking.Hosts().AuthenticationHost;
    Engine::Json body;
    body["tenantId"] = identity.TenantId;
    // None also stands for a stored account that could not be read; a new one is then requested
    // under the same id.
    if (std::optional<PlayerAccount> known = state->storage.Load(identity.AccountId)) {
        state->logger.LogInfo("Player account found. Authenticating account.");
        body["accountId"] = known->Id;
        body["securityToken"] = known->SecurityToken;
        body["accountData"] = Engine::ToJson(identity.AccountData);
        const std::string accounts = ServiceUrl(host, {"accounts"});
        // The suffix belongs to the last path segment, so it is not passed as a segment of its
        // own. An empty address stays empty instead of becoming ":authenticate".
        const std::string url = accounts.empty() ? accounts : accounts + ":authenticate";
        // The login response brings no account, so the stored one, with the current data, is what
        // Succeed will save.
        known->AccountData = identity.AccountData;
        Authenticate(state, std::move(*known), networking.Send({url, "POST", {}, Engine::JsonText(body), {}}));
    } else {
        state->logger.LogInfo("Player account not found. Creating a new account.");
        body["id"] = identity.AccountId;
        body["accountData"] = Engine::ToJson(identity.AccountData);
        Create(state, networking.SendRequest<CreateResponse>(
                          {ServiceUrl(host, {"accounts"}), "POST", {}, Engine::JsonText(body), {}}));
    }
}

Engine::Task<> PlatformAccountManager::Create(std::shared_ptr<State> state,
                                              Engine::Task<PlatformNetworkResponse<CreateResponse>> sent) {
    PlatformNetworkResponse<CreateResponse> response = co_await sent;
    if (response.Error) {
        // The stored files stay untouched by a failure, so the next attempt begins with the same
        // lookup.
        state->Fail(AccountErrorOf(response), *state->creationFailures);
    } else if (!response.Data || !response.Data->Account || response.Data->Account->Id.empty()) {
        // The request went through but gave no account with an id, so there is no status of an
        // error to pass on; 500 is reported instead.
        state->Fail({500, NotReadable}, *state->creationFailures);
    } else {
        state->Succeed(std::move(*response.Data->Account), *state->created);
    }
}

Engine::Task<> PlatformAccountManager::Authenticate(std::shared_ptr<State> state, PlayerAccount account,
                                                    Engine::Task<PlatformResponse> sent) {
    PlatformResponse response = co_await sent;
    if (response.Error) {
        state->Fail(AccountErrorOf(response), *state->loginFailures);
    } else {
        state->Succeed(std::move(account), *state->logins);
    }
}

void PlatformAccountManager::State::Succeed(PlayerAccount value, Counter& counter) {
    // Saved before the check for disposal, so that an account arriving late still reaches the
    // disk.
    storage.Save(value);
    if (isDisposed) return;
    account = std::move(value);
    // Listeners here still see the status Authenticating. They can prepare for the new account
    // before OnAuthenticated is raised.
    updated.Raise(*account);
    status = AuthenticationStatus::Authenticated;
    authenticated.Raise();
    counter.Add(1);
}

void PlatformAccountManager::State::Fail(const PlatformAccountError& error, Counter& counter) {
    if (isDisposed) return;
    // Set before the event, so that a listener may call CreateOrAuthenticate again without its new
    // status being overwritten.
    status = AuthenticationStatus::Unauthenticated;
    failed.Raise(error);
    counter.Add(1, {{"status_code", std::to_string(error.Code)}});
}

}  // namespace Harrowen::Platform
