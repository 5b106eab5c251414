#pragma once

#include <functional>
#include <utility>

#include "engine/world/Ref.h"
#include "engine/world/World.h"
#include "libs/dispatch/ThreadDispatcher.h"

namespace Stratolance {

/// Limits how often one kind of data is fetched. Starts each fetch after a random delay, because many clients need the
/// same data at the same moment, for example at midnight. Allows one fetch at a time, and waits longer after each
/// failure.
class FetchPace : public Engine::Object {
public:
    /// Calls fetch after a random delay of up to longestDelay seconds. Does nothing if a fetch is pending or has failed
    /// a moment ago. Call Succeeded or Failed at the end of every fetch.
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
