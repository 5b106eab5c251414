#include "libs/dispatch/LazyDispatcher.h"

#include <thread>

#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "support/LogLines.h"

using namespace Dravo::Modules::Interface;

TEST(MainThreadDispatcher, RunsActionsFromOtherThreadsInOrder) {
    Engine::World world;
    std::vector<int> order;
    std::thread([&] {
        Engine::World::Use use(world);
        for (int i = 0; i < 100; ++i) MainThreadDispatcher::Dispatch([&order, i] { order.push_back(i); });
    }).join();
    EXPECT_TRUE(order.empty());
    world.RunFrame();
    std::vector<int> expected(100);
    std::iota(expected.begin(), expected.end(), 0);
    EXPECT_EQ(order, expected);
}

TEST(MainThreadDispatcher, RunsNestedActionsInTheNextFrame) {
    Engine::World world;
    int runs = 0;
    std::function<void()> again = [&] {
        ++runs;
        MainThreadDispatcher::Dispatch(again);
    };
    MainThreadDispatcher::Dispatch(again);
    MainThreadDispatcher::Dispatch(nullptr);
    world.RunFrame();
    EXPECT_EQ(runs, 1);
    world.RunFrame();
    EXPECT_EQ(runs, 2);
}

TEST(MainThreadDispatcher, ContinuesAfterAFailedAction) {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    int runs = 0;
    MainThreadDispatcher::Dispatch([&] { ++runs; });
    MainThreadDispatcher::Dispatch([] { throw std::runtime_error("broken"); });
    MainThreadDispatcher::DispatchAfter(0, [] { throw std::runtime_error("late"); });
    MainThreadDispatcher::Dispatch([&] { ++runs; });
    world.RunFor(1);
    EXPECT_EQ(runs, 2);
    EXPECT_EQ(lines.Take(),
              (std::vector<std::string>{"error: Exception occurred on dispatcher list: std::runtime_error: broken",
                                        "error: Exception occurred on dispatcher list: std::runtime_error: late"}));
}

TEST(MainThreadDispatcher, DelaysActionsInGameTime) {
    Engine::World world;
    bool ran = false;
    MainThreadDispatcher::DispatchAfter(2, [&] { ran = true; });
    world.RunFor(1.9);
    world.Time().SetScale(0);
    world.RunFor(5);
    EXPECT_FALSE(ran);
    world.Time().SetScale(1);
    world.RunFor(0.2);
    EXPECT_TRUE(ran);
}

TEST(MainThreadDispatcher, ReturnsResultsAndFailures) {
    Engine::World world;
    IThreadDispatcher& dispatcher = ThreadDispatcher::DefaultDispatcher();
    Engine::Task<int> answer = dispatcher.Dispatch([] { return 42; });
    Engine::Task<int> failure = dispatcher.Dispatch([]() -> int { throw std::runtime_error("broken"); });
    EXPECT_FALSE(answer.Done());
    world.RunFrame();
    EXPECT_EQ(answer.Result(), 42);
    EXPECT_THROW(failure.Result(), std::runtime_error);
}

TEST(LazyDispatcher, ForwardsEarlyActionsInOrderOnceADispatcherExists) {
    Engine::World world;
    LazyDispatcher lazy;
    std::vector<int> order;
    lazy.Dispatch([&] { order.push_back(1); });
    lazy.DispatchAfter(1, [&] { order.push_back(3); });
    Engine::Task<int> answer = lazy.Dispatch([] { return 42; });
    world.RunFor(2);
    EXPECT_TRUE(order.empty());

    lazy.SetDispatcher(ThreadDispatcher::DefaultDispatcher());
    lazy.Dispatch([&] { order.push_back(2); });
    world.RunFor(0.9);
    EXPECT_EQ(order, (std::vector{1, 2}));
    EXPECT_EQ(answer.Result(), 42);
    world.RunFor(0.2);
    EXPECT_EQ(order, (std::vector{1, 2, 3}));
}
