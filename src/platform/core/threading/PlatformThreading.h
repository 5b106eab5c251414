#pragma once

#include <thread>

#include "engine/world/World.h"

namespace Harrowen::Platform {

enum class ThreadType { Main, Background };

/// Chooses the thread for a piece of work. It knows the main thread as the one that made it; copies are alike.
class PlatformThreading {
public:
    explicit PlatformThreading(Engine::World& world = Engine::World::Current()) : world(&world) {}

    bool IsMainThread() const { return std::this_thread::get_id() == mainThread; }

    /// On the main thread: before it returns when called there, else in the next frame. Any thread may call it. What
    /// the function throws, the task throws.
    template <class Function>
    auto Dispatch(Function function, ThreadType thread = ThreadType::Main, Engine::CancelToken token = {}) const
        -> Engine::Task<std::invoke_result_t<Function>> {
        if (thread == ThreadType::Background && !(IsMainThread() && token.Cancelled())) {
            return Engine::RunOnWorker(std::move(function));
        }
        Engine::TaskSource<std::invoke_result_t<Function>> source;
        auto run = [source, token, function = std::move(function)]() mutable { Run(source, token, function); };
        if (IsMainThread())
            run();
        else
            world->Post(std::move(run));
        return source.GetTask();
    }

    /// Waits in game time first, so it stands still while the game is paused. Main thread only.
    template <class Function>
    auto DispatchAfter(int milliseconds, Function function, ThreadType thread = ThreadType::Main,
                       Engine::CancelToken token = {}) const -> Engine::Task<std::invoke_result_t<Function>> {
        return Wait(*this, milliseconds, std::move(function), thread, std::move(token));
    }
    /// The same on the main thread, unless the owner has ended by then.
    template <class Function>
    auto DispatchAfter(const Engine::Object& owner, int milliseconds, Function function) const
        -> Engine::Task<std::invoke_result_t<Function>> {
        return WaitWith(owner, milliseconds, std::move(function));
    }

private:
    template <class Value, class Function>
    static void Run(const Engine::TaskSource<Value>& source, const Engine::CancelToken& token, Function& function) {
        if (token.Cancelled()) return source.Cancel();
        try {
            if constexpr (std::is_void_v<Value>) {
                function();
                source.Complete();
            } else {
                source.Complete(function());
            }
        } catch (...) {
            source.Fail(std::current_exception());
        }
    }
    /// Takes a copy of the service, which may be gone when the wait is over.
    template <class Function>
    static Engine::Task<std::invoke_result_t<Function>> Wait(PlatformThreading threading, int milliseconds,
                                                             Function function, ThreadType thread,
                                                             Engine::CancelToken token) {
        co_await Engine::DelayScaled(Engine::TimeSpan::FromMilliseconds(milliseconds), token);
        auto task = threading.Dispatch(std::move(function), thread, token);
        co_return co_await task;
    }

    template <class Function>
    static Engine::Task<std::invoke_result_t<Function>> WaitWith(const Engine::Object&, int milliseconds,
                                                                 Function function) {
        co_await Engine::DelayScaled(Engine::TimeSpan::FromMilliseconds(milliseconds));
        co_return function();
    }

    Engine::World* world;
    std::thread::id mainThread = std::this_thread::get_id();
};

}  // namespace Harrowen::Platform
