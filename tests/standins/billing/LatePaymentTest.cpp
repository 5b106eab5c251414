#include "standins/billing/BuyingGame.h"
#include "support/HttpServer.h"

using namespace Stratolance;

/// Whoever reads that the purchase has failed pays again.
TEST(LatePayment, IsThankedForAndKeptForTheServerThatKnowsThePlayer) {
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
        ASSERT_TRUE(Support::StepUntil([&] { game.world.RunFrame(0.05); },
                                       [&] { return purchase.Done() && other.Requests().size() == 4; }));
        EXPECT_FALSE(purchase.Result().error);
        EXPECT_TRUE(purchase.Result().deliveredItems.empty());
        game.RunForAWhile();
    }
    BuyingGame again(folder.path, server);
    Support::RunUntil(again.world, [&] { return again.Gold() > before; });
}
