/*
 * Drives purchases against an imitated native store class, which answers by sending messages back
 * to the binding's name. The tests cover what happens around the normal course: unusable answers,
 * failed and repeated starts, a store that stays silent and a payment that nobody listens for. In
 * each case the player must be able to buy again, and a payment must be reported exactly once.
 */
#include "platform/services/purchases/Purchases.h"

#include <gmock/gmock.h>

#include "platform/core/Support.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

TEST(Purchases, ContinuesAfterAnInvalidAnswer) {
    Engine::World world;
    std::string answer = "pack";
    Engine::Device& device = Engine::Device::Current();
    // The store answers from inside the call, before the calling method has returned, so an answer
    // has to be expected that early.
    device.SetClass("BillingManager", [&](std::string_view method, const auto&, const auto&) {
        const auto tell = [&](const char* message, const std::string& text) {
            device.SendMessage("DravoBillingManagerBinding", message, text);
        };
        if (method == "initWithGoogle") tell("onProductsUpdateFinished", "");
        if (method == "buyProduct") tell("onPurchaseSuccess", answer);
        return Engine::Json();
    });
    Purchases purchases({}, Support::QuietLogger());
    ASSERT_FALSE(Support::Await(world, purchases.Initialize({.productConfigs = {ProductConfiguration{"pack"}}})));
    // The answer has no order id, so the purchase is reported as pending. It must also be
    // finished, or the next one couldn't start.
    EXPECT_EQ(Support::Await(world, purchases.Buy({.sku = "pack"})).error->error, PurchaseErrorType::PurchasePending);
    answer = "pack;order;0";
    EXPECT_EQ(Support::Await(world, purchases.Buy({.sku = "pack"}))->orderId, "order");
}

TEST(Purchases, ReportHowTheyStarted) {
    Engine::World world;
    std::vector<std::string> heard;
    const PurchasesOptions options{.PurchasesInitialized = [&](const std::optional<PurchaseError>& error) {
        heard.emplace_back(error ? Engine::EnumName(error->error) : "started");
    }};
    Purchases purchases({}, Support::QuietLogger());
    // The store's class isn't set yet, so this start fails. The same object can be initialized
    // again once the class is there, and a further attempt reports an error of its own instead of
    // starting twice.
    Support::Await(world, purchases.Initialize(options));
    Engine::Device& device = Engine::Device::Current();
    device.SetClass("BillingManager", [&](std::string_view method, const auto&, const auto&) {
        if (method == "initWithGoogle")
            device.SendMessage("DravoBillingManagerBinding", "onProductsUpdateFinished", "");
        return Engine::Json();
    });
    for (int i = 0; i < 2; ++i) Support::Await(world, purchases.Initialize(options));
    EXPECT_THAT(heard, testing::ElementsAre("FailedToInitialize", "started", "AlreadyInitialized"));
}

/// The player can continue, and a payment that arrives later isn't lost.
TEST(Purchases, ContinuesIfTheStoreNeverAnswers) {
    Engine::World world;
    Engine::Device& device = Engine::Device::Current();
    const auto tell = [&](const char* message, const std::string& text) {
        device.SendMessage("DravoBillingManagerBinding", message, text);
        world.RunFor(0.1);
    };
    device.SetClass("BillingManager", [&](std::string_view method, const auto&, const auto&) {
        if (method == "initWithGoogle")
            device.SendMessage("DravoBillingManagerBinding", "onProductsUpdateFinished", "");
        if (method == "buyProduct") world.OnFocus(false);  // The store's page covers the game at once.
        return Engine::Json();
    });
    Purchases purchases({}, Support::QuietLogger());
    ASSERT_FALSE(Support::Await(world, purchases.Initialize({.productConfigs = {ProductConfiguration{"pack"}}})));
    std::vector<std::string> late;
    const auto hearing =
        purchases.PendingPurchaseSucceeded.Subscribe([&](const Purchase& paid) { late.push_back(paid.orderId); });

    const auto silent = purchases.Buy({.sku = "pack"});
    // Time doesn't count against the store while its page covers the game, so even 200 seconds
    // don't end the purchase.
    world.RunFor(200);  // The player looks for their card.
    EXPECT_FALSE(silent.Done());
    world.OnFocus(true);
    // The waiting begins when the player returns: after 20 seconds the store may still answer, and
    // by 60 seconds the purchase has been given up.
    world.RunFor(20);
    EXPECT_FALSE(silent.Done());
    world.RunFor(40);
    ASSERT_TRUE(silent.Done());
    EXPECT_EQ(silent.Result().error->error, PurchaseErrorType::NoAnswer);
    // No purchase is waiting for this answer anymore, so it is reported through the signal for
    // pending purchases.
    tell("onPurchaseSuccess", "pack;first;0");
    EXPECT_THAT(late, testing::ElementsAre("first"));

    const auto next = purchases.Buy({.sku = "pack"});
    tell("onPurchaseSuccess", "pack;second;0");
    ASSERT_TRUE(next.Done());
    EXPECT_EQ(next.Result()->orderId, "second");
    // The second payment was given to the purchase that waited for it and must not be reported
    // through the signal as well.
    EXPECT_EQ(late.size(), 1u);
}

/// A link from the checkout page has started the game, and the player logs in only afterwards.
TEST(Purchases, LeavesAnUnclaimedPaymentToTheNextPlatform) {
    Engine::World world;
    world.launchUrl = "game://any/stripe/purchases/completed?status=success&sku=pack&transaction_id=t1";
    std::vector<std::string> paid;
    // The first round has no listener and must leave the payment alone, the second receives it,
    // and the third shows that it isn't delivered again.
    for (const bool listens : {false, true, true}) {
        Purchases purchases({}, Support::QuietLogger());
        Support::Await(world, purchases.Initialize({.supportedStores = {StoreType::Stripe}}));
        Engine::Subscription listening;
        if (listens) {
            // The listener is added only after Initialize has finished, and no frame runs
            // afterwards. The payment therefore has to be kept until someone subscribes.
            listening =
                purchases.PaymentSucceeded.Subscribe([&](const Purchase& payment) { paid.push_back(payment.orderId); });
        }
        purchases.End();
    }
    EXPECT_THAT(paid, testing::ElementsAre("t1"));
}
