#pragma once

#include <functional>
#include <utility>

#include "engine/world/Ref.h"
#include "engine/world/World.h"
#include "libs/dispatch/ThreadDispatcher.h"

namespace Stratolance {

/// Spreads what all clients would fetch in the same moment, such as the midnight at which it changes: each waits a
/// random while, has one fetch on its way at a time, and pauses longer after each failure.
class FetchPace : public Engine::Object {
public:
    /// Nothing happens while a fetch is on its way or pausing. Every fetch ends with Succeeded or Failed.
    void Start(float longestDelay, std::function<void()> fetch) {
        if (std::exchange(busy, true)) return;
        After(Engine::World::Current().Randoms().Range(0.1f, longestDelay), std::move(fetch));
    }
    void Succeeded() {
        busy = false;
        failures = 0;
    }
    void Failed() {
        After(2.0f * float(++failures), [this] { busy = false; });
    }

private:
    void After(float seconds, std::function<void()> action) {
        MainThreadDispatcher::DispatchAfter(seconds, [self = Engine::Ref(this), action = std::move(action)] {
            if (self) action();
        });
    }

    bool busy = false;
    int failures = 0;
};

}  // namespace Stratolance
