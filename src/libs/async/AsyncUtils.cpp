/*
 * Runs callbacks after a delay or once a condition holds. The delays given in seconds are
 * converted to whole milliseconds and all end in DelayActionMillis, while WaitUntil polls its
 * predicate with pauses in between.
 */
#include "libs/async/AsyncUtils.h"

#include "engine/base/Math.h"
#include "engine/world/World.h"

namespace Stratolance::Utils {
namespace {
int Milliseconds(float seconds) {
    float milliseconds = seconds * 1000;
    // Rounds halves to the even number: 0.0625 seconds are 62.5 milliseconds and become 62.
    // Saturate limits delays that don't fit into an int.
    return Engine::Saturate<int>(Engine::RoundHalfEven(double(milliseconds)));
}
}  // namespace

Engine::Task<> AsyncUtils::Delay(float delayInSecs) {
    return DelayActionMillis(nullptr, Milliseconds(delayInSecs));
}

Engine::Task<> AsyncUtils::DelayAction(std::function<void()> callback, float delayInSecs) {
    return DelayActionMillis(std::move(callback), Milliseconds(delayInSecs));
}

Engine::Task<> AsyncUtils::DelayActionMillis(std::function<void()> callback, int delayInMillisecs) {
    co_await Engine::Delay(Engine::TimeSpan::FromMilliseconds(delayInMillisecs));
    // Delay passes no callback, and calling an empty std::function would throw.
    if (callback) callback();
}

void AsyncUtils::RandomDelayAction(std::function<void()> action, float minDelay, float maxDelay) {
    DelayAction(std::move(action), Engine::World::Current().Randoms().Range(minDelay, maxDelay));
}

Engine::Task<> AsyncUtils::WaitUntil(std::function<bool()> predicate, int interval) {
    while (!predicate()) co_await Engine::Delay(Engine::TimeSpan::FromMilliseconds(interval));
}

}  // namespace Stratolance::Utils
