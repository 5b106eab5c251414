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

/// Thrown at the await of a task that was cancelled.
class TaskCancelled : public std::runtime_error {
public:
    TaskCancelled();
    ~TaskCancelled() override;
};

class CancelSource;
/// Ends what was started with it. Main thread only.
class CancelToken {
public:
    CancelToken() = default;
    bool Cancelled() const { return state && state->cancelled; }
    /// Runs when cancelled, at once if it already is.
    void OnCancel(std::function<void()> action) const;

private:
    friend class CancelSource;
    struct State {
        bool cancelled = false;
        std::vector<std::function<void()>> actions;
    };
    std::shared_ptr<State> state;
};
class CancelSource {
public:
    CancelSource();
    CancelToken Token() const { return token; }
    void Cancel();

private:
    CancelToken token;
};

namespace Detail {

/// Runs actions at the beginning of a later frame of one world; empty once the world has ended.
class PostQueue {
public:
    void Post(std::function<void()> action);
    std::vector<std::function<void()>> Take();
    /// Nothing runs any more.
    void Close();

private:
    std::mutex lock;
    std::vector<std::function<void()>> actions;
    bool closed = false;
};
/// Of the current thread's world.
std::shared_ptr<PostQueue> CurrentPostQueue();

/// Coroutines that wait, so that the world can end them.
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
    /// Runs in a later frame on the main thread, also when the task is already done.
    void Then(std::function<void()> continuation);
    void Fail(std::exception_ptr failure);
    /// Whoever waits gets TaskCancelled.
    void Cancel();
    void Rethrow();

protected:
    void Finish();
    std::mutex lock;

private:
    std::atomic<bool> done{false};
    std::atomic<bool> observed{false};
    std::exception_ptr error;
    /// Also counts between the end of the operation and the frame in which the one who waits goes on.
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

/// The scene object, if it is one, whose member function or argument a coroutine is.
inline Ref<const Object> OwnerOf(const Object* first) {
    return first;
}
inline Ref<const Object> OwnerOf(const void*) {
    return {};
}

}  // namespace Detail

/// An asynchronous operation. As a coroutine it starts at once; every co_await resumes on the main thread in a later
/// frame, also when the awaited task is already complete. Copies refer to the same operation. A failure that nobody
/// looks at is logged. When the world ends, waiting coroutines end with it.
///
/// A member function of a component, view controller or other Object ends with it, as does a function whose first
/// argument is a reference to one: when it would go on and the object is gone, its variables are destroyed and nothing
/// more of it runs, and whoever awaits it gets TaskCancelled. So it may use its object after every co_await. What must
/// go on all the same belongs to a function that gets what it needs by value, or a Ref first. Other objects don't
/// count: they outlive their tasks or cancel them with a CancelToken.
///
/// GCC 12 destroys some temporaries twice when their expression awaits: structs made of braces, lambdas with captures,
/// the sides of a "?:". So a task that is made with such an argument gets a name before it is awaited:
///     auto preparing = jet.Prepare({.attributes = attributes});
///     co_await preparing;
template <class T = void>
class Task {
public:
    struct promise_type : Detail::TaskPromiseResult<T, promise_type> {
        std::shared_ptr<Detail::TaskState<T>> state = std::make_shared<Detail::TaskState<T>>();
        std::shared_ptr<Detail::SuspendedTasks> registry = Detail::CurrentSuspendedTasks();

        std::optional<Ref<const Object>> owner;  // absent when it has none

        promise_type() {
            if (registry) registry->Add(Handle().address());
        }
        /// The language hands over what the function gets, first the object of a member function.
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

    /// An empty task can't be awaited.
    Task() = default;
    explicit Task(std::shared_ptr<Detail::TaskState<T>> state) : state(std::move(state)) {}

    explicit operator bool() const { return state != nullptr; }
    bool Done() const { return state && state->Done(); }
    bool Failed() const { return state && state->Failed(); }
    /// The result of a complete task; throws what the operation threw.
    decltype(auto) Result() const { return state->Value(); }
    /// Runs in a later frame on the main thread, whether it succeeded or not.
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

/// Makes a task out of callbacks. Complete and Fail may be called on any thread; the first call counts.
template <class T = void>
class TaskSource {
public:
    TaskSource() : TaskSource(CancelToken()) {}
    /// Once the token is cancelled, whoever waits gets TaskCancelled, even if the operation was complete by then.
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

/// Completes in the next frame.
Task<> Yield();
/// Real time, whatever the time scale.
Task<> Delay(TimeSpan time, CancelToken token = {});
/// Scaled time.
Task<> DelayScaled(TimeSpan time, CancelToken token = {});

namespace Detail {
void RunOnWorkerThread(std::function<void()> work);
}
/// Runs work on a worker thread of the current world, or at once if that follows no real time. It must not touch scene
/// objects.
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

/// Completes when all have; fails with the first failure, in order of the list, once all are done.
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
