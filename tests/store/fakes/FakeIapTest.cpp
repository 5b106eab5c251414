/*
 * Checks a fake store from the purchase question to the final event, with a scripted HTTP server
 * that confirms or refuses. The fixture's handlers collect transactions and count subscription
 * updates. Start has to come before a purchase, as it adds the last required handler and
 * initializes the store. Buy then answers the popup and waits for the transaction, while the
 * popup's own tests need only the world.
 */
#include "store/fakes/FakeIap.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "store/fakes/IAPPopup.h"
#include "support/Await.h"
#include "support/HttpServer.h"

using namespace Harrowen::Store;
using Fakes::FakeIap;
using Fakes::IAPPopup;

namespace {

class FakeIapTest : public testing::Test {
protected:
    // Leaves InitializedEvent without a handler until Start, so a test can first see the store
    // refuse to initialize.
    FakeIapTest() {
        subscriptions += iap.PurchaseEvent.Subscribe([this](const Transaction& ended) { purchases.push_back(ended); });
        subscriptions += iap.ItemUpdateEvent.Subscribe([](const IapEvent&) {});
        subscriptions += iap.SubscriptionUpdateEvent.Subscribe([this](const SubscriptionEvent&) { ++renewals; });
    }
    /// Starts the store. It sells nothing if an event has no handler.
    void Start() {
        subscriptions += iap.InitializedEvent.Subscribe([](const IapEvent&) {});
        iap.Initialize({"pack"}, std::make_shared<IapPayload>(IapPayload{{"playerId", "me"}}), {"club"});
    }
    // The result comes through the event, so the count from before shows when a new one has
    // arrived. The reference points into the vector and may dangle after the next purchase.
    const Transaction& Buy(bool pays) {
        const size_t before = purchases.size();
        iap.Buy("pack", "store", 1, {});
        Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
        world.FindFirst<IAPPopup>()->Answer(pays);
        Support::RunUntil(world, [&] { return purchases.size() > before; });
        return purchases.back();
    }

    Support::HttpServer server;
    Engine::World world;
    FakeIap iap{{server.Url(""), "test:secret"}};
    std::vector<Transaction> purchases;
    int renewals = 0;
    // Declared last and so destroyed first, before the members that the handlers write to.
    Engine::Subscriptions subscriptions;
};

TEST_F(FakeIapTest, SellsNothingWithoutHandlers) {
    EXPECT_THROW(iap.Initialize({"pack"}, nullptr, {}), std::logic_error);
    EXPECT_FALSE(iap.Initialized());
    // A handler is still missing here too, so the more specific exception shows that the empty
    // player id is noticed first.
    EXPECT_THROW(iap.Initialize({"pack"}, std::make_shared<IapPayload>(IapPayload{{"playerId", ""}}), {}),
                 std::invalid_argument);
    Start();
    EXPECT_TRUE(iap.Initialized());
    EXPECT_EQ(iap.GetProductsList().size(), 2u);
}

TEST_F(FakeIapTest, ReportsTheResultOfEveryPurchase) {
    Start();
    EXPECT_EQ(Buy(false).error, TransactionError::Cancel);
    // A cancelled purchase never reaches the server.
    EXPECT_TRUE(server.Requests().empty());

    // One answer for each purchase: a repeated request would use up the 200 and turn the expected
    // failure into a success.
    server.Answers("/iap", {{.status = 500}, {.status = 200}});
    EXPECT_EQ(Buy(true).error, TransactionError::Fail);
    EXPECT_TRUE(purchases.back().transactionId.empty());
    EXPECT_TRUE(Buy(true).success);
    const std::string report = server.Requests().back().body;
    EXPECT_NE(report.find(purchases.back().transactionId), std::string::npos);
    EXPECT_NE(report.find("\"playerId\":\"me\""), std::string::npos);
}

TEST_F(FakeIapTest, ChangesSubscriptionsOnceTheServerConfirms) {
    Start();
    server.Answer("/iap", {});
    server.Answers("/events/iap", {{.status = 500}, {.status = 200}});
    iap.BuySubscription("club", "store", {}, {});
    // Buying counts as the first update. The renewal then meets the 500 and adds none, and the
    // cancellation meets the 200 and makes it two.
    Support::RunUntil(world, [&] { return renewals == 1; });
    EXPECT_TRUE(purchases.back().isSubscription);
    Support::Await(world, iap.RenewSubscription("club", "id"));
    EXPECT_EQ(renewals, 1);
    Support::Await(world, iap.CancelSubscription("club", "id"));
    EXPECT_EQ(renewals, 2);
}

TEST_F(FakeIapTest, AsksInEnglishIfTheGameHasNoTextForTheQuestion) {
    std::string asked;
    IAPPopup::Confirm("50 gems", "$1.99", [&](const std::string& title, const std::string& message) {
        asked = title + ": " + message;
        // This task is never completed, as only the wording matters here.
        return Engine::TaskSource<bool>().GetTask();
    });
    EXPECT_EQ(asked, "Confirm your purchase: Do you want to buy 50 gems for $1.99?");
}

/// Otherwise the purchase would be given up while the player thinks.
TEST_F(FakeIapTest, KeepsTheFocusUntilThePlayerAnswersTheGamesOwnQuestion) {
    bool isInGame = true;
    subscriptions += world.OnFocus.Subscribe([&](bool focus) { isInGame = focus; });
    const Engine::TaskSource<bool> answer;
    const auto ask = [&](const std::string&, const std::string&) { return answer.GetTask(); };
    const auto confirmed = IAPPopup::Confirm("50 gems", "$1.99", ask);
    EXPECT_FALSE(isInGame);
    // Regaining the window's focus must not count as returning to the game while the question is
    // open.
    for (const bool focus : {false, true}) world.OnFocus(focus);  // The player looks at another window.
    EXPECT_FALSE(isInGame);
    answer.Complete(true);
    world.RunFor(0.1);
    EXPECT_TRUE(confirmed.Result());
    EXPECT_TRUE(isInGame);
}

}  // namespace
