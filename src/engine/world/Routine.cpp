/*
 * Runs coroutines that span several frames. Each started routine has a shared state with a stack
 * of coroutine handles, of which only the innermost is resumed. A co_await stores a wait in that
 * coroutine's promise, and the scheduler later tests the wait against the clock and advances the
 * routine if it is due. The owner's list, the handles and the scheduler share the state, so a stop
 * through one is seen by the others.
 */
#include "engine/world/Routine.h"

#include "engine/world/Parts.h"

namespace Engine {

using Detail::RoutineState;
using Detail::RoutineWait;

Routine::promise_type::Pause Routine::promise_type::await_transform(Seconds time) {
    // The wait stores a deadline, not a duration: 2.5 seconds awaited at time 10 gives 12.5.
    return Wait({RoutineWait::ScaledTime, World::Current().Time().Now() + double(time.value), {}});
}

Routine::promise_type::Pause Routine::promise_type::await_transform(RealSeconds time) {
    return Wait({RoutineWait::RealTime, World::Current().Time().UnscaledNow() + double(time.value), {}});
}

bool RoutineHandle::Running() const {
    return state && !state->stopped && !state->Finished();
}

void RoutineHandle::Stop() {
    if (state) state->End();
    state.reset();
}

RoutineHandle RoutineList::Start(Routine routine) {
    World& world = World::Current();
    auto state = std::make_shared<RoutineState>(std::move(routine));
    state->stack.push_back(state->routine.Get());
    std::erase_if(running, [](auto& one) { return one->stopped || one->Finished(); });
    // Listed before the first step, so that StopAll also reaches a routine that is still in it.
    running.push_back(state);
    state->Advance();
    if (!state->stopped && !state->Finished()) world.parts->routines.Add(state);
    return RoutineHandle(state);
}

void RoutineList::StopAll() {
    for (auto& state : std::exchange(running, {})) state->End();
}

namespace Detail {

void RoutineState::Advance() {
    running = true;
    for (;;) {
        // Nested routines run within one call. If A awaits B, the stack grows from [A] to [A, B]
        // and B starts at once. When B is done, it is popped and A resumes, rethrowing B's error
        // if there is one. So only an error that leaves the outermost routine is logged here.
        Routine::Handle innermost = stack.back();
        innermost.resume();
        if (stopped) break;
        if (innermost.done()) {
            stack.pop_back();
            if (stack.empty()) {
                if (innermost.promise().error) {
                    try {
                        std::rethrow_exception(innermost.promise().error);
                    } catch (...) {
                        LogCurrentException("in a routine");
                    }
                }
                break;
            }
        } else if (Routine::Handle inner = std::exchange(innermost.promise().inner, {})) {
            stack.push_back(inner);
        } else {
            break;
        }
    }
    running = false;
    frame = World::Current().Time().FrameCount();
    // The outermost coroutine's frame owns the inner routines through its awaiters, so destroying
    // it ends them all.
    if (stopped || stack.empty()) routine = Routine({});
}

void RoutineState::End() {
    stopped = true;
    // A coroutine can't be destroyed while it executes. In that case Advance sees the flag once
    // the coroutine suspends, and destroys it.
    if (!running) {
        stack.clear();
        routine = Routine({});
    }
}

void RoutineScheduler::Run(const Clock& clock, bool (*due)(const RoutineWait& wait, const Clock& clock)) {
    ++running;
    // Routines added by the ones that run here wait for the next call. Access by index and the
    // copied pointer stay valid if the vector grows meanwhile.
    for (size_t i = 0, count = routines.size(); i < count; ++i) {
        std::shared_ptr<RoutineState> state = routines[i];
        if (state->stopped || state->Finished() || state->running) continue;
        const RoutineWait& wait = state->stack.back().promise().wait;
        // Except for frame ends and fixed steps, a routine that advanced in frame 7 can't advance
        // again before frame 8, even if it waits for zero seconds.
        bool laterFrame = wait.kind == RoutineWait::FrameEnd || wait.kind == RoutineWait::FixedStep ||
                          state->frame != clock.FrameCount();
        bool ready = false;
        try {
            ready = laterFrame && due(wait, clock);
        } catch (...) {
            LogCurrentException("in the condition of a routine");
            state->End();
            continue;
        }
        if (ready) state->Advance();
    }
    // Only the outermost call removes entries, because a nested one would shift the indices that
    // the outer loop still uses.
    if (--running == 0) std::erase_if(routines, [](auto& one) { return one->stopped || one->Finished(); });
}

}  // namespace Detail
}  // namespace Engine
