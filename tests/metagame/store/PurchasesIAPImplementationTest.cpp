/*
 * Checks that Initialize throws until each of the four events has a handler. The handlers are
 * added one at a time, and the error must name the first event that still lacks one.
 */
#include "metagame/store/PurchasesIAPImplementation.h"

#include <gmock/gmock.h>

#include "engine/world/World.h"

using namespace Stratolance;

/// Without a handler for every event, a payment could get lost.
TEST(PurchasesIAPImplementation, SellsNothingUntilAllEventsHaveHandlers) {
    const Engine::World world;
    PurchasesIAPImplementation iap;
    // Keeps the handlers subscribed for the whole test. It is declared after iap and is therefore
    // destroyed before it.
    Engine::Subscriptions listening;
    // Returns the text of the error, or an empty string if the start succeeded.
    const auto start = [&]() -> std::string {
        try {
            iap.Initialize({"pack"}, std::make_shared<Harrowen::Store::IapPayload>(), {});
        } catch (const std::logic_error& error) {
            return error.what();
        }
        return "";
    };
    const auto refusal = [](const std::string& event) {
        return "[PURCHASES_IAP] error! add listener to callback " + event + " before initializing";
    };
    const auto ignore = [](const auto&) {};
    EXPECT_EQ(start(), refusal("InitializedEvent"));
    listening += iap.InitializedEvent.Subscribe(ignore);
    EXPECT_EQ(start(), refusal("ItemUpdateEvent"));
    listening += iap.ItemUpdateEvent.Subscribe(ignore);
    EXPECT_EQ(start(), refusal("PurchaseEvent"));
    listening += iap.PurchaseEvent.Subscribe(ignore);
    EXPECT_EQ(start(), refusal("SubscriptionUpdateEvent"));
    // Three of four handlers aren't enough. The failed attempts leave the object usable, since the
    // same one starts below.
    EXPECT_FALSE(iap.Initialized());
    listening += iap.SubscriptionUpdateEvent.Subscribe(ignore);
    EXPECT_EQ(start(), "");
    EXPECT_TRUE(iap.Initialized());
}
