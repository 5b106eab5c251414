/*
 * Checks that several callers share one request for the store content, that a valid cache then
 * answers them, and that the latest possible end time survives the conversion to the model.
 */
#include "metagame/Support.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "protocol/platform/store/get_store_content_response.pb.h"
#include "store/catalogue/StoreContent.h"

using namespace Stratolance;

class StoreContentTest : public MetagameTest {};

TEST_F(StoreContentTest, IsFetchedOnceIfSeveralScreensNeedIt) {
    caches.purchasableItems->Invalidate();
    const auto first = requestors.store->GetStoreContent(), second = requestors.store->GetStoreContent();
    EXPECT_THAT(client.Routes(), testing::ElementsAre("metagame.storeHandler.getStoreContent"));
    Answer(protos::v1::GetStoreContentResponse());
    world.RunFor(0.1);
    EXPECT_TRUE(first.Done() && second.Done());

    // Without an argument the cache may answer; true forces a new request.
    requestors.store->GetStoreContent();
    EXPECT_TRUE(client.requests.empty()) << "the cache is valid now";
    requestors.store->GetStoreContent(true);
    EXPECT_EQ(client.requests.size(), 1u);
}

TEST_F(StoreContentTest, ProductsCanBeSoldUntilTheEndOfTime) {
    protos::v1::StoreContent store;
    auto& end = *store.add_products()->mutable_availability_end_time();
    // The whole seconds of the maximum plus almost one more second must still become exactly
    // MaxValue, not overflow.
    end.set_seconds(Engine::DateTime::MaxValue().ToUnixSeconds());
    end.set_nanos(999'999'999);
    EXPECT_EQ(Harrowen::Store::Models::ToModel(store).products.at(0)->availabilityEnd, Engine::DateTime::MaxValue());
}
