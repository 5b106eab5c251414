/*
 * Steps a fake wall clock by hand and counts the callbacks of the watch; `after` returns the
 * running total, so the last check still expects 1, because a normal tick after the jump reports
 * nothing new.
 */
#include "game/ClockWatch.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Stratolance;

TEST(ClockWatchTest, DetectsThatTheClockWasSetBack) {
    Engine::World world;
    Engine::DateTime now(2024, 3, 1);
    world.Time().SetWallClock([&] { return now; });
    int times = 0;
    ClockWatch watch([&] { ++times; });
    const auto after = [&](double seconds) {
        now = now.AddSeconds(seconds);
        watch.ExecuteOnTick();
        return times;
    };
    EXPECT_EQ(after(0.02), 0);
    EXPECT_EQ(after(86400), 0);
    EXPECT_EQ(after(-1), 0) << "a small step back is a correction by the system";
    EXPECT_EQ(after(-86400), 1);
    EXPECT_EQ(after(0.02), 1);
}
