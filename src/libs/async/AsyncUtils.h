#pragma once

#include <functional>

#include "engine/world/Task.h"

namespace Stratolance::Utils {

/// Waits in real time, whatever the time scale. They can't be cancelled: a callback looks for itself whether what it
/// works on is still there. Its failure is the task's.
class AsyncUtils {
public:
    /// To the nearest millisecond, halves to the even one.
    static Engine::Task<> Delay(float delayInSecs);
    static Engine::Task<> DelayAction(std::function<void()> callback, float delayInSecs);
    static Engine::Task<> DelayActionMillis(std::function<void()> callback, int delayInMillisecs);
    /// Spreads what many clients do at the same moment.
    static void RandomDelayAction(std::function<void()> action, float minDelay, float maxDelay);
    /// Asks at once, then every so many milliseconds.
    static Engine::Task<> WaitUntil(std::function<bool()> predicate, int interval);
};

}  // namespace Stratolance::Utils
