#include "match/net/Clock.h"

#include "engine/base/Math.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<Clock> registered;
static Engine::WorldLocal<NetTime> netTime;

NetTime& NetTime::Now() {
    return *netTime;
}

int64_t NetTime::UnixTime() {
    return Engine::World::Current().Time().UtcNow().ToUnixMilliseconds();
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
    const float wallTime = float(NetTime::UnixTime() - startUnixTime) / 1000;
    if (wallTime - now.time > Tolerance) now.time = wallTime;

    const int32_t tick = Engine::Saturate<int32_t>(double(now.time / DeltaTime));
    const int deltaTick = tick - now.tick;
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
    return Engine::Saturate<int32_t>(Engine::RoundHalfEven(double(seconds / DeltaTime)));
}

void Clock::StartTickRoutine(std::function<bool()> step) {
    auto subscription = std::make_shared<Engine::Subscription>();
    *subscription = OnTick.Subscribe([subscription, step = std::move(step)](int) {
        Engine::Subscription current = std::move(*subscription);  // ends here when step returns false or throws
        if (step()) *subscription = std::move(current);
    });
}

}  // namespace Stratolance::Match
