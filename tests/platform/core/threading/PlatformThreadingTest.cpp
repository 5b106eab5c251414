#include "platform/core/threading/PlatformThreading.h"

#include <gtest/gtest.h>

using namespace Harrowen::Platform;

TEST(PlatformThreading, RunsImmediatelyOnTheMainThreadAndLaterFromOthers) {
    Engine::World world;
    PlatformThreading threading(world);
    int runs = 0;
    EXPECT_EQ(threading.Dispatch([&] { return ++runs; }).Result(), 1);
    std::thread([&] {
        Engine::World::Use use(world);
        threading.Dispatch([&] { ++runs; });
    }).join();
    EXPECT_EQ(runs, 1);
    world.RunFrame();
    EXPECT_EQ(runs, 2);
    EXPECT_TRUE(threading.Dispatch([]() -> int { throw std::runtime_error("told by the task"); }).Failed());
}

TEST(PlatformThreading, WaitsInGameTimeUntilCancelled) {
    Engine::World world;
    PlatformThreading threading(world);
    int runs = 0;
    threading.DispatchAfter(500, [&] { ++runs; });
    world.Time().SetScale(0);
    world.RunFor(2);
    EXPECT_EQ(runs, 0);
    world.Time().SetScale(1);
    world.RunFor(1);
    EXPECT_EQ(runs, 1);

    Engine::CancelSource cancel;
    auto task = threading.DispatchAfter(
        500, [&] { ++runs; }, ThreadType::Main, cancel.Token());
    cancel.Cancel();
    world.RunFor(1);
    EXPECT_EQ(runs, 1);
    EXPECT_THROW(task.Result(), Engine::TaskCancelled);

    struct Service : Engine::Object {};
    auto service = std::make_unique<Service>();
    threading.DispatchAfter(*service, 500, [&] { ++runs; });
    world.RunFor(1);
    EXPECT_EQ(runs, 2);
    threading.DispatchAfter(*service, 500, [&] { ++runs; });
    service.reset();
    world.RunFor(1);
    EXPECT_EQ(runs, 2);
}
