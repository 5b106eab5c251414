/*
 * Records which observers of a cache are told of a change, when, and how often. Each observer
 * appends its name and the counter's value to a shared log, and Log() runs one frame before it
 * returns and empties that log.
 */
#include <gmock/gmock.h>

#include "engine/world/World.h"
#include "metagame/cache/MetagameCache.h"

using namespace Stratolance;

namespace {

struct Counter final : MetagameCache<Counter> {
    int value = 0;
    void Set(int newValue) {
        value = newValue;
        NotifyObservers();
    }
};

struct MetagameCacheTest : testing::Test {
    auto Note(std::string name) {
        return [=, this](const Counter& counter) { log += name + std::to_string(counter.value) + " "; };
    }
    std::string Log() {
        world.RunFrame(0.02);
        return std::exchange(log, "");
    }
    Engine::World world;
    std::string log;
    std::unique_ptr<Counter> counter = std::make_unique<Counter>();
};

TEST_F(MetagameCacheTest, NotifiesObserversInLaterFrames) {
    auto a = counter->AddCacheObserverCallback(Note("a"));
    EXPECT_EQ(std::exchange(log, ""), "a0 ");
    // Without the second argument, an observer is called at once with the current value; with
    // true, it first waits for a change.
    auto b = counter->AddCacheObserverCallback(Note("b"), true);
    counter->Set(1);
    counter->Set(2);
    EXPECT_EQ(log, "");
    // Each Set() queues a round of its own, but both rounds run in the later frame and so show the
    // last value.
    EXPECT_EQ(Log(), "a2 b2 a2 b2 ");

    counter->Set(3);
    b.Reset();
    EXPECT_EQ(Log(), "a3 ");
    counter->Set(4);
    counter.reset();
    EXPECT_EQ(Log(), "");
}

TEST_F(MetagameCacheTest, NotifiesOnceAfterATransaction) {
    auto a = counter->AddCacheObserverCallback(Note("a"), true);
    {
        auto transaction = counter->StartTransaction();
        counter->Set(1);
        counter->Set(2);
        EXPECT_EQ(Log(), "");
    }
    EXPECT_EQ(Log(), "a2 ");
    counter->Set(3);
    EXPECT_EQ(Log(), "a3 ");
}

}  // namespace
