#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Engine {

// A routine can co_await the following types. It can also co_await another Routine, which then runs as a part of it.
/// Waits until OnFrame of all components has run in the next frame.
struct NextFrame {};
/// Waits until the frame has been drawn: the current one, or the next one if the current one has been drawn already.
struct EndOfFrame {};
/// Waits until the next fixed step has run.
struct NextFixedStep {};
/// Waits for a number of seconds in scaled time.
struct Seconds {
    float value;
};
/// Waits for a number of seconds that doesn't depend on the time scale.
struct RealSeconds {
    float value;
};
/// Waits until the condition returns true. It is checked once per frame, starting with the next one.
struct Until {
    std::function<bool()> condition;
};

namespace Detail {
struct RoutineWait {
    enum Kind : uint8_t { Frame, FrameEnd, FixedStep, ScaledTime, RealTime, Condition } kind = Frame;
    double until = 0;
    std::function<bool()> condition;
};
struct RoutineState;
class RoutineScheduler;
}  // namespace Detail

/// Work that takes several frames, written as a coroutine. Start it with Component::StartRoutine.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle handle) : handle(handle) {}
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }
    Handle Get() const { return handle; }

private:
    Handle handle;
};

struct Routine::promise_type {
    Detail::RoutineWait wait;
    Handle inner;  // the routine that this one waits for; the awaiter in this coroutine's frame owns it
    std::exception_ptr error;

    struct Pause {
        bool await_ready() const noexcept { return false; }
        void await_suspend(Handle) const noexcept {}
        void await_resume() const noexcept {}
    };
    struct Inner {
        Routine routine;
        bool await_ready() const noexcept { return false; }
        void await_suspend(Handle outer) noexcept { outer.promise().inner = routine.Get(); }
        void await_resume() const {
            if (auto error = routine.Get().promise().error) std::rethrow_exception(error);
        }
    };

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    Pause await_transform(NextFrame) { return Wait({}); }
    Pause await_transform(EndOfFrame) { return Wait({Detail::RoutineWait::FrameEnd, 0, {}}); }
    Pause await_transform(NextFixedStep) { return Wait({Detail::RoutineWait::FixedStep, 0, {}}); }
    Pause await_transform(Seconds time);
    Pause await_transform(RealSeconds time);
    Pause await_transform(Until until) { return Wait({Detail::RoutineWait::Condition, 0, std::move(until.condition)}); }
    Inner await_transform(Routine routine) { return {std::move(routine)}; }

private:
    Pause Wait(Detail::RoutineWait next) {
        wait = std::move(next);
        return {};
    }
};

/// Refers to a routine that was started. Destroying the handle doesn't stop the routine.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<Detail::RoutineState> state) : state(std::move(state)) {}
    bool Running() const;
    /// Ends the routine where it is waiting and destroys its local variables. If the routine stops itself, it first
    /// runs until it next waits.
    void Stop();

private:
    friend class RoutineList;
    std::shared_ptr<Detail::RoutineState> state;
};

/// The routines of one owner. Stops them all when it is destroyed.
class RoutineList {
public:
    RoutineList() = default;
    RoutineList(const RoutineList&) = delete;
    RoutineList& operator=(const RoutineList&) = delete;
    ~RoutineList() { StopAll(); }

    /// Runs the routine up to its first wait before returning.
    RoutineHandle Start(Routine routine);
    void StopAll();

private:
    std::vector<std::shared_ptr<Detail::RoutineState>> running;
};

}  // namespace Engine
