/*
 * Advances the match time every frame and converts it to ticks. OnFrame adds the frame's duration,
 * corrects the result if it lags behind the wall clock, and then raises both tick events once for
 * all new ticks. The wall clock is a start moment stored per world plus the machine's running
 * time.
 */
#include "match/net/Clock.h"

#include <ctime>

#include "engine/base/Math.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<Clock> registered;
static Engine::WorldLocal<NetTime> netTime;

namespace {

/// Returns the milliseconds since the computer started, including the time that it slept. Nobody can set this clock.
int64_t SinceStartOfMachine() {
    timespec now{};
    ::clock_gettime(CLOCK_BOOTTIME, &now);
    return int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1'000'000;
}

struct StartOfMachine {
    explicit StartOfMachine(Engine::World& world)
        : unixTime(world.Time().UtcNow().ToUnixMilliseconds() - SinceStartOfMachine()) {}
    const int64_t unixTime;
};
const Engine::WorldLocal<StartOfMachine> startOfMachine;

}  // namespace

NetTime& NetTime::Now() {
    return *netTime;
}

int64_t NetTime::UnixTime() {
    Engine::World& world = Engine::World::Current();
    // A world that doesn't run in real time has its own clock, and match time must follow that
    // one.
    if (!world.Options().realTime) return world.Time().UtcNow().ToUnixMilliseconds();
    return startOfMachine->unixTime + SinceStartOfMachine();
}

void Clock::OnCreate() {
    NetTime::Now() = {};
}

void Clock::OnStart() {
    if (startUnixTime == 0) startUnixTime = NetTime::UnixTime();
}

void Clock::OnFrame() {
    if (paused) return;
    NetTime& now = NetTime::Now();
    now.time += GetWorld().Time().Delta();
    const float wallTime = float(NetTime::UnixTime() - startUnixTime) / 1000, behind = wallTime - now.time;
    constexpr float LongestFrame = 5;
    // Moves the start instead of the time. After a gap of 60 seconds the start is 60,000 ms later,
    // which makes the wall time equal to the match time again.
    if (waitsForMachine && behind > LongestFrame) {
        startUnixTime += int64_t(behind * 1000);
    } else if (behind > Tolerance) {
        now.time = wallTime;
    }

    const int32_t tick = Engine::Saturate<int32_t>(double(now.time / DeltaTime));
    const int deltaTick = tick - now.tick;
    // A short frame may not reach the next tick. A long one can pass several: from tick 10 to 13,
    // handlers get one call with 3.
    if (deltaTick < 1) return;
    now.tick = tick;
    OnTick(deltaTick);
    OnLateTick(deltaTick);
}

void Clock::SetPause(bool isPaused) {
    if (paused && !isPaused) startUnixTime = NetTime::UnixTime();
    paused = isPaused;
}

int Clock::ToTicks(float seconds) {
    // For example, 0.09 seconds are 3.6 ticks and become 4.
    return Engine::Saturate<int32_t>(Engine::RoundHalfEven(double(seconds / DeltaTime)));
}

void Clock::StartTickRoutine(std::function<bool()> step) {
    // The handler itself owns its subscription, so the routine keeps running without the caller
    // holding anything.
    auto subscription = std::make_shared<Engine::Subscription>();
    *subscription = OnTick.Subscribe([subscription, step = std::move(step)](int) {
        Engine::Subscription current = std::move(*subscription);  // destroyed here if step returns false or throws
        if (step()) *subscription = std::move(current);
    });
}

}  // namespace Stratolance::Match
