/*
 * Runs the countdown view against a wall clock that the test moves by hand, so that 21 seconds
 * pass in a few frames. The clock must be set before the view starts, as the end is a point in
 * time and not a number of frames.
 */
#include <gtest/gtest.h>

#include "engine/ui/MakeView.h"
#include "engine/world/World.h"
#include "screens/common/TimerCountdownView.h"

using namespace Stratolance;

TEST(TimerCountdown, CallsBackOnceAtItsEndAndNeverForAPastTime) {
    Engine::World world({.content = "content"});
    Engine::DateTime now = Engine::DateTime::FromUnixSeconds(1'700'000'000);
    world.Time().SetWallClock([&] { return now; });
    auto& timer = Engine::MakeView<TimerCountdownView>();
    int finished = 0;
    const auto start = [&](double seconds) {
        timer.SetupWithTimer(now + Engine::TimeSpan::FromSeconds(seconds), [&] { ++finished; });
    };
    const auto pass = [&](double seconds) {
        now = now + Engine::TimeSpan::FromSeconds(seconds);
        for (int i = 0; i < 3; ++i) world.RunFrame(0.02);
    };
    // An end in the past hides the view and must not call back.
    start(-1);
    EXPECT_FALSE(timer.Owner().ActiveSelf());
    start(20);
    pass(10);
    EXPECT_TRUE(timer.Owner().ActiveSelf());
    EXPECT_EQ(finished, 0);
    pass(11);
    EXPECT_FALSE(timer.Owner().ActiveSelf());
    // Shows the view again after its end, which would give a forgotten callback the chance to run
    // twice.
    timer.Owner().SetActive(true);
    pass(1);
    EXPECT_EQ(finished, 1);
}
