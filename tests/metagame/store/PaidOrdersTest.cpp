/*
 * Checks that orders which were paid but not claimed still reach the player. Pending orders come
 * with the shop's catalogue or, after a late subscription payment, in an answer of their own. They
 * are claimed one after another, and each answer decides whether the next claim follows. The tests
 * play the server's part: they answer a request, let the world run briefly so that the next claim
 * can go out, and look at the request in front.
 */
#include "libs/clock/AppDateTime.h"
#include "metagame/Support.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "metagame/store/PurchasesIAPImplementation.h"
#include "protocol/economy/store_delivery_response.pb.h"
#include "protocol/platform/store/claim_order_args.pb.h"
#include "protocol/platform/store/claim_product_order_response.pb.h"
#include "protocol/platform/store/get_pending_orders_response.pb.h"
#include "protocol/platform/store/get_store_content_response.pb.h"

using namespace Stratolance;

/// The player paid for these orders in an earlier run, which ended before they were claimed.
class PaidOrdersTest : public MetagameTest {
protected:
    /// Loads the shop's catalogue with these unclaimed orders.
    void LoadCatalogue(std::initializer_list<const char*> orders) {
        protos::v1::GetStoreContentResponse content;
        for (const char* id : orders) {
            protos::v1::Order& order = *content.add_pending_orders();
            order.set_product_id("pack");
            order.mutable_iap_order()->set_transaction_id(id);
        }
        requestors.store->GetStoreContent(true);
        Answer(content);
        // The claims start only when the world runs, not within the answer itself.
        world.RunFor(0.1);
    }
    // Returns the transaction of the claim that waits in front, or an empty string if there is no
    // request or it is of another kind.
    std::string Claimed() {
        const bool claims = !client.requests.empty() && client.Routes().front().ends_with("claimProductOrder");
        return claims ? client.Argument<protos::v1::ClaimOrderArgs>().transaction_id() : "";
    }
    void Refuse(const char* code) {
        client.Refuse(code);
        world.RunFor(0.1);
    }
    void Deliver(int gold) {
        protos::StoreDeliveryResponse delivery;
        delivery.add_deliver_results()->mutable_rewards()->set_hard(gold);
        protos::v1::ClaimProductOrderResponse reply;
        // The delivery is a message inside a message: it is encoded on its own and travels as the
        // payload of the claim's answer.
        reply.set_payload(Protocol::Encode(delivery));
        Answer(reply);
        world.RunFor(0.1);
    }
};

TEST_F(PaidOrdersTest, AreDeliveredThoughTheServerRefusesOneOfThem) {
    LoadCatalogue({"refused", "good"});
    ASSERT_EQ(Claimed(), "refused");
    // This refusal concerns one order only, so the next must still be claimed and the game must go
    // on.
    Refuse("QV-422");
    ASSERT_EQ(Claimed(), "good");
    Deliver(50);
    EXPECT_EQ(caches.player->HardCurrency(), 50);
    EXPECT_EQ(app.restarts, 0);
}

TEST_F(PaidOrdersTest, AreClaimedAgainWithTheNextCatalogueAfterAServerError) {
    LoadCatalogue({"paid"});
    ASSERT_EQ(Claimed(), "paid");
    Refuse("QV-500");
    // The server still lists the order after its error. The failed attempt must not mark it as
    // done, or the player would never get the 50 gold.
    LoadCatalogue({"paid"});
    ASSERT_EQ(Claimed(), "paid");
    Deliver(50);
    EXPECT_EQ(Claimed(), "");
    EXPECT_EQ(caches.player->HardCurrency(), 50);
}

/// Some servers don't list calendars among what they have delivered.
TEST_F(PaidOrdersTest, BringTheCalendarThatWasSold) {
    // In the first round the delivery names the calendar. In the second it is empty, and only the
    // RewardKey of the sold item tells what was bought. Either way there must be exactly one
    // delivered item, so a listed calendar isn't counted twice.
    for (const bool isListed : {true, false}) {
        protos::v1::GetStoreContentResponse content;
        protos::v1::Order& order = *content.add_pending_orders();
        order.mutable_iap_order()->set_transaction_id(isListed ? "listed" : "unlisted");
        protos::v1::Item& sold = *order.mutable_content()->add_items();
        sold.set_id("week");
        sold.set_metadata(R"({"RewardKey": "premiumCalendar"})");
        requestors.store->GetStoreContent(true);
        Answer(content);
        world.RunFor(0.1);

        protos::StoreDeliveryResponse delivery;
        if (isListed) delivery.add_deliver_results()->set_deliver_type("premiumCalendar");
        protos::v1::ClaimProductOrderResponse reply;
        reply.set_payload(Protocol::Encode(delivery));
        Answer(reply);
        world.RunFor(0.1);
        const auto delivered = caches.player->DeliveredItems();
        ASSERT_EQ(delivered.size(), 1u);
        EXPECT_TRUE(delivered[0].IsOfType(StoreDeliveryType::PremiumCalendar));
        // Without this, the item of the first round would be counted in the second.
        caches.player->ClearDeliveredItems();
        Answer(protos::v1::GetStoreContentResponse());  // a payment may end some offers
    }
}

/// The payment of a subscription is reported when nobody waits for it any more, and the server still has its orders.
TEST_F(PaidOrdersTest, AreClaimedForLateSubscriptionsUntilOneIsRefused) {
    Harrowen::Store::Transaction payment;
    payment.success = payment.isSubscription = true;
    payment.productSku = "club";
    payment.transactionId = "late";
    payment.expiration = Dravo::AppDateTime::UtcNow().AddDays(30);
    StoreIapGetter::GetIap().PurchaseEvent(payment);
    RunFrame();
    protos::v1::GetPendingOrdersResponse pending;
    // All three orders share one transaction, so Claimed() returns "late" for each of them and
    // can't tell which product is meant.
    for (const char* product : {"first", "second", "third"}) {
        protos::v1::Order& order = *pending.add_pending_orders();
        order.set_product_id(product);
        order.mutable_iap_order()->set_transaction_id("late");
        order.mutable_content()->add_items()->set_metadata(R"({"DurationInSeconds": 86400})");
    }
    Answer(pending);
    world.RunFor(0.1);
    ASSERT_EQ(Claimed(), "late");
    // The delivery brings no gold, yet the player must have the pass afterwards.
    Deliver(0);
    EXPECT_TRUE(caches.player->HasDivAduzPass());
    // This request stands in front of the next claim and has to be answered before Claimed() can
    // see it.
    Answer(protos::v1::GetStoreContentResponse());  // a payment may end some offers
    ASSERT_EQ(Claimed(), "late");
    Refuse("QV-500");
    // The refusal of the second order ends the series, so the third isn't claimed.
    EXPECT_EQ(Claimed(), "");
}
