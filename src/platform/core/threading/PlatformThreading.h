#pragma once

#include <atomic>
#include <thread>

#include "engine/world/World.h"

namespace Harrowen::Platform {

enum class ThreadType { Main, Background };

/// Runs functions on the main thread or on a worker thread. Must be created on the main thread.
class PlatformThreading {
public:
    explicit PlatformThreading(Engine::World& world = Engine::World::Current()) : world(&world) {}

    bool IsMainThread() const { return std::this_thread::get_id() == mainThread; }
    /// Makes the platform's world current on this thread for as long as the returned object exists. Without a world,
    /// the tasks that a thread starts never complete.
    Engine::World::Use UseWorld() const { return Engine::World::Use(*world); }

    /// Runs the function on the given thread. For the main thread, it runs immediately if called there, else in the
    /// next frame. Any thread may call this. An exception of the function ends the task with that exception.
    template <class Function>
    auto Dispatch(Function function, ThreadType thread = ThreadType::Main, Engine::CancelToken token = {}) const
        -> Engine::Task<std::invoke_result_t<Function>> {
        if (thread == ThreadType::Background) {
            return StartOnMainThread(
                [token, function = std::move(function)]() mutable { return RunOnWorker(std::move(function), token); });
        }
        Engine::TaskSource<std::invoke_result_t<Function>> source;
        auto run = [source, token, function = std::move(function)]() mutable { Run(source, token, function); };
        if (IsMainThread())
            run();
        else
            world->Post(std::move(run));
        return source.GetTask();
    }

    /// Like Dispatch, but waits first. The wait is in game time, so it stops while the game is paused. Any thread may
    /// call this.
    template <class Function>
    auto DispatchAfter(int milliseconds, Function function, ThreadType thread = ThreadType::Main,
                       Engine::CancelToken token = {}) const -> Engine::Task<std::invoke_result_t<Function>> {
        return StartOnMainThread([=, self = *this, function = std::move(function)]() mutable {
            return Wait(self, milliseconds, std::move(function), thread, token);
        });
    }
    /// Waits, then runs the function on the main thread, unless the owner was destroyed in the meantime. Main thread
    /// only.
    template <class Function>
    auto DispatchAfter(const Engine::Object& owner, int milliseconds, Function function) const
        -> Engine::Task<std::invoke_result_t<Function>> {
        return WaitWith(owner, milliseconds, std::move(function));
    }

    /// Calls a function that starts a task and may only run on the main thread: immediately if called there, else in
    /// the next frame. Any thread may call this.
    template <class Start>
    auto StartOnMainThread(Start start) const -> std::invoke_result_t<Start> {
        if (IsMainThread()) return start();
        return Post(std::move(start), std::invoke_result_t<Start>());
    }

private:
    template <class Start, class Value>
    Engine::Task<Value> Post(Start start, const Engine::Task<Value>&) const {
        Engine::TaskSource<Value> source;
        world->Post([source, start = std::move(start)]() mutable { PassOn(start(), source); });
        return source.GetTask();
    }
    /// Completes the source with the result of the task.
    template <class Value>
    static Engine::Task<> PassOn(Engine::Task<Value> task, Engine::TaskSource<Value> source) {
        try {
            if constexpr (std::is_void_v<Value>) {
                co_await task;
                source.Complete();
            } else {
                source.Complete(co_await task);
            }
        } catch (...) {
            source.Fail(std::current_exception());
        }
    }
    /// Runs the function on a worker thread, unless the token is cancelled before it starts. Main thread only.
    template <class Function>
    static Engine::Task<std::invoke_result_t<Function>> RunOnWorker(Function function,
                                                                    const Engine::CancelToken& token) {
        // Workers can't read the token, which belongs to the main thread.
        const auto isCancelled = std::make_shared<std::atomic<bool>>(false);
        token.OnCancel(isCancelled, [flag = isCancelled.get()] { *flag = true; });
        return Engine::RunOnWorker([isCancelled, function = std::move(function)]() mutable {
            if (*isCancelled) throw Engine::TaskCancelled();
            return function();
        });
    }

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
    /// Takes a copy of this object, because the original may be destroyed before the wait ends.
    template <class Function>
    static Engine::Task<std::invoke_result_t<Function>> Wait(PlatformThreading threading, int milliseconds,
                                                             Function function, ThreadType thread,
                                                             Engine::CancelToken token) {
        co_await Engine::DelayScaled(Engine::TimeSpan::FromMilliseconds(milliseconds), token);
        co_return co_await threading.Dispatch(std::move(function), thread, token);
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
