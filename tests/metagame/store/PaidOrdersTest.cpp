#include "metagame/Support.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "protocol/economy/store_delivery_response.pb.h"
#include "protocol/platform/store/claim_order_args.pb.h"
#include "protocol/platform/store/claim_product_order_response.pb.h"
#include "protocol/platform/store/get_store_content_response.pb.h"

using namespace Stratolance;

/// Paid in a run that ended before they were claimed.
using PaidOrdersTest = MetagameTest;

TEST_F(PaidOrdersTest, ComeAlthoughTheServerRefusesOneOfThem) {
    protos::v1::GetStoreContentResponse content;
    for (const char* id : {"refused", "good"}) {
        protos::v1::Order& order = *content.add_pending_orders();
        order.set_product_id("pack");
        order.mutable_iap_order()->set_transaction_id(id);
    }
    requestors.store->GetStoreContent();
    Answer(content);
    world.RunFor(0.1);
    const auto claimed = [&] {
        return client.requests.empty() ? "" : client.Argument<protos::v1::ClaimOrderArgs>().transaction_id();
    };
    ASSERT_EQ(claimed(), "refused");
    client.Refuse("QV-422");
    world.RunFor(0.1);
    ASSERT_EQ(claimed(), "good");

    protos::StoreDeliveryResponse delivery;
    delivery.add_deliver_results()->mutable_rewards()->set_hard(50);
    protos::v1::ClaimProductOrderResponse reply;
    reply.set_payload(Protocol::Encode(delivery));
    Answer(reply);
    world.RunFor(0.1);
    EXPECT_EQ(caches.player->HardCurrency(), 50);
    EXPECT_EQ(app.restarts, 0);
}
