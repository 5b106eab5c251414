#include "libs/async/AsyncUtils.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using Stratolance::Utils::AsyncUtils;

TEST(AsyncUtils, RoundsHalfMillisecondsToEven) {
    for (auto [seconds, milliseconds] : {std::pair(0.0015f, 2), {0.0025f, 2}, {0.0035f, 4}, {0.001f, 1}}) {
        Engine::World world;
        Engine::Task<> delay = AsyncUtils::Delay(seconds);
        world.RunFrame(milliseconds * 0.001 - 0.0001);
        world.RunFrame(0);
        EXPECT_FALSE(delay.Done()) << seconds;
        world.RunFrame(0.0002);
        EXPECT_TRUE(delay.Done()) << seconds;
    }
}

TEST(AsyncUtils, RunsActionsLater) {
    Engine::World world;
    int runs = 0;
    Engine::Task<> action = AsyncUtils::DelayAction([&] { ++runs; }, 1);
    Engine::Task<> failure = AsyncUtils::DelayActionMillis([] { throw std::runtime_error("broken"); }, 10);
    AsyncUtils::RandomDelayAction([&] { runs += 10; }, 2, 3);
    world.RunFor(0.9);
    EXPECT_EQ(runs, 0);
    EXPECT_THROW(failure.Result(), std::runtime_error);
    world.RunFor(1);
    EXPECT_EQ(runs, 1);
    EXPECT_TRUE(action.Done());
    world.RunFor(1.2);
    EXPECT_EQ(runs, 11);
}

TEST(AsyncUtils, WaitsUntilAConditionHolds) {
    Engine::World world;
    EXPECT_TRUE(AsyncUtils::WaitUntil([] { return true; }, 1000).Done());
    int asked = 0;
    Engine::Task<> third = AsyncUtils::WaitUntil([&] { return ++asked == 3; }, 500);
    world.RunFor(0.9);
    EXPECT_EQ(asked, 2);
    EXPECT_FALSE(third.Done());
    world.RunFor(0.3);
    EXPECT_TRUE(third.Done());
}
