/*
 * Runs OffersAPI against the local HTTP service of PopupServices and counts the recorded calls to
 * tell a cached answer from a fetched one. Time comes from a variable that the tests move, so no
 * test waits for a cache to expire.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "platform/services/popups/PopupServices.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Popups;

namespace {

struct OffersAPITest : testing::Test, PopupServices {
    Engine::DateTime now{2026, 1, 1};
    // The base classes are built before this member, so network and logger exist here. The 42 and
    // "me" come back below as gameId and player_id.
    OffersAPI api{network, logger, {42, "me"}, "secret"};

    OffersAPITest() {
        world.Time().SetWallClock([this] { return now; });
        offers = {{{"id", "o1"}, {"products", {{{"id", "p1"}, {"price", {{"sku", "sku.a"}}}}}}}};
    }
    ServiceReply<std::vector<Popups::Offer>> Get() { return Support::Await(world, api.GetOffers("en")); }
};

}  // namespace

TEST_F(OffersAPITest, KeepsTheOldOffersUntilNewOnesArrive) {
    EXPECT_EQ(Get().Value->at(0).Products.at(0).Price.SKU, "sku.a");
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].Header("Authorization"), "secret");
    EXPECT_EQ(calls[0].Query("platform"), "PLATFORM_ANDROID");
    EXPECT_EQ(calls[0].Query("player_id"), "me");

    now = now.AddMinutes(9);
    EXPECT_TRUE(Get().Value);
    EXPECT_EQ(calls.size(), 1u);
    // Now 11 minutes after the first answer. After 9 the cached offers were still served, after 11
    // the service is asked again.
    now = now.AddMinutes(2);
    status = 503;
    EXPECT_EQ(Get().Error.StatusCode, 503);
    EXPECT_NE(api.FindCachedOffer("o1"), nullptr);
    status = 200;
    // The service answers 200, but two offers share an id. The API reports this as a 500 and keeps
    // the old offers.
    offers = {{{"id", "o2"}}, {{"id", "o2"}}};
    EXPECT_EQ(Get().Error.StatusCode, 500);
    offers.erase(0);
    EXPECT_TRUE(Get().Value);
    EXPECT_EQ(api.FindCachedOffer("o1"), nullptr);
}

TEST_F(OffersAPITest, ConfirmsPurchases) {
    // An empty token is refused before a request is sent.
    EXPECT_EQ(Support::Await(world, api.ConfirmPurchase("o1", "p1", "")).Error.StatusCode, 400);
    EXPECT_TRUE(calls.empty());
    pictures["/api/v1/players/me/offers/o/1/products/p1/confirm_purchase"] = "{}";
    EXPECT_EQ(Support::Await(world, api.ConfirmPurchase("o/1", "p1", "t1")).Value->size(), 36u);
    EXPECT_EQ(calls[0].method, "POST");
    EXPECT_EQ(calls[0].body, R"({"gameId":"42","storeTransactionId":"t1"})");
}
