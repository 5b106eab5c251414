/*
 * Checks when and on which thread PlatformThreading runs a function: at once when dispatched on
 * the main thread, in a later frame when dispatched from another, or after a delay in milliseconds
 * of game time. The returned task carries the result, an exception or the cancellation. The tests
 * run the frames themselves and so decide when waiting work may go on.
 */
#include "platform/core/threading/PlatformThreading.h"

#include <gtest/gtest.h>

#include "support/Await.h"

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

TEST(PlatformThreading, WaitsForOtherThreads) {
    Engine::World world;
    const PlatformThreading threading(world);
    std::thread::id ranOn;
    Engine::Task<int> task;
    std::thread([&] {
        Engine::World::Use use(world);
        // The comma expression notes the thread and then returns 7. The delay is requested on the
        // other thread, but the function runs on the main one.
        task = threading.DispatchAfter(500, [&] { return ranOn = std::this_thread::get_id(), 7; });
    }).join();
    EXPECT_FALSE(task.Done());
    world.RunFor(1);
    EXPECT_EQ(task.Result(), 7);
    EXPECT_EQ(ranOn, std::this_thread::get_id());
}

TEST(PlatformThreading, CancelsFunctionsThatNoWorkerHasStarted) {
    // Declared before the world, so that they still exist while its end waits for workers that use
    // them.
    std::atomic<bool> isOver = false, hasRun = false;
    Engine::World world({.realTime = true});  // waits for the workers at its end
    const PlatformThreading threading(world);
    constexpr int MoreThanWorkers = 16;
    // Occupies all workers, so that the next function has to stay in the queue. With more than 16
    // workers it could start before it is cancelled, and the test would fail.
    for (int i = 0; i < MoreThanWorkers; ++i) threading.Dispatch([&] { isOver.wait(false); }, ThreadType::Background);
    Engine::CancelSource cancel;
    const auto task = threading.Dispatch([&] { hasRun = true; }, ThreadType::Background, cancel.Token());
    cancel.Cancel();
    isOver = true;
    isOver.notify_all();
    EXPECT_THROW(Support::Await(world, task), Engine::TaskCancelled);
    EXPECT_FALSE(hasRun);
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
    auto task = threading.DispatchAfter(500, [&] { ++runs; }, ThreadType::Main, cancel.Token());
    cancel.Cancel();
    world.RunFor(1);
    EXPECT_EQ(runs, 1);
    EXPECT_THROW(task.Result(), Engine::TaskCancelled);

    struct Service : Engine::Object {};
    auto service = std::make_unique<Service>();
    // The call is bound to the service: it runs while the service exists, and the second one is
    // dropped because the service is destroyed during the delay.
    threading.DispatchAfter(*service, 500, [&] { ++runs; });
    world.RunFor(1);
    EXPECT_EQ(runs, 2);
    threading.DispatchAfter(*service, 500, [&] { ++runs; });
    service.reset();
    world.RunFor(1);
    EXPECT_EQ(runs, 2);
}
