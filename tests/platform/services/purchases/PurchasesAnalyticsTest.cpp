/*
 * Follows a checkout through the analytics events it sends, including a payment that is confirmed
 * only after the game has been restarted. What is known about the checkout is kept in the world's
 * preferences, so a second object in the same world can continue where the first one stopped.
 */
#include "platform/services/purchases/PurchasesAnalytics.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform;

namespace {

std::vector<Product> Sold() {
    return {{.sku = "pack", .price = "4,99 €", .currencyCode = "EUR"}};
}

TEST(PurchasesAnalytics, RemembersACheckoutUntilItEnds) {
    Engine::World world;
    const auto sent = std::make_shared<Support::RememberedAnalytics>();
    {
        PurchasesAnalytics analytics(sent, Sold);
        analytics.OnPurchaseStarted("pack", "android", "t1", StoreType::Stripe, "");
        // The same transaction is started again from another place. Its event still names the
        // first place, "android", because the remembered data isn't replaced.
        analytics.OnPurchaseStarted("other", "elsewhere", "t1", StoreType::Stripe, "");
        EXPECT_EQ(sent->events["purchases:FlowStart_PurchaseStarted"].at(1).at("purchaseLocation"), "android");
        // Canceling doesn't forget the checkout, since the payment may still be confirmed later.
        analytics.OnPurchaseCanceled("t1");
    }
    // The payment is confirmed in the next run of the game.
    PurchasesAnalytics analytics(sent);
    analytics.OnPaymentSucceeded("pack", "t1", 1234, StoreType::Stripe);
    const auto& paid = sent->events["purchases:PreValidation_PaymentSucceeded"].at(0);
    EXPECT_EQ(paid.at("price"), "4,99 €");
    EXPECT_EQ(paid.at("localCurrency"), "EUR");
    EXPECT_EQ(paid.at("transactionDate"), "1234");
    analytics.OnPurchaseSucceeded("t1");
    EXPECT_EQ(sent->events["purchases:FlowEnd_PurchaseSucceeded"].at(0).at("productId"), "pack");
    analytics.OnPurchaseFailed("t1", {PurchaseErrorType::PaymentFailed, "too late"});
    // The success before has ended the checkout and removed its data, so the late failure carries
    // only the error and no product.
    EXPECT_EQ(sent->events["purchases:FlowEnd_PurchaseFailed"].at(0),
              (AnalyticsParameters{{"errorCode", "6"}, {"errorReason", "too late"}}));
}

TEST(PurchasesAnalytics, StartsEmptyIfItsDataIsDamaged) {
    Engine::World world;
    world.GetPreferences().SetString("PURCHASES_SDK_STRIPE_BUY_FLOW_DATA_KEY", "{damaged");
    PurchasesAnalytics analytics({});
    // The unreadable text is replaced when the object is created, so it can't cause trouble in the
    // next run.
    EXPECT_EQ(world.GetPreferences().GetString("PURCHASES_SDK_STRIPE_BUY_FLOW_DATA_KEY"), "{}");
}

}  // namespace
