#pragma once

#include <functional>
#include <type_traits>

#include "engine/world/Task.h"

namespace Engine {
class World;
}

namespace Dravo::Modules::Interface {

/// Runs actions on the main thread, which owns the game's state. Can be called on any thread. Actions never run during
/// the call itself.
class IThreadDispatcher {
public:
    virtual ~IThreadDispatcher() = default;

    /// Runs the action in the next frame, in the order of the calls. Ignores an empty action.
    virtual void Dispatch(std::function<void()> action) = 0;
    /// The delay is in game time, so it doesn't continue while the game is paused.
    virtual void DispatchAfter(float seconds, std::function<void()> action) = 0;

    /// Runs a function on the main thread and returns its result. If the function throws, so does the task.
    template <class Function>
        requires(!std::is_void_v<std::invoke_result_t<Function>>)
    auto Dispatch(Function function) {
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

/// Runs actions in the frames of a world. If an action throws, the exception is logged and the next ones still run.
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
    /// Returns the dispatcher of the current world, for classes that take one as a parameter.
    static IThreadDispatcher& DefaultDispatcher();
};

/// Shortcut to the current world's dispatcher for game code.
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
