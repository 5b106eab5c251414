#pragma once

#include <atomic>
#include <condition_variable>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/base/Time.h"
#include "engine/world/Ref.h"

namespace Engine {

/// Thrown by co_await if the awaited task was cancelled.
class TaskCancelled : public std::runtime_error {
public:
    TaskCancelled();
    ~TaskCancelled() override;
};

class CancelSource;
/// Lets an operation notice that its caller has cancelled it. The caller creates the token with a CancelSource. Main
/// thread only.
class CancelToken {
public:
    CancelToken() = default;
    bool Cancelled() const { return state && state->cancelled; }
    /// Runs the action when the operation is cancelled, or at once if it already is. The token keeps the action as long
    /// as it exists itself, so pass an owner, too, if the token can outlive many operations.
    void OnCancel(std::function<void()> action) const;
    /// Like the other OnCancel, but forgets the action once its owner is gone, such as the request that it stops. The
    /// owner can't end while the action runs, so the action can use a plain pointer to it. If it held a shared_ptr,
    /// the owner would never end. Owners may end on any thread.
    void OnCancel(std::weak_ptr<const void> owner, std::function<void()> action) const;

private:
    friend class CancelSource;
    struct Action {
        std::weak_ptr<const void> owner;
        std::function<void()> run;
    };
    struct State {
        bool cancelled = false;
        std::vector<Action> actions;
    };
    std::shared_ptr<State> state;
};
/// Creates a token and cancels the operations that received it. Main thread only.
class CancelSource {
public:
    CancelSource();
    CancelToken Token() const { return token; }
    void Cancel();

private:
    CancelToken token;
};

namespace Detail {

/// Actions that any thread can add, and that a world runs on its main thread at the beginning of the next frame.
/// Ignores new ones once the world has ended.
class PostQueue {
public:
    void Post(std::function<void()> action);
    std::vector<std::function<void()>> Take();
    /// Drops all actions, including those that are posted later.
    void Close();

private:
    std::mutex lock;
    std::vector<std::function<void()>> actions;
    bool closed = false;
};
/// Returns the queue of the current thread's world; null if the thread has none.
std::shared_ptr<PostQueue> CurrentPostQueue();

/// The coroutines of a world that are waiting. The world destroys them when it ends.
class SuspendedTasks {
public:
    virtual ~SuspendedTasks() = default;
    virtual void Add(void* coroutine) = 0;
    virtual void Remove(void* coroutine) = 0;
};
std::shared_ptr<SuspendedTasks> CurrentSuspendedTasks();

class TaskStateBase {
public:
    explicit TaskStateBase(CancelToken cancel);
    virtual ~TaskStateBase();

    bool Done() const { return done.load(std::memory_order_acquire); }
    bool Failed() const { return Done() && error; }
    /// Runs the continuation on the main thread in a later frame, even if the task is already done.
    void Then(std::function<void()> continuation);
    void Fail(std::exception_ptr failure);
    /// Ends the task. Code that awaits it receives TaskCancelled.
    void Cancel();
    /// Throws the task's error, if it failed or was cancelled.
    void Rethrow();

protected:
    void Finish();
    std::mutex lock;

private:
    std::atomic<bool> done{false};
    std::atomic<bool> observed{false};
    std::exception_ptr error;
    /// Checked when the result is read. So cancelling works even after the operation is complete, until the awaiting
    /// code resumes.
    const CancelToken cancel;
    std::vector<std::function<void()>> continuations;
    std::shared_ptr<PostQueue> home;
};

template <class T>
class TaskState : public TaskStateBase {
public:
    explicit TaskState(CancelToken cancel = {}) : TaskStateBase(std::move(cancel)) {}
    void Complete(T result) {
        if (Done()) return;
        value.emplace(std::move(result));
        Finish();
    }
    const T& Value() {
        Rethrow();
        return *value;
    }

private:
    std::optional<T> value;
};
template <>
class TaskState<void> : public TaskStateBase {
public:
    explicit TaskState(CancelToken cancel = {}) : TaskStateBase(std::move(cancel)) {}
    void Complete() {
        if (!Done()) Finish();
    }
    void Value() { Rethrow(); }
};

template <class T, class Promise>
struct TaskPromiseResult {
    void return_value(T value) { static_cast<Promise*>(this)->state->Complete(std::move(value)); }
};
template <class Promise>
struct TaskPromiseResult<void, Promise> {
    void return_void() { static_cast<Promise*>(this)->state->Complete(); }
};

/// Returns a Ref to a coroutine's first argument if it is an Object, otherwise an empty Ref. For member functions, the
/// first argument is their object.
inline Ref<const Object> OwnerOf(const Object* first) {
    return first;
}
inline Ref<const Object> OwnerOf(const void*) {
    return {};
}

}  // namespace Detail

/// An asynchronous operation, usually a coroutine. The coroutine starts at once. Every co_await resumes on the main
/// thread in a later frame, even if the awaited task is already complete. Copies refer to the same operation. If nobody
/// reads the result, a failure is logged. When the world ends, it destroys all waiting coroutines.
///
/// A coroutine ends with its object if it is a member function of an Engine::Object (a component, a view controller…),
/// or if its first argument is a reference to one. If the object is gone when the coroutine should resume, its local
/// variables are destroyed, the rest never runs, and code that awaits it receives TaskCancelled. So such a coroutine
/// may use its object after every co_await. If work must continue after the object's end, put it into a function that
/// takes its arguments by value, or a Ref first. Objects of other classes aren't tracked: they must outlive their tasks
/// or cancel them with a CancelToken.
template <class T = void>
class Task {
public:
    struct promise_type : Detail::TaskPromiseResult<T, promise_type> {
        std::shared_ptr<Detail::TaskState<T>> state = std::make_shared<Detail::TaskState<T>>();
        std::shared_ptr<Detail::SuspendedTasks> registry = Detail::CurrentSuspendedTasks();

        std::optional<Ref<const Object>> owner;  // not set if the coroutine doesn't belong to an Object

        promise_type() {
            if (registry) registry->Add(Handle().address());
        }
        /// The compiler passes the coroutine's arguments; for a member function, its object comes first.
        template <class First, class... Rest>
        explicit promise_type(First&& first, Rest&&...) : promise_type() {
            if (auto object = Detail::OwnerOf(std::addressof(first))) owner = std::move(object);
        }
        ~promise_type() {
            if (registry) registry->Remove(Handle().address());
        }
        std::coroutine_handle<promise_type> Handle() {
            return std::coroutine_handle<promise_type>::from_promise(*this);
        }
        /// Resumes the coroutine, or destroys and cancels it if its object is gone.
        void GoOn() {
            if (!owner || *owner) return Handle().resume();
            const auto ended = state;
            Handle().destroy();
            ended->Cancel();
        }
        Task get_return_object() { return Task(state); }
        std::suspend_never initial_suspend() noexcept { return {}; }
        std::suspend_never final_suspend() noexcept { return {}; }
        void unhandled_exception() { state->Fail(std::current_exception()); }
    };

    /// Creates an empty task. It can't be awaited.
    Task() = default;
    explicit Task(std::shared_ptr<Detail::TaskState<T>> state) : state(std::move(state)) {}

    explicit operator bool() const { return state != nullptr; }
    bool Done() const { return state && state->Done(); }
    bool Failed() const { return state && state->Failed(); }
    /// Returns the result. Throws the operation's exception if it failed. Call it only if Done is true.
    decltype(auto) Result() const { return state->Value(); }
    /// Runs the continuation on the main thread in a later frame, whether the task succeeded or failed.
    void Then(std::function<void()> continuation) const { state->Then(std::move(continuation)); }

    struct Awaiter {
        std::shared_ptr<Detail::TaskState<T>> state;
        bool await_ready() const noexcept { return false; }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> waiting) {
            state->Then([waiting] { waiting.promise().GoOn(); });
        }
        T await_resume() { return state->Value(); }
    };
    Awaiter operator co_await() const { return {state}; }

private:
    std::shared_ptr<Detail::TaskState<T>> state;
};

/// Creates a task that callbacks complete. Complete and Fail may be called on any thread; only the first call has an
/// effect.
template <class T = void>
class TaskSource {
public:
    TaskSource() : TaskSource(CancelToken()) {}
    /// If the token is cancelled, code that awaits the task receives TaskCancelled, even if the operation was complete
    /// by then.
    explicit TaskSource(CancelToken cancel) : state(std::make_shared<Detail::TaskState<T>>(std::move(cancel))) {}

    Task<T> GetTask() const { return Task<T>(state); }
    template <class... Value>
    void Complete(Value&&... value) const {
        state->Complete(std::forward<Value>(value)...);
    }
    void Fail(std::exception_ptr failure) const { state->Fail(std::move(failure)); }
    void Fail(const std::string& message) const { Fail(std::make_exception_ptr(std::runtime_error(message))); }
    void Cancel() const { state->Cancel(); }
    bool Done() const { return state->Done(); }

private:
    std::shared_ptr<Detail::TaskState<T>> state;
};

/// Returns a task that completes in the next frame.
Task<> Yield();
/// Waits for a time that doesn't depend on the time scale.
Task<> Delay(TimeSpan time, CancelToken token = {});
/// Like Delay, but in scaled time (see Clock::SetScale).
Task<> DelayScaled(TimeSpan time, CancelToken token = {});

namespace Detail {
void RunOnWorkerThread(std::function<void()> work);
}
/// Runs work on a worker thread and returns its result as a task. Worlds that don't follow real time run it at once on
/// this thread. The work must not touch scene objects.
template <class Work>
auto RunOnWorker(Work work) -> Task<std::invoke_result_t<Work>> {
    using T = std::invoke_result_t<Work>;
    TaskSource<T> source;
    Detail::RunOnWorkerThread([source, work = std::move(work)]() mutable {
        try {
            if constexpr (std::is_void_v<T>) {
                work();
                source.Complete();
            } else {
                source.Complete(work());
            }
        } catch (...) {
            source.Fail(std::current_exception());
        }
    });
    return source.GetTask();
}

/// Completes once all tasks are done. If any of them failed, throws the error of the first failed task in the list.
template <class T>
Task<> WhenAll(std::vector<Task<T>> tasks) {
    std::exception_ptr failure;
    for (auto& task : tasks) {
        try {
            if (task.Done())
                (void)task.Result();
            else
                (void)co_await task;
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
}

}  // namespace Engine
