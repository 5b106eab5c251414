#include <gtest/gtest.h>

#include "standins/billing/BuyingGame.h"
#include "support/HttpServer.h"

using namespace Stratolance;

/// The game must not report a failure while the payment can still arrive, or the player would pay again.
TEST(LatePayment, IsKeptForTheServerThatKnowsThePlayer) {
    TemporaryFolder folder;
    LocalServer server({.content = "content"});
    int64_t before = 0;
    {
        BuyingGame game(folder.path, server);
        before = game.Gold();
        Support::HttpServer other;
        other.Answers("/iap", {{.status = 503}, {.status = 503}, {.status = 503}, {.status = 422}});
        const LocalBilling billing({other.Url(""), "key"});
        const auto purchase = game.StartBuying("hard.pack.1");
        const auto run = [&](auto&& until) {
            return Support::StepUntil([&] { game.world.RunFrame(0.05); }, std::forward<decltype(until)>(until));
        };
        ASSERT_TRUE(run([&] { return purchase.Done(); }));
        EXPECT_FALSE(purchase.Result().error);
        EXPECT_TRUE(purchase.Result().deliveredItems.empty());
        // The player can't pay again for a purchase that is on its way.
        const auto again = game.requestors.store->BuyProduct("hard.pack.1", "store");
        Support::RunUntil(game.world, [&] { return again.Done() || game.world.FindFirst<IAPPopup>(); });
        EXPECT_TRUE(again.Done());
        ASSERT_TRUE(run([&] { return other.Requests().size() == 4; }));
        game.RunForAWhile();
    }
    BuyingGame again(folder.path, server);
    Support::RunUntil(again.world, [&] { return again.Gold() > before; });
}
