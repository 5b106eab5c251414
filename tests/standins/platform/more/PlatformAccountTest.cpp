/*
 * Exercises account login, linking, recovery, switching and provider sign-in on whole platforms,
 * whose replies arrive while the tests run frames of one world. A platform's data folder stands
 * for a device: building again with the same name is a restart, and another name is a new device.
 * Most tests go through Build and LogIn, then choose a user with SignInAs before they call Link or
 * Recover, since both use the Facebook provider set at that moment. Two tests configure their own
 * platforms, one of them against a scripted HTTP server to control when answers come.
 */
#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/Support.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"
#include "support/HttpServer.h"

using namespace Harrowen::Platform;

namespace {

/// Starts the platform several times, each device with a data folder of its own. The services run in the same world.
struct PlatformAccountTest : testing::Test {
    Engine::World world;
    Stratolance::LocalServices services;
    // Shared by all platforms that Build makes, so events recorded before a restart can still be
    // counted after it.
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();

    // The device name only selects the folder below the world's data folder. Building "phone"
    // twice therefore finds what the first platform stored there, while "tablet" starts with
    // nothing.
    std::unique_ptr<HarrowenPlatform> Build(const std::string& device = "phone") const {
        PlatformServiceHosts hosts;
        hosts.AuthenticationHost = services.Url();
        return HarrowenPlatformBuilder({})
            .WithServiceHosts(hosts)
            .WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1})
            .WithCustomStoragePath(world.Options().data / device)
            .WithAnalytics(analytics)
            .Build();
    }
    // Waits only until the login is no longer running, so a failed login returns too. Without an
    // account the result is an empty PlayerAccount, which is why tests check the token or the id.
    PlayerAccount LogIn(HarrowenPlatform& platform) {
        Support::RunUntil(world, [&] { return platform.Account().Status() != AuthenticationStatus::Authenticating; });
        return platform.Account().Account().value_or(PlayerAccount());
    }
    /// Makes the platform sign in as this user. The same user can sign in on several devices.
    static void SignInAs(HarrowenPlatform& platform, const std::string& user) {
        // The token depends on the user alone, so "me" has the same one on each device. Plus and
        // ampersand have a meaning of their own in URL-encoded text, so a token with them would
        // change wherever such text is built without escaping.
        platform.Account().SetProvider(ProviderType::Facebook,
                                       std::make_unique<FixedProvider>(
                                           ProviderType::Facebook, PlayerInfoFromProvider{user, "token+&" + user, {}}));
    }
    // An empty result means that the link was made. Otherwise the error can name the account that
    // already owns the provider's user.
    std::optional<AccountAssociationError> Link(HarrowenPlatform& platform) {
        return Support::Await(world, platform.Account().AssociateAccountWithProvider(ProviderType::Facebook));
    }
    std::optional<AccountRecoveryError> Recover(HarrowenPlatform& platform) {
        return Support::Await(world, platform.Account().RecoverAccountFromProvider(ProviderType::Facebook));
    }
};

}  // namespace

TEST_F(PlatformAccountTest, KeepsItsAccountBetweenStarts) {
    auto platform = Build();
    const PlayerAccount made = LogIn(*platform);
    // Must hold before the comparisons below mean anything, because two failed logins would return
    // equal, empty accounts.
    EXPECT_FALSE(made.SecurityToken.empty());
    // Assigning the new platform directly would build it while the old one still lives, with both
    // using the same folder.
    platform.reset();
    platform = Build();
    const PlayerAccount known = LogIn(*platform);
    EXPECT_EQ(known.Id, made.Id);
    EXPECT_EQ(known.SecurityToken, made.SecurityToken);
}

TEST_F(PlatformAccountTest, KeepsTheTokenOfALateAnswer) {
    // Destroys the platform without waiting for its login. The frames that follow let the services
    // carry on while no platform exists, and the next start must still get a token.
    Build().reset();
    for (int i = 0; i < 50; ++i) world.RunFrame(0.01);
    auto platform = Build();
    EXPECT_FALSE(LogIn(*platform).SecurityToken.empty());
}

/// The store and the wallet, for example, start when a login has ended.
TEST_F(PlatformAccountTest, LogsInEvenIfTheGamesCallbackThrows) {
    const auto platform = Build();
    LogIn(*platform);
    // The first login has already ended, so this second one alone meets the exception. It must
    // still reach the authenticated state and hand out its account.
    platform->Account().Authenticate([](auto&) { throw std::runtime_error("This game has a fault"); });
    Support::RunUntil(world, [&] { return platform->Account().Status() == AuthenticationStatus::Authenticated; });
    EXPECT_TRUE(Support::Await(world, platform->Account().LoggedInAccount()));
}

TEST_F(PlatformAccountTest, FindsALinkedAccountAgainOnAnotherDevice) {
    auto platform = Build();
    const PlayerAccount first = LogIn(*platform);
    SignInAs(*platform, "me");
    // Nobody has linked "me" yet, so there is no account to recover.
    EXPECT_EQ(Recover(*platform)->ErrorType, AccountRecoveryErrorType::NoAccountFound);
    EXPECT_FALSE(Link(*platform));
    EXPECT_FALSE(Link(*platform));  // linking again changes nothing
    EXPECT_TRUE(platform->Account().IsAssociated(ProviderType::Facebook));
    // The reference stays in use after the platform is replaced, since the fixture owns the
    // analytics.
    auto& changes = analytics->events["ChangeAccountId"];
    // Stops the test if it fails, because the next line reads an element.
    ASSERT_EQ(changes.size(), 2u);
    EXPECT_EQ(changes[0]["isNewAccountCreation"], "true");

    platform.reset();
    platform = Build("tablet");
    const PlayerAccount second = LogIn(*platform);
    EXPECT_NE(second.Id, first.Id);
    SignInAs(*platform, "me");
    // "me" belongs to the phone's account by now. The link is refused, and the error names that
    // owner, whose account the next line recovers.
    EXPECT_EQ(Link(*platform)->AlreadyAssociatedAccountId, first.Id);
    EXPECT_FALSE(Recover(*platform));
    EXPECT_EQ(platform->Identification().Player().AccountId(), first.Id);
    // The phone left two events, so the third, at index 2, must be the tablet's move away from its
    // own account. It is awaited because it may be recorded after the recovery has returned.
    Support::RunUntil(world, [&] { return changes.size() == 3; });
    EXPECT_EQ(changes[2]["oldAccountId"], second.Id);
    EXPECT_EQ(changes[2]["isEphemeralAccountIdDiscard"], "true");
    EXPECT_EQ(changes[2]["canDetermineIfOldAccountIdIsEphemeral"], "true");

    platform.reset();
    platform = Build("tablet");
    // The recovery must have been stored in the tablet's folder, or this start would return to the
    // second account.
    EXPECT_EQ(LogIn(*platform).Id, first.Id);
    EXPECT_EQ(platform->Account().Status(), AuthenticationStatus::Authenticated);
    auto load = platform->Account().LoadAssociatedProviders();
    EXPECT_THAT(std::get<0>(Support::Await(world, load)), testing::ElementsAre(ProviderType::Facebook));
    // Starts before SignInAs, so it uses the provider that was set at the time. Setting another
    // one afterwards doesn't rescue it.
    auto unlink = platform->Account().DisassociateAccountFromProvider(ProviderType::Facebook);
    SignInAs(*platform, "me");
    EXPECT_TRUE(Support::Await(world, unlink).has_value());  // the provider that the game ships can't sign in here
    unlink = platform->Account().DisassociateAccountFromProvider(ProviderType::Facebook);
    SignInAs(*platform, "me");  // replaces the provider before the service has answered
    EXPECT_FALSE(Support::Await(world, unlink));
    EXPECT_EQ(Recover(*platform)->ErrorType, AccountRecoveryErrorType::NoAccountFound);
}

TEST_F(PlatformAccountTest, SwitchesAccountsAndStaysWithTheOldOneAfterAFailure) {
    auto platform = Build();
    const PlayerAccount first = LogIn(*platform);
    platform.reset();
    platform = Build("tablet");
    const PlayerAccount second = LogIn(*platform);
    PlatformAccountManager& accounts = platform->Account();
    std::string heard;
    // Returns the new account's id after a success and the error code as text after a failure. The
    // text is cleared first, so that the wait can't end with the result of an earlier switch.
    auto switchTo = [&](const std::string& id, const std::string& token = {}) {
        heard.clear();
        accounts.SwitchAccount(id, token, [&](const PlatformAuthenticationResult& result) {
            heard = result.Player ? result.Player->AccountId() : std::to_string(result.Error->Code);
            // The callback runs before the status settles. After a success it isn't Authenticated
            // yet, and after a failure it still is, even for the wrong token that leaves the
            // platform Unauthenticated a moment later.
            EXPECT_EQ(accounts.Status() == AuthenticationStatus::Authenticated, result.Error.has_value());
        });
        Support::RunUntil(world, [&] { return !heard.empty(); });
        return heard;
    };
    EXPECT_EQ(switchTo("bob"), "400") << "the next start would replace an account with this id";
    EXPECT_EQ(accounts.Account()->Id, second.Id);
    EXPECT_EQ(switchTo(first.Id, "guess"), "401");
    EXPECT_EQ(accounts.Status(), AuthenticationStatus::Unauthenticated);
    EXPECT_EQ(accounts.Account()->Id, second.Id);
    // The refused token ended the session but kept the second account, so the platform logs in to
    // it again before the next switch.
    accounts.CreateOrAuthenticate();
    LogIn(*platform);

    EXPECT_EQ(switchTo(first.Id, first.SecurityToken), first.Id);
    EXPECT_EQ(accounts.Status(), AuthenticationStatus::Authenticated);
    EXPECT_EQ(switchTo(second.Id), second.Id);  // its token is known on this device
    EXPECT_EQ(accounts.Account()->SecurityToken, second.SecurityToken);
}

TEST_F(PlatformAccountTest, ASwitchReplacesTheFirstLoginThatStillRuns) {
    const std::string other = "0b54e1a6-6d0f-4b8e-9a3c-2f8a4f1d7c11";
    const auto accountOf = [](const std::string& id) { return R"({"account": {"id": ")" + id + "\"}}"; };
    // The delayed first login ends once with a success and once with an error. Neither may
    // displace the account that was switched to in the meantime.
    for (int status : {200, 503}) {
        Support::HttpServer slow;
        // Returns the id that the client sent, half a second late, so the first login is still
        // running when the switch begins.
        slow.Handle("/accounts", [&](const Support::HttpRequest& request) {
            const std::string id = Engine::ParseJson(request.body)["id"].get<std::string>();
            return Support::HttpAnswer{
                .status = status, .body = accountOf(id), .delay = std::chrono::milliseconds(500)};
        });
        // The server matches whole paths, so this one isn't caught by the handler above and is
        // answered without delay.
        slow.Answer("/accounts/" + other, {.body = accountOf(other)});
        PlatformServiceHosts hosts;
        hosts.AuthenticationHost = slow.Url("");
        // Declared before the platform, whose handler refers to it, and so destroyed after it.
        bool firstHasEnded = false;
        const auto platform = HarrowenPlatformBuilder({})
                                  .WithServiceHosts(hosts)
                                  .WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1})
                                  .WithCustomStoragePath(world.Options().data / std::to_string(status))
                                  .WithAuthenticationResultHandler([&](auto&&...) { firstHasEnded = true; })
                                  .Build();
        PlatformAccountManager& accounts = platform->Account();
        accounts.SwitchAccount(other, "token");
        EXPECT_EQ(Support::Await(world, accounts.LoggedInAccount())->Id, other);
        // Without this wait the checks could pass before the late answer had a chance to do harm.
        Support::RunUntil(world, [&] { return firstHasEnded; });
        EXPECT_EQ(accounts.Account()->Id, other) << status;
        EXPECT_EQ(accounts.Status(), AuthenticationStatus::Authenticated) << status;
    }
}

TEST_F(PlatformAccountTest, ARecoveryDuringTheLoginStartsTheServices) {
    auto platform = Build();
    const PlayerAccount first = LogIn(*platform);
    SignInAs(*platform, "me");
    EXPECT_FALSE(Link(*platform));
    platform.reset();
    platform = Build("tablet");
    // Gives the tablet a stored account of its own, so that the recovery below has to replace a
    // known account.
    LogIn(*platform);
    platform.reset();

    platform = Build("tablet");
    PlatformAccountManager& accounts = platform->Account();
    int logins = 0;
    // When the event fires, the player must already be the recovered one, as listeners may read
    // the id at once.
    const auto counting = accounts.OnAuthenticated().Subscribe([&] {
        ++logins;
        EXPECT_EQ(platform->Identification().Player().AccountId(), first.Id);
    });
    SignInAs(*platform, "me");
    const auto recovering = accounts.RecoverAccountFromProvider(ProviderType::Facebook);
    // Starts the login anew before each frame, so only the recovery can bring the platform to an
    // authenticated state.
    const auto logInAnew = [&] {
        accounts.Authenticate();  // never ends before the recovery
        world.RunFrame(0.001);
    };
    ASSERT_TRUE(Support::StepUntil(logInAnew, [&] { return recovering.Done(); }));
    Support::RunUntil(world, [&] { return logins > 0; });
    // Many logins were started, but listeners must hear of a single one.
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(accounts.Account()->Id, first.Id);
}

TEST_F(PlatformAccountTest, SignsInWithTheGamesServiceOfADeviceThatHasOne) {
    auto platform = Build();
    LogIn(*platform);
    auto logIn = [&] {
        return Support::Await(world, platform->Account().LoginWithProvider(ProviderType::GooglePlayGames));
    };
    EXPECT_EQ(std::get<PlatformAccountError>(logIn()).Message, "GooglePlayGames not available for current platform.");

    std::string status = "Canceled";
    // Stands in for the device's sign-in class. It reads the status by reference, so the test can
    // change the outcome later without setting the class again.
    Engine::Device::Of(world).SetClass(
        "PlayGamesPlatform", [&](std::string_view method, const auto&, const Engine::DeviceListener& listener) {
            if (method == "manuallyAuthenticate") listener("onSignIn", {status});
            if (method == "requestServerSideAccess") listener("onAccess", {"code of ace"});
            if (method == "getUserId") return Engine::Json("ace");
            return Engine::Json();
        });
    EXPECT_EQ(std::get<PlatformAccountError>(logIn()).Message, "GooglePlayGames: Failed to log in. Canceled");
    status = "Success";
    const auto player = std::get<PlayerInfoFromProvider>(logIn());
    EXPECT_EQ(player.id, "ace");
    EXPECT_FALSE(player.token.empty() || player.accessToken.empty());

    // The result arrives even if the platform is destroyed during the sign-in.
    const auto late = platform->Account().LoginWithProvider(ProviderType::GooglePlayGames);
    // The task is held by the test, so it outlives the platform and must still yield the same
    // token.
    platform.reset();
    EXPECT_EQ(std::get<PlayerInfoFromProvider>(Support::Await(world, late)).token, player.token);
}

TEST_F(PlatformAccountTest, LinksTheGamesServiceAutomatically) {
    // Reports a user who is signed in already, so linking needs no manual sign-in.
    Engine::Device::Of(world).SetClass(
        "PlayGamesPlatform", [](std::string_view method, const auto&, const Engine::DeviceListener& listener) {
            if (method == "requestServerSideAccess") listener("onAccess", {"code of ace"});
            if (method == "getUserId") return Engine::Json("ace");
            return method == "isAuthenticated" ? Engine::Json(true) : Engine::Json();
        });
    // Also tells the rounds apart: it is empty on the phone, where linking must succeed, and holds
    // the phone's account id on the tablet, where linking must fail.
    std::string first;
    for (const char* device : {"phone", "tablet"}) {
        std::optional<Result<>> linked;
        PlatformAccountManagerOptions options;
        options.GooglePlayGamesOptions = {true, [&](const Result<>& result) { linked = result; }};
        PlatformServiceHosts hosts;
        hosts.AuthenticationHost = services.Url();
        auto platform = HarrowenPlatformBuilder({})
                            .WithServiceHosts(hosts)
                            .WithCustomStoragePath(world.Options().data / device)
                            .WithAccountManagerOptions(options)
                            .Build();
        Support::RunUntil(world, [&] { return linked.has_value(); });
        EXPECT_EQ(linked->IsSuccessful(), first.empty());
        EXPECT_EQ(platform->Account().IsAssociated(ProviderType::GooglePlayGames), first.empty());
        if (first.empty()) {
            first = platform->Account().Account()->Id;
            continue;
        }
        // Rethrowing gives access to the concrete type. An exception of another type leaves the
        // test and fails it.
        try {
            std::rethrow_exception(linked->Exception());
        } catch (const AutoAssociationException& failure) {
            EXPECT_EQ(failure.AssociationError->AlreadyAssociatedAccountId, first);
        }
    }
}
