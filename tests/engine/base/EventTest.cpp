/*
 * Checks in which order an event calls its handlers, and what happens if they subscribe,
 * unsubscribe, throw or destroy things during a raise. The fixture's handlers append their letter
 * to one string, which Raised clears first and then returns, so the text shows who was called and
 * when. A handler made with Subscribe stays only as long as its Subscription, so the tests have to
 * keep these in variables. The last test covers the order of OrderedMap.
 */
#include "engine/base/Event.h"

#include <gtest/gtest.h>

#include "engine/base/OrderedMap.h"

using namespace Engine;

namespace {
struct EventTest : testing::Test {
    Subscription Add(char letter) {
        return event.Subscribe([this, letter] { calls += letter; });
    }
    std::string Raised() {
        calls.clear();
        event.Raise();
        return calls;
    }
    Event<> event;
    std::string calls;
};
}  // namespace

TEST_F(EventTest, CallsHandlersInOrderOfSubscription) {
    auto a = Add('a'), b = Add('b'), c = Add('c');
    EXPECT_EQ(Raised(), "abc");
    b.Reset();
    EXPECT_EQ(Raised(), "ac");
    b = Add('b');
    EXPECT_EQ(Raised(), "acb");
    // Overwriting a ends its own subscription, so the letter a vanishes while b lives on in the
    // variable a.
    a = std::move(b);
    EXPECT_EQ(Raised(), "cb");
    event.Add([this] { calls += 'd'; });
    EXPECT_EQ(Raised(), "cbd") << "Add works without keeping a subscription";
    event.Clear();
    EXPECT_FALSE(event.HasHandlers());
    EXPECT_EQ(Raised(), "");
}

TEST_F(EventTest, HandlersMayBeAddedAndRemovedDuringARaise) {
    Subscription added, later;
    auto first = event.Subscribe([&] {
        calls += '1';
        added = Add('n');
        later.Reset();
    });
    auto second = Add('2');
    later = Add('x');
    EXPECT_EQ(Raised(), "12x") << "adding or removing a handler takes effect with the next raise";
    first.Reset();
    EXPECT_EQ(Raised(), "2n");

    Subscription self = event.Subscribe([&] { self.Reset(); });
    EXPECT_EQ(Raised(), "2n");
    EXPECT_EQ(Raised(), "2n");
}

TEST_F(EventTest, SkipsHandlersWhoseSubscriptionWasJustDestroyed) {
    struct Owner {
        Subscriptions subscriptions;
    };
    Subscriptions unsubscribes;
    auto dies = std::make_unique<Owner>(), replaced = std::make_unique<Owner>(), clears = std::make_unique<Owner>();
    // Subscribed first, so it runs before the three others. Destroying or replacing a subscription
    // silences its handler at once, since the owner may be gone; after a mere Clear the handler is
    // still called in this raise, which leaves "c".
    unsubscribes += event.Subscribe([&] {
        dies.reset();
        replaced->subscriptions = {};
        clears->subscriptions.Clear();
        EXPECT_TRUE(clears->subscriptions.Empty());
    });
    dies->subscriptions += Add('d');
    replaced->subscriptions += Add('r');
    clears->subscriptions += Add('c');
    EXPECT_EQ(Raised(), "c");

    // A handler may unsubscribe another one and destroy its owner later in the same call. A nested raise no longer
    // reaches the unsubscribed handler.
    auto owner = std::make_unique<Owner>();
    unsubscribes = {};
    unsubscribes += event.Subscribe([&] {
        // The nested raise calls this handler again. The owner has been moved away by then, so the
        // recursion ends here.
        if (!owner) return;
        auto dying = std::move(owner);
        dying->subscriptions.Clear();
        event.Raise();
    });
    owner->subscriptions += Add('o');
    auto last = Add('l');
    // One l comes from the nested raise and one from the outer raise, which goes on afterwards and
    // skips o.
    EXPECT_EQ(Raised(), "ll");
}

TEST_F(EventTest, MayBeDestroyedByAHandler) {
    auto owned = std::make_unique<Event<>>();
    // The event dies in the middle of its own raise, which must still reach the second handler.
    // The remaining subscription then turns empty.
    auto ends = owned->Subscribe([&] { owned.reset(); });
    auto last = owned->Subscribe([&] { calls += 'l'; });
    owned->Raise();
    EXPECT_EQ(calls, "l");
    EXPECT_FALSE(last);

    // The handler holds the last reference to the object that owns its own subscription.
    struct Holder {
        Subscription subscription;
    };
    auto holder = std::make_shared<Holder>();
    Holder* raw = holder.get();
    raw->subscription = event.Subscribe([holder = std::move(holder)] {});
    // Removing the handler destroys the Holder, and with it this very subscription while its Reset
    // is still running.
    raw->subscription.Reset();
    EXPECT_FALSE(event.HasHandlers());
}

TEST_F(EventTest, SurvivesHandlersThatThrow) {
    auto a = event.Subscribe([] { throw std::runtime_error("broken handler"); });
    auto b = Add('b');
    // The exception is reported on stderr, so capturing has to start before the raise.
    testing::internal::CaptureStderr();
    EXPECT_EQ(Raised(), "b");
    EXPECT_NE(testing::internal::GetCapturedStderr().find("broken handler"), std::string::npos);
}

TEST(OrderedMap, KeepsItsOrder) {
    OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}, {"c", 3}};
    // A new value keeps the key's place, whereas a key that was erased and added again goes to the
    // end.
    map["b"] = 4;
    EXPECT_TRUE(map.erase("a"));
    EXPECT_FALSE(map.erase("a"));
    map["a"] = 5;
    std::string order;
    for (auto& [key, value] : map) order += key + std::to_string(value);
    EXPECT_EQ(order, "b4c3a5");
    EXPECT_EQ(map.at("c"), 3);
    EXPECT_EQ(map.Find("x"), nullptr);
}
