/*
 * Hands actions to a world, which runs them later on its main thread, each wrapped so that an
 * exception is logged and ends there. Delayed actions take the same route first and start their
 * timer from inside it.
 */
#include "libs/dispatch/ThreadDispatcher.h"

#include "engine/base/TypeName.h"
#include "engine/world/World.h"

namespace Dravo::Modules::Interface {
namespace {
const Engine::WorldLocal<EngineMainThreadDispatcher> defaultDispatcher;

void SafeInvoke(const std::function<void()>& action) {
    try {
        action();
    } catch (...) {
        Engine::Log(Engine::LogLevel::Error,
                    "Exception occurred on dispatcher list: " + Engine::CurrentExceptionText());
    }
}
}  // namespace

void EngineMainThreadDispatcher::Dispatch(std::function<void()> action) {
    if (action) world.Post([action = std::move(action)] { SafeInvoke(action); });
}

void EngineMainThreadDispatcher::DispatchAfter(float seconds, std::function<void()> action) {
    if (!action) return;
    // Because the timer starts in a dispatched action, the delay counts from that moment and not
    // from this call.
    Dispatch([seconds, action = std::move(action)] {
        Engine::DelayScaled(Engine::TimeSpan::FromSeconds(double(seconds))).Then([action] { SafeInvoke(action); });
    });
}

IThreadDispatcher& ThreadDispatcher::DefaultDispatcher() {
    return *defaultDispatcher;
}

}  // namespace Dravo::Modules::Interface
