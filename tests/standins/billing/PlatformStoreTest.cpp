/*
 * Buys from the platform's store while local services and a local billing answer for the real
 * ones, and follows the purchases into the wallet. Gems are paid for in the payment dialog, coins
 * with the gems.
 */
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/more/MoreServices.h"
#include "platform/more/store/IStore.h"
#include "platform/more/wallet/Wallet.h"
#include "standins/billing/LocalBilling.h"
#include "standins/platform/more/LocalServices.h"
#include "store/fakes/IAPPopup.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using Harrowen::Store::Fakes::IAPPopup;

/// The platform works with all of its local replacements together, without the game.
TEST(PlatformStoreBillingTest, SellsThroughTheLocalServices) {
    Engine::World world({.content = "content"});
    const std::filesystem::path& folder = world.Options().data;
    // The services and LocalBilling get the same key. The file is there before the services start.
    Engine::ReplaceFile(folder / "store.json", R"({"billingKey": "billing:key"})");
    const Stratolance::LocalServices services(folder / "services.json");
    const Stratolance::LocalBilling billing({services.Url(), "billing:key"});
    PlatformServiceHosts hosts;
    hosts.AuthenticationHost = hosts.StoreHost = hosts.WalletHost = services.Url();
    // Stays null until the callback hands over the store. It is declared before the platform, so
    // it outlives the callback that writes to it.
    Store::IStore* store = nullptr;
    const auto platform =
        HarrowenPlatformBuilder({})
            .WithServices(MoreServices())
            .WithServiceHosts(hosts)
            .WithAnalytics(AnalyticsOptions())
            .WithWallet()
            .WithStore({.StoreInitialized = [&store](Store::IStore* started, const auto&) { store = started; }})
            .Build();
    Support::RunUntil(world, [&] { return store != nullptr; });
    // The refused purchase must not add any gems, so the 50 below come from the paid one alone.
    for (const bool pays : {false, true}) {
        const auto buying = store->Buy({"gems", {}, {}});
        Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
        world.FindFirst<IAPPopup>()->Answer(pays);
        EXPECT_EQ(bool(Support::Await(world, buying)), pays);
    }
    const auto owns = [&](const char* currency, int64_t amount) {
        const auto balance = platform->Services().Wallet->GetWalletBalance(true).Result();
        return balance->AmountOf(currency) == amount;
    };
    Support::RunUntil(world, [&] { return owns("gems", 50); });
    EXPECT_TRUE(Support::Await(world, store->Buy({"coins", {}, {}})));
    // The coins took 10 of the 50 gems, which leaves 40, and no payment dialog had to be answered.
    Support::RunUntil(world, [&] { return owns("gems", 40) && owns("coins", 1200); });
}
