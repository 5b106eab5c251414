#include "platform/services/purchases/PurchasesAnalytics.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "libs/analytics/SentEvents.h"

using namespace Harrowen::Platform;

namespace {

std::vector<Product> Sold() {
    return {{.sku = "pack", .price = "4,99 €", .currencyCode = "EUR"}};
}

TEST(PurchasesAnalytics, RemembersACheckoutUntilItEnds) {
    Engine::World world;
    Support::SentEvents events;
    {
        PurchasesAnalytics analytics(Sold);
        analytics.OnPurchaseStarted("pack", "android", "t1", StoreType::Stripe, "");
        analytics.OnPurchaseStarted("other", "elsewhere", "t1", StoreType::Stripe, "");
        EXPECT_EQ(events.all.back().parameters.at("purchaseLocation"), "android");
        analytics.OnPurchaseCanceled("t1");
    }
    // The payment is confirmed in the next run of the game.
    PurchasesAnalytics analytics;
    analytics.OnPaymentSucceeded("pack", "t1", 1234, StoreType::Stripe);
    auto& paid = events.all.back();
    EXPECT_EQ(paid.id, "purchases:PreValidation_PaymentSucceeded");
    EXPECT_EQ(paid.parameters.at("price"), "4,99 €");
    EXPECT_EQ(paid.parameters.at("localCurrency"), "EUR");
    EXPECT_EQ(paid.parameters.at("transactionDate"), "1234");
    analytics.OnPurchaseSucceeded("t1");
    EXPECT_EQ(events.all.back().parameters.at("productId"), "pack");
    analytics.OnPurchaseFailed("t1", {PurchaseErrorType::PaymentFailed, "too late"});
    EXPECT_EQ(events.all.back().parameters,
              (Dravo::AnalyticsParameters{{"errorCode", "6"}, {"errorReason", "too late"}}));
}

TEST(PurchasesAnalytics, StartsEmptyIfItsDataIsDamaged) {
    Engine::World world;
    world.GetPreferences().SetString("PURCHASES_SDK_STRIPE_BUY_FLOW_DATA_KEY", "{damaged");
    PurchasesAnalytics analytics;
    EXPECT_EQ(world.GetPreferences().GetString("PURCHASES_SDK_STRIPE_BUY_FLOW_DATA_KEY"), "{}");
}

}  // namespace
