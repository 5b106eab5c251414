/*
 * Drives a Clock with hand-made frames and checks the tick counts it raises, in a world whose wall
 * clock is a number that the tests set. Frame moves the wall clock and the world's time together;
 * a test that changes wallTime or the start time alone makes the two disagree. A tick lasts 25 ms,
 * and an OnTick event carries the number of ticks since the one before. The NetTime tests check
 * that its time ignores changes of the device's clock and that its values belong to one world.
 */
#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "match/net/Clock.h"

using namespace Stratolance::Match;

namespace {
struct ClockTest : testing::Test {
    Engine::World world;
    int64_t wallTime = 1'700'000'000'000;
    std::vector<int> ticks;
    Engine::Subscriptions subscriptions;

    Clock& Start(int64_t startedBefore = 0) {
        world.Time().SetWallClock([this] { return Engine::DateTime::FromUnixMilliseconds(wallTime); });
        Clock& clock = Engine::Entity::Create("Match").Add<Clock>();
        if (startedBefore != 0) clock.SetStartUnixTime(wallTime - startedBefore);
        subscriptions += clock.OnTick.Subscribe([this](int count) { ticks.push_back(count); });
        // OnLateTick has to follow OnTick with the same count. Reading ticks.back() relies on this
        // order, because ticks starts empty.
        subscriptions += clock.OnLateTick.Subscribe([this](int count) { EXPECT_EQ(ticks.back(), count); });
        return clock;
    }
    void Frame(int milliseconds) {
        wallTime += milliseconds;
        world.RunFrame(milliseconds / 1000.0);
    }
};
using Ticks = std::vector<int>;
}  // namespace

TEST_F(ClockTest, RaisesTheTickEventOncePerFrame) {
    NetTime::Now().skew = 5;
    Start();
    Frame(24);
    EXPECT_EQ(ticks, Ticks{});
    EXPECT_EQ(NetTime::Now().skew, 0);
    Frame(2);
    Frame(60);
    EXPECT_EQ(ticks, (Ticks{1, 2}));
    EXPECT_EQ(NetTime::Now().tick, 3);
    EXPECT_NEAR(NetTime::Now().time, 0.086, 1e-5);
}

TEST_F(ClockTest, JumpsForwardToTheWallClockButNeverBack) {
    Clock& clock = Start(10'000);
    Frame(10);
    // The match began 10,010 ms ago, which makes 400 whole ticks of 25 ms, raised as one event.
    EXPECT_EQ(ticks, Ticks{400});
    clock.SetStartUnixTime(wallTime);
    Frame(25);
    EXPECT_EQ(ticks, (Ticks{400, 1}));

    // The difference is below the clock's tolerance.
    clock.SetStartUnixTime(wallTime - int64_t(NetTime::Now().time * 1000) - 70);
    Frame(25);
    EXPECT_EQ(ticks, (Ticks{400, 1, 1}));
}

TEST_F(ClockTest, ContinuesWhereItWasAfterTheMachineSleptInALocalMatch) {
    Clock& clock = Start();
    Frame(25);
    // The hour slept while waiting is dropped for good: the second round raises 3,600,000 / 25 + 1
    // = 144,001 ticks, without the first hour's 144,000.
    for (const auto& [waits, expected] : {std::pair(true, Ticks{1, 1, 1}), {false, Ticks{1, 1, 1, 144'001}}}) {
        clock.SetWaitsForMachine(waits);
        wallTime += 3'600'000;
        Frame(25);
        if (waits) Frame(25);
        EXPECT_EQ(ticks, expected);
    }
}

TEST(NetTimeTest, ContinuesWhenTheDevicesClockIsChanged) {
    Engine::World world({.realTime = true});
    Engine::DateTime wallClock(2026, 3, 3);
    world.Time().SetWallClock([&] { return wallClock; });
    const int64_t before = NetTime::UnixTime();
    EXPECT_NEAR(double(before), double(wallClock.ToUnixMilliseconds()), 1000);
    for (double days : {1, -2}) {
        wallClock = wallClock.AddDays(days);
        EXPECT_NEAR(double(NetTime::UnixTime()), double(before), 60'000);
    }
}

TEST_F(ClockTest, StandsStillWhilePaused) {
    Clock& clock = Start();
    Frame(50);
    clock.SetPause(true);
    Frame(5000);
    clock.SetPause(false);
    Frame(25);
    // The paused 5000 ms would have been 200 ticks.
    EXPECT_EQ(ticks, (Ticks{2, 1}));
    EXPECT_EQ(NetTime::Now().tick, 3);
}

TEST_F(ClockTest, RunsOneStepOfARoutinePerTickEvent) {
    Clock& clock = Start();
    int steps = 0, failures = 0;
    subscriptions += clock.OnTick.Subscribe([&](int) {
        // True in the first event only, because the subscription made in Start adds to ticks
        // before this one runs. The routine takes its first step in the event after that.
        if (ticks.size() == 1) clock.StartTickRoutine([&] { return ++steps < 3; });
    });
    // A routine that throws is dropped, so failures stays at 1.
    clock.StartTickRoutine([&]() -> bool { throw std::runtime_error(std::to_string(++failures)); });
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(steps, std::max(0, i - 1));
        Frame(75);
    }
    for (int i = 0; i < 3; ++i) Frame(75);
    EXPECT_EQ(steps, 3);
    EXPECT_EQ(failures, 1);
}

TEST_F(ClockTest, RoundsDurationsToTicks) {
    // Halves go to the even number: 0.0625 s is 2.5 ticks and becomes 2, while 0.0375 s is 1.5
    // ticks and becomes 2 as well.
    const std::pair<float, int> durations[] = {{0, 0}, {1, 40}, {0.0625f, 2}, {0.0375f, 2}, {0.0125f, 0}, {0.1125f, 4}};
    for (auto [seconds, ticks] : durations) EXPECT_EQ(Clock::ToTicks(seconds), ticks) << seconds;
}

TEST(NetTimeTest, IsSeparateForEachWorld) {
    Engine::World server;
    NetTime::Now().tick = 5;
    Engine::World client;
    EXPECT_EQ(NetTime::Now().tick, 0);
}
