#include "platform/services/purchases/Purchases.h"

#include <gmock/gmock.h>

#include "support/Await.h"

using namespace Harrowen::Platform;

TEST(Purchases, SellsOnAfterAnAnswerThatCannotBeRead) {
    Engine::World world;
    std::string answer = "pack";
    Engine::Device& device = Engine::Device::Current();
    device.SetClass("BillingManager", [&](std::string_view method, const auto&, const auto&) {
        const auto tell = [&](const char* message, const std::string& text) {
            device.SendMessage("DravoBillingManagerBinding", message, text);
        };
        if (method == "initWithGoogle") tell("onProductsUpdateFinished", "");
        if (method == "buyProduct") tell("onPurchaseSuccess", answer);
        return Engine::Json();
    });
    Purchases purchases({});
    ASSERT_FALSE(Support::Await(world, purchases.Initialize({.productConfigs = {ProductConfiguration{"pack"}}})));
    EXPECT_EQ(Support::Await(world, purchases.Buy({.sku = "pack"})).error->error, PurchaseErrorType::PurchasePending);
    answer = "pack;order;0";
    EXPECT_EQ(Support::Await(world, purchases.Buy({.sku = "pack"}))->orderId, "order");
}

/// As when the player logs in after a link from the checkout's page has started the game.
TEST(Purchases, LeavesAPaymentThatNobodyHeardOfToTheNextPlatform) {
    Engine::World world;
    world.launchUrl = "game://any/stripe/purchases/completed?status=success&sku=pack&transaction_id=t1";
    std::vector<std::string> paid;
    for (const bool listens : {false, true, true}) {
        Purchases purchases({});
        Support::Await(world, purchases.Initialize({.supportedStores = {StoreType::Stripe}}));
        Engine::Subscription listening;
        if (listens) {
            listening =
                purchases.PaymentSucceeded.Subscribe([&](const Purchase& payment) { paid.push_back(payment.orderId); });
        }
        purchases.End();
    }
    EXPECT_THAT(paid, testing::ElementsAre("t1"));
}
