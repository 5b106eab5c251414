#pragma once

#include <functional>

#include "engine/world/Task.h"

namespace Stratolance::Utils {

/// Functions that wait in real time, independent of the game's time scale. They can't be cancelled, so a callback must
/// check whether the objects that it uses still exist. If it throws, the task fails with its exception.
class AsyncUtils {
public:
    /// Rounds the delay to whole milliseconds.
    static Engine::Task<> Delay(float delayInSecs);
    static Engine::Task<> DelayAction(std::function<void()> callback, float delayInSecs);
    static Engine::Task<> DelayActionMillis(std::function<void()> callback, int delayInMillisecs);
    /// Waits for a random time between minDelay and maxDelay. This keeps many clients from doing the same thing at the
    /// same moment.
    static void RandomDelayAction(std::function<void()> action, float minDelay, float maxDelay);
    /// Checks the predicate immediately and then every `interval` milliseconds, until it is true.
    static Engine::Task<> WaitUntil(std::function<bool()> predicate, int interval);
};

}  // namespace Stratolance::Utils
