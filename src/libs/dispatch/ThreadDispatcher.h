#pragma once

#include <functional>
#include <type_traits>

#include "engine/world/Task.h"

namespace Engine {
class World;
}

namespace Dravo::Modules::Interface {

/// The way back to the thread that owns the game's state. Any thread may call it; nothing ever runs inside the call.
class IThreadDispatcher {
public:
    virtual ~IThreadDispatcher() = default;

    /// Runs the action in the next frame, after those that were given before it. An empty one is ignored.
    virtual void Dispatch(std::function<void()> action) = 0;
    /// The delay is in game time: it stands still while the game is paused.
    virtual void DispatchAfter(float seconds, std::function<void()> action) = 0;

    /// The same for a function whose result is wanted. What it throws, the task throws.
    template <class Function>
    requires(!std::is_void_v<std::invoke_result_t<Function>>) auto Dispatch(Function function) {
        using Result = std::invoke_result_t<Function>;
        Engine::TaskSource<Result> source;
        Dispatch(std::function<void()>([source, function = std::move(function)]() mutable {
            try {
                source.Complete(function());
            } catch (...) {
                source.Fail(std::current_exception());
            }
        }));
        return source.GetTask();
    }
};

/// Runs what it is given in a world's frames. One that throws is logged, and the next ones still run.
class EngineMainThreadDispatcher : public IThreadDispatcher {
public:
    explicit EngineMainThreadDispatcher(Engine::World& world) : world(world) {}

    using IThreadDispatcher::Dispatch;
    void Dispatch(std::function<void()> action) override;
    void DispatchAfter(float seconds, std::function<void()> action) override;

private:
    Engine::World& world;
};

class ThreadDispatcher {
public:
    /// Of the current world; for classes that take their dispatcher from outside.
    static IThreadDispatcher& DefaultDispatcher();
};

/// What game code calls.
class MainThreadDispatcher {
public:
    static void Dispatch(std::function<void()> action) {
        ThreadDispatcher::DefaultDispatcher().Dispatch(std::move(action));
    }
    static void DispatchAfter(float seconds, std::function<void()> action) {
        ThreadDispatcher::DefaultDispatcher().DispatchAfter(seconds, std::move(action));
    }
};

}  // namespace Dravo::Modules::Interface

namespace Harrowen {
using Dravo::Modules::Interface::IThreadDispatcher;
using Dravo::Modules::Interface::ThreadDispatcher;
}  // namespace Harrowen

namespace Stratolance {
using Dravo::Modules::Interface::IThreadDispatcher;
using Dravo::Modules::Interface::MainThreadDispatcher;
using Dravo::Modules::Interface::ThreadDispatcher;
}  // namespace Stratolance
