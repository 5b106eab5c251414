/*
 * Follows a player who gets a clan, gems and a medal on one device and recovers the account on
 * another, and checks that wallet, store, clans and billing move to the recovered account. All
 * platforms talk to one local server, which carries the account across. Build() replaces the
 * platform with one that stores its data under the device's name, so a name used again finds what
 * was saved before. It also resets the counters, so they describe the current platform alone.
 */
#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/Support.h"
#include "platform/core/account/WhenAuthenticated.h"
#include "platform/more/MoreServices.h"
#include "platform/more/clans/ClanBuilder.h"
#include "platform/more/clans/ClansCenter.h"
#include "platform/more/store/IStore.h"
#include "platform/more/wallet/Wallet.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

/// A player who has an account with a clan and a wallet on their phone, and recovers it on their tablet.
struct AccountRecoveryTest : testing::Test {
    Engine::World world;
    Stratolance::LocalServices server;
    std::shared_ptr<Support::RememberedAnalytics> analytics;
    std::unique_ptr<HarrowenPlatform> platform;
    /// Number of services that have started.
    int started = 0;
    /// Players for whom the device's billing service was told to sell.
    std::vector<std::string> buyers;

    AccountRecoveryTest() {
        Engine::Device::Of(world).SetClass(
            "BillingManager",
            [this](std::string_view method, const auto& arguments, const Engine::DeviceListener&) -> Engine::Json {
                if (method == "setCustomPlayerId") buyers.push_back(arguments.at(0));
                // Billing finishes within the call that starts it, so the store never has to wait
                // for the list of products.
                if (method == "initWithGoogle") {
                    Engine::Device::Of(world).SendMessage("DravoBillingManagerBinding", "onProductsUpdateFinished", "");
                }
                return method == "getProductsList" ? "Gems;hardpack1;2 €;EUR;2" : Engine::Json();
            });
    }
    // Without logsIn the platform skips the authentication. The old platform is destroyed first,
    // so that it can't add to the counters that are reset next, nor share a storage folder with
    // its successor.
    void Build(const char* device, bool logsIn = true) {
        platform.reset();
        started = 0;
        buyers.clear();
        analytics = std::make_shared<Support::RememberedAnalytics>();
        PlatformServiceHosts hosts;
        for (std::string* host : {&hosts.AuthenticationHost, &hosts.WalletHost, &hosts.StoreHost, &hosts.ClansHost}) {
            *host = server.Url();
        }
        platform =
            HarrowenPlatformBuilder({.ShouldSkipAuthentication = !logsIn})
                .WithServices(MoreServices())
                .WithServiceHosts(hosts)
                .WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1})
                .WithCustomStoragePath(world.Options().data / device)
                .WithAnalytics(analytics)
                .WithWallet({.Initialized = [this](auto* wallet, const auto&) { started += wallet != nullptr; }})
                .WithStore({.StoreInitialized = [this](auto* store, const auto&) { started += store != nullptr; }})
                .WithClans({[this](auto* clans, const auto&) { started += clans != nullptr; }})
                .Build();
        // The provider names the same player on every device, which is how the tablet finds the
        // account made on the phone.
        platform->Account().SetProvider(
            ProviderType::Facebook,
            std::make_unique<FixedProvider>(ProviderType::Facebook, PlayerInfoFromProvider{"me", "token", {}}));
    }
    const OptionalServices& Services() const { return platform->Services(); }
    // Wallet, store and clans add one each. After a recovery the count may go beyond three, hence
    // the comparison with >=.
    void WaitForStarts() {
        Support::RunUntil(world, [this] { return started >= 3; });
    }
    /// Returns the id of the account.
    std::string PlayOnPhone() {
        Build("phone");
        WaitForStarts();
        // Here a false result is the good one, unlike in the calls below.
        EXPECT_FALSE(Support::Await(world, platform->Account().AssociateAccountWithProvider(ProviderType::Facebook)));
        EXPECT_TRUE(
            Support::Await(world, Services().Clans->CreateClan(Clans::ClanBuilder("Wolves").Build())).IsSuccessful());
        // The purchase leaves the 10 gems alone, and the recovery test later looks for exactly
        // this amount.
        EXPECT_TRUE(Support::Await(world, Services().Wallet->CheatFunds({"test", {{"gems", 10}, {"coins", 500}}})));
        EXPECT_TRUE(Support::Await(world, Services().Store->Buy({.ProductId = "medal"})));
        return platform->Account().Account()->Id;
    }
    /// Starts a device on which the player has another account, and waits until they are logged in, or only starts to
    /// log them in.
    void PlayOnTablet(bool isLoggedIn) {
        Build(isLoggedIn ? "tablet" : "slow tablet");
        WaitForStarts();
        // The first build has logged in and saved an account of its own. This one is returned
        // right after its start, with the login still open.
        if (!isLoggedIn) Build("slow tablet");
    }
    void Recover(bool isLoggingIn = false) {
        PlatformAccountManager& accounts = platform->Account();
        const auto recovering = accounts.RecoverAccountFromProvider(ProviderType::Facebook);
        // Asks for another login before every frame if wanted, so that the recovery overlaps with
        // one all the way. The very short frames let it pass through its steps one by one.
        const auto step = [&] {
            if (isLoggingIn) accounts.Authenticate();  // never ends before the recovery
            world.RunFrame(0.001);
        };
        ASSERT_TRUE(Support::StepUntil(step, [&] { return recovering.Done(); }));
        EXPECT_FALSE(recovering.Result());
    }
};

}  // namespace

TEST_F(AccountRecoveryTest, AllServicesBelongToTheRecoveredAccount) {
    const std::string account = PlayOnPhone();
    for (const bool isLoggedIn : {true, false}) {
        SCOPED_TRACE(isLoggedIn);
        PlayOnTablet(isLoggedIn);
        Recover(!isLoggedIn);
        // On the tablet that was logged in, three services have already started and this returns
        // at once. It matters for the slow one, whose count was reset by its last build.
        WaitForStarts();
        // Each service catches up in its own time, so wait until all of them show the data from
        // the phone.
        Support::RunUntil(world, [&] {
            return Services().Clans->IsInitialized() &&
                   Services().Store->GetStoreContent().Find("medal")->Supply == 2 &&
                   Services().Wallet->GetWalletBalance(true).Result()->AmountOf("gems") == 10;
        });
        EXPECT_EQ(Services().Clans->Player().GetOwnedClans().size(), 1u);
        // Billing may have been told of the tablet's own account before, so only the last buyer
        // counts.
        EXPECT_EQ(buyers.back(), account);
        EXPECT_EQ(analytics->events["purchases:FlowStart_InitializationStarted"].size(), 1u);
        // A tablet that was logged in syncs its clans once for its own account and once for the
        // recovered one. If the login was still open, only the recovered account is synced.
        EXPECT_EQ(analytics->events["Clans:PlayerSyncSucceeded"].size(), isLoggedIn ? 2u : 1u);
    }
}

TEST_F(AccountRecoveryTest, PurchasesBelongToItEvenWithoutALogin) {
    const std::string account = PlayOnPhone();
    PlayOnTablet(true);
    // The folder already holds the tablet's own account, but nobody is logged in when the recovery
    // begins.
    Build("tablet", false);
    Recover();
    // Exactly one buyer: the tablet's own account must not reach billing at all.
    EXPECT_THAT(buyers, testing::ElementsAre(account));
}

TEST_F(AccountRecoveryTest, ServicesStartOnceForEachPlayer) {
    PlayOnPhone();
    for (const bool isLoggedIn : {true, false}) {
        for (const bool logsInAgain : {false, true}) {
            SCOPED_TRACE(testing::Message() << isLoggedIn << logsInAgain);
            PlayOnTablet(isLoggedIn);
            PlatformAccountManager& accounts = platform->Account();
            // Asks for one more login from within the first update. The exchange clears the flag
            // before that login starts, so its own update can't ask for the next and go on
            // forever.
            const auto observer =
                accounts.OnCurrentPlayerAccountUpdated().Subscribe([&, again = logsInAgain](const auto&) mutable {
                    if (std::exchange(again, false)) accounts.Authenticate();
                });
            std::vector<AuthenticationStatus> statuses;
            Engine::Subscriptions starting;
            AtEachPlayer(accounts, starting, [&] { statuses.push_back(accounts.Status()); });
            Recover(!isLoggedIn);
            // Lets a login that was requested during the recovery come to its end, so that a
            // second start caused by it would be seen below.
            Support::Await(world, accounts.LoggedInAccount());
            // However many logins overlap with the recovery, the callback runs once, and not
            // before the status is Authenticated.
            EXPECT_THAT(statuses, testing::ElementsAre(AuthenticationStatus::Authenticated));
        }
    }
}

TEST_F(AccountRecoveryTest, AnObserverMayEndThePlatform) {
    PlayOnPhone();
    PlayOnTablet(true);
    PlatformAccountManager& accounts = platform->Account();
    // Destroys the platform from within a notification of its own account manager. The reference
    // accounts is invalid from then on, so nothing after the wait may use it.
    const auto observer = accounts.OnCurrentPlayerAccountUpdated().Subscribe([this](const auto&) { platform.reset(); });
    Engine::Subscriptions starting;  // of a service that the game keeps
    bool hasStarted = false;
    // These subscriptions outlive the platform, and the callback must not run for an account
    // manager that is gone.
    AtEachPlayer(accounts, starting, [&] { hasStarted = true; });
    // The task isn't awaited, because the platform ends while the recovery is still under way.
    accounts.RecoverAccountFromProvider(ProviderType::Facebook);
    Support::RunUntil(world, [this] { return !platform; });
    EXPECT_FALSE(hasStarted);
}
