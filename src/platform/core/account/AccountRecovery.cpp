#include "engine/base/Format.h"
#include "platform/core/account/AccountManagerState.h"
#include "platform/core/account/recovery/providers/FacebookProvider.h"
#include "platform/core/account/recovery/providers/GooglePlayGamesProvider.h"

namespace Harrowen::Platform {
/// Links accounts to login providers, and finds accounts through them.
struct PlatformAccountManager::Recovery {
    using AssociationType = AccountAssociationErrorType;
    using RecoveryType = AccountRecoveryErrorType;

    static MetricTags ProviderTag(ProviderType type) { return {{"provider", ProviderTypes::ToCanonicalString(type)}}; }
    static void IncrementFailureCounters(Counter& counter, ProviderType type, int code) {
        counter.Add(1, {{"provider", ProviderTypes::ToCanonicalString(type)}, {"error_code", std::to_string(code)}});
    }
    /// Returns a logger that adds the provider and the account to each line.
    static PlatformLogger LoggerOf(const State& state, ProviderType type, const PlayerAccount& own) {
        return state.logger.Extend(
            "", {{"provider", ProviderTypes::ToCanonicalString(type)}, {"persisted_account", own.Id}});
    }
    static void Report(const State& state, const AccountChange& change) {
        if (state.analytics) state.analytics->OnAccountChange(change);
    }

    static Engine::Task<AccountReply<PlayerInfoFromProvider>> LogIn(std::shared_ptr<State> state, ProviderType type) {
        co_return co_await state->login.Login(type);
    }

    static Engine::Task<std::optional<AccountAssociationError>> Associate(State& state, ProviderType type) {
        auto fail = [&state, type](int code, AccountAssociationError error) {
            IncrementFailureCounters(*state.associationFailures, type, code);
            return error;
        };
        const std::optional<PlayerAccount> own = state.StoredAccount();
        if (!own) {
            co_return fail(AccountErrorTypes::ToStatusCode(AssociationType::InternalError),
                           {AssociationType::InternalError,
                            "Player not authenticated with the Authentication Service yet, you must authenticate "
                            "before calling this method",
                            {}});
        }
        const PlatformLogger logger = LoggerOf(state, type, *own);
        const auto login = co_await state.login.Login(type);
        if (const auto* error = std::get_if<PlatformAccountError>(&login)) {
            co_return fail(error->Code, {AssociationType::LoginWithProviderFailed, error->Message, {}});
        }
        logger.LogDebug(
            "Login with provider successful, checking if there's an account linked with the provider already");
        const auto found = co_await state.login.GetAccount(type);

        AccountChange change{own->Id, own->Id, type};
        if (const auto* linked = std::get_if<LoginController::LinkedAccount>(&found)) {
            logger.LogDebug("Found linked account, checking if the recovered account matches the persisted account");
            if (linked->Account.Id != own->Id) {
                logger.LogDebug("Association failed, accounts don't match");
                constexpr auto other = AssociationType::ProviderAlreadyAssociatedWithAnotherAccount;
                co_return fail(AccountErrorTypes::ToStatusCode(other),
                               {other,
                                "This provider already has an account associated with it. Call "
                                "RecoverAccountFromProvider or log out from the provider",
                                linked->Account.Id});
            }
            logger.LogDebug("Association successful, accounts match");
            state.login.UpdateProvidersState(linked->Providers);
        } else {
            logger.LogDebug(
                "No account found, checking if no account was linked to provider or if there was another error");
            const PlatformAccountError& notFound = std::get<PlatformAccountError>(found);
            if (notFound.Code != 404) {
                logger.LogDebug("Get account failed with unexpected error",
                                {{"error_code", notFound.Code}, {"error_message", notFound.Message}});
                co_return fail(notFound.Code, {AssociationType::InternalError, notFound.Message, {}});
            }
            logger.LogDebug("No account was found, associating provider with persisted account");
            const auto providers = co_await state.login.AssociateAccount(own->Id, type);
            if (const auto* error = std::get_if<PlatformAccountError>(&providers)) {
                logger.LogDebug("Association failed", {{"error", error->Message}});
                co_return fail(error->Code, {AssociationType::InternalError, error->Message, {}});
            }
            logger.LogDebug("Association successful");
            change.IsNewAccountCreation = std::get<std::vector<ProviderType>>(providers).size() == 1;
        }
        Report(state, change);
        state.associated->Add(1, ProviderTag(type));
        co_return std::nullopt;
    }

    static Engine::Task<std::optional<AccountDisassociationError>> Disassociate(State& state, ProviderType type) {
        const std::optional<PlayerAccount> own = state.StoredAccount();
        if (!own) {
            co_return AccountDisassociationError{
                {}, "Player not authenticated, you must authenticate before disassociating an account from a provider"};
        }
        const std::optional<PlatformAccountError> error = co_await state.login.DisassociateAccount(own->Id, type);
        if (error) co_return AccountDisassociationError{{}, error->Message};
        co_return std::nullopt;
    }

    static Engine::Task<std::optional<AccountRecoveryError>> Recover(State& state, ProviderType type) {
        auto fail = [&state, type](int code, AccountRecoveryError error) {
            state.switchFailures->Add(1, {{"status_code", std::to_string(code)}, {"source", "AccountRecovery"}});
            IncrementFailureCounters(*state.recoveryFailures, type, code);
            return error;
        };
        const std::optional<PlayerAccount> own = state.StoredAccount();
        if (!own) {
            co_return fail(AccountErrorTypes::ToStatusCode(RecoveryType::InternalError),
                           {RecoveryType::InternalError,
                            "Player not authenticated, you must authenticate before recovering an account from a "
                            "provider"});
        }
        const PlatformLogger logger = LoggerOf(state, type, *own);
        const auto login = co_await state.login.Login(type);
        if (const auto* error = std::get_if<PlatformAccountError>(&login)) {
            co_return fail(error->Code, {RecoveryType::LoginWithProviderFailed, error->Message});
        }
        logger.LogDebug("Login with provider successful, fetching linked account with current player account");
        const auto found = co_await state.login.GetAccount(type);
        if (const auto* error = std::get_if<PlatformAccountError>(&found)) {
            const auto kind = error->Code == 404 ? RecoveryType::NoAccountFound : RecoveryType::InternalError;
            co_return fail(AccountErrorTypes::ToStatusCode(kind), {kind, error->Message});
        }

        const auto& linked = std::get<LoginController::LinkedAccount>(found);
        logger.LogDebug("Found linked account, switching to it",
                        {{"old_account", own->Id}, {"new_account", linked.Account.Id}});
        state.SwitchAccountInternal(linked.Account, linked.Providers, State::AccountSource::AccountRecovery);
        // This request is sent in the name of the old account, so it must start before the new one becomes current.
        ReportRecovery(state, {own->Id, linked.Account.Id, type}, state.login.LoadAssociatedProviders(own->Id, false));
        state.recovered->Add(1, ProviderTag(type));
        logger.LogDebug("Account switching successful, recovery done");
        const bool isLogin = state.ReplaceRunningLogin(linked.Account);
        const Engine::Ref self = &state;
        state.UpdateCurrentAccount(linked.Account);  // an observer may destroy this object, or start another login
        if (isLogin && self && !state.isLoginRunning) {
            state.status = AuthenticationStatus::Authenticated;
            state.authenticated.Raise();  // must come last, because an observer may destroy this object
        }
        co_return std::nullopt;
    }

    /// Reports a switch of accounts. If no provider is linked to the old account, the player can't return to it.
    static Engine::Task<> ReportRecovery(State& state, AccountChange change,
                                         Engine::Task<AccountReply<std::vector<ProviderType>>> loading) {
        const auto providers = co_await loading;
        if (const auto* error = std::get_if<PlatformAccountError>(&providers)) {
            state.logger.LogDebug("Could not determine if persisted account was ephemeral. Error: " + error->Message);
            change.CanDetermineIfOldAccountIdIsEphemeral = false;
        } else {
            change.IsEphemeralAccountIdDiscard =
                change.OldAccountId != change.NewAccountId && std::get<std::vector<ProviderType>>(providers).empty();
        }
        Report(state, change);
    }

    static Engine::Task<std::variant<std::vector<ProviderType>, ProviderAssociationLoadError>> Load(State& state) {
        const std::optional<PlayerAccount> own = state.StoredAccount();
        if (!own) {
            co_return ProviderAssociationLoadError{
                "Player not Authenticated with the authentication service yet, you must authenticate before calling "
                "this method"};
        }
        const auto providers = co_await state.login.LoadAssociatedProviders(own->Id, true);
        if (const auto* error = std::get_if<PlatformAccountError>(&providers)) {
            co_return ProviderAssociationLoadError{
                Engine::Format("Failed to load associated providers. Error={0} ({1})", error->Message, error->Code)};
        }
        co_return std::get<std::vector<ProviderType>>(providers);
    }

    /// Links the account to Google Play Games after the first login.
    static Engine::Task<> AssociateGooglePlayGames(State& state, std::function<void(const Result<>&)> completed) {
        constexpr ProviderType games = ProviderType::GooglePlayGames;
        auto report = [&completed](std::exception_ptr failure = nullptr) {
            if (completed) completed(failure ? Result<>::Error(failure) : Result<>::Success());
        };
        if (!state.login.IsEnabled(games)) {
            const std::string why = "Google Play Games provider is not enabled";
            state.logger.LogDebug(why + ", skipping auto association");
            co_return report(std::make_exception_ptr(AutoAssociationException(why, PlatformAccountError{400, why})));
        }
        if (!state.login.IsLogged(games)) {
            state.logger.LogDebug("User is not logged in to Google Play Games, attempting auto association");
            const auto login = co_await state.login.Login(games);
            if (const auto* error = std::get_if<PlatformAccountError>(&login)) {
                const char* why = "Google Play Games auto association failed";
                state.logger.LogDebug(std::string(why) + ": " + error->Message);
                co_return report(std::make_exception_ptr(AutoAssociationException(why, *error)));
            }
            state.logger.LogInfo("Google Play Games auto association successful");
        }
        if (state.login.IsAssociated(games)) {
            state.logger.LogDebug("Account is already associated with Google Play Games, auto association complete");
        } else {
            const std::optional<AccountAssociationError> error = co_await Associate(state, games);
            if (error) {
                state.logger.LogDebug("Failed to associate account with Google Play Games during auto association: " +
                                      error->Message);
                if (!error->AlreadyAssociatedAccountId.empty()) {
                    state.logger.LogDebug("Google Play Games is associated with another account (" +
                                          error->AlreadyAssociatedAccountId + "). Consider recovering it.");
                }
                co_return report(std::make_exception_ptr(
                    AutoAssociationException("Failed to associate account with Google Play Games", *error)));
            }
            state.logger.LogInfo("Successfully associated account with Google Play Games during auto association");
        }
        report();
    }
};

PlatformAccountManager::PlatformAccountManager(const Services& services, const std::filesystem::path& storagePath,
                                               PlatformAccountManagerOptions options)
    : state(std::make_shared<State>(services, storagePath)) {
    auto& providers = state->login.providers;
    const PlatformLogger& logger = services.Logger;
    providers[ProviderType::Dummy] = std::make_unique<DummyProvider>(
        std::move(options.AskTester), state->storage.DummyProviderPersistence(state->PlayerId()));
    providers[ProviderType::Facebook] =
        std::make_unique<FacebookProvider>(logger, services.TrackingTransparency, services.Facebook,
                                           options.FacebookLoginPermissions, options.FacebookInitializationHandler);
    providers[ProviderType::GooglePlayGames] = std::make_unique<GooglePlayGamesProvider>(
        logger, GooglePlayGamesTokenExchanger(state->networking, services.Identification.TenantId(), logger));
    providers[ProviderType::SignInWithGoogle] = std::make_unique<UnavailableProvider>(
        ProviderType::SignInWithGoogle, logger,
        "Google Sign-In requires version 6 or later of the game engine and recent Android sign-in libraries");
    for (ProviderType type : {ProviderType::GameCenter, ProviderType::SignInWithApple}) {
        providers[type] = std::make_unique<UnavailableProvider>(type, logger);
    }
    if (!options.GooglePlayGamesOptions.EnableAutoAssociation) return;
    state->subscriptions += state->authenticated.Subscribe(
        [&state = *state, isFirst = true,
         completed = options.GooglePlayGamesOptions.OnAutoAssociationCompleted]() mutable {
            if (std::exchange(isFirst, false)) Recovery::AssociateGooglePlayGames(state, completed);
        });
}

Engine::Task<AccountReply<PlayerInfoFromProvider>> PlatformAccountManager::LoginWithProvider(ProviderType type) {
    return Recovery::LogIn(state, type);
}
Engine::Task<std::optional<AccountAssociationError>> PlatformAccountManager::AssociateAccountWithProvider(
    ProviderType type) {
    return Recovery::Associate(*state, type);
}
Engine::Task<std::optional<AccountDisassociationError>> PlatformAccountManager::DisassociateAccountFromProvider(
    ProviderType type) {
    return Recovery::Disassociate(*state, type);
}
Engine::Task<std::optional<AccountRecoveryError>> PlatformAccountManager::RecoverAccountFromProvider(
    ProviderType type) {
    return Recovery::Recover(*state, type);
}
Engine::Task<std::variant<std::vector<ProviderType>, ProviderAssociationLoadError>>
PlatformAccountManager::LoadAssociatedProviders() {
    return Recovery::Load(*state);
}

bool PlatformAccountManager::Logout(ProviderType type) {
    return state->login.Logout(type);
}
bool PlatformAccountManager::IsLogged(ProviderType type) const {
    return state->login.IsLogged(type);
}
bool PlatformAccountManager::IsAssociated(ProviderType type) const {
    return state->login.IsAssociated(type);
}
bool PlatformAccountManager::IsProviderEnabled(ProviderType type) const {
    return state->login.IsEnabled(type);
}
std::string PlatformAccountManager::GetProviderUserId(ProviderType type) const {
    const auto found = state->login.providers.find(type);
    return found == state->login.providers.end() ? std::string() : found->second->GetUserId();
}
void PlatformAccountManager::SetProvider(ProviderType type, std::unique_ptr<ILoginProvider> provider) {
    state->login.providers[type] = std::move(provider);
}

}  // namespace Harrowen::Platform
