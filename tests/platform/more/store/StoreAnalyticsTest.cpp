/*
 * Checks which message StoreAnalytics builds from a purchase, using a receiver that copies the
 * latest message so that its fields can be read after the call.
 */
#include "platform/more/store/StoreAnalytics.h"

#include <gtest/gtest.h>

#include "protocol/platform/analytics/purchase_info.pb.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Store;

namespace {

struct LastPurchase final : IAnalytics {
    void SendEvent(const std::string&, const AnalyticsParameters&, bool) override {}
    // CopyFrom clears the old contents first, so nothing of an earlier purchase remains. It needs
    // a message of the same type as the event.
    void SendMessage(const google::protobuf::Message& message, bool) override { event.CopyFrom(message); }
    catalog::modules::store::PurchaseInfo event;
};

}  // namespace

TEST(StoreAnalytics, ReportsContentsAndPriceOfAPurchase) {
    auto analytics = std::make_shared<LastPurchase>();
    const StoreAnalytics store(analytics);
    const Content content{{}, {{"gems", 5}}, {{"F1", {{"color", "red"}}}, {"F2"}}};
    store.PurchaseInfo({"jet", "p1", "com.jet", "t1", content, {{"coins", 30}, {"wood", 2}}, 4.99});
    const auto& event = analytics->event;
    EXPECT_EQ(event.content().currencies(0).amount(), 5);
    EXPECT_EQ(event.content().items(0).custom_fields(), R"({"color":"red"})");
    EXPECT_EQ(event.content().items(1).custom_fields(), "null");
    // The price has two currencies, and coins is the one reported.
    EXPECT_EQ(event.currency_cost().currency_type(), "coins");

    store.PurchaseInfo({"jet", "p2"});
    EXPECT_TRUE(event.has_content());
    // The second purchase names no price, so the field is absent rather than zero.
    EXPECT_FALSE(event.has_currency_cost());
    analytics.reset();
    store.PurchaseInfo({"jet", "p3"});  // Analytics was destroyed, so nothing receives this event.
}
