/*
 * Implements the thread-safe and world-dependent parts of tasks. A task state remembers the post
 * queue of the world it was created in; finishing it, on whatever thread, posts its continuations
 * there instead of running them. Suspended coroutines are registered so that they can be destroyed
 * together. Worker threads, timers and cancel tokens build on these states, and their results
 * reach the awaiting code by the same path.
 */
#include "engine/world/Task.h"

#include "engine/world/Parts.h"

namespace Engine {
namespace Detail {

void PostQueue::Post(std::function<void()> action) {
    std::lock_guard guard(lock);
    if (!closed) actions.push_back(std::move(action));
}

std::vector<std::function<void()>> PostQueue::Take() {
    std::lock_guard guard(lock);
    // Takes the whole batch, so actions that are posted while it runs end up in the next one.
    return std::exchange(actions, {});
}

void PostQueue::Close() {
    // Declared before the guard and thus destroyed after the lock is released. Destroying an
    // action can run destructors that post again, which would deadlock under the lock.
    std::vector<std::function<void()>> dropped;
    std::lock_guard guard(lock);
    closed = true;
    dropped.swap(actions);
}

std::shared_ptr<PostQueue> CurrentPostQueue() {
    World* world = World::CurrentOrNull();
    return world ? ComponentAccess::Parts(*world).posts : nullptr;
}

std::shared_ptr<SuspendedTasks> CurrentSuspendedTasks() {
    World* world = World::CurrentOrNull();
    return world ? ComponentAccess::Parts(*world).tasks : nullptr;
}

TaskStateBase::TaskStateBase(CancelToken cancel) : cancel(std::move(cancel)), home(CurrentPostQueue()) {}

void TaskStateBase::Cancel() {
    Fail(std::make_exception_ptr(TaskCancelled()));
}

void TaskStateBase::Rethrow() {
    observed = true;
    // Cancellation comes before a stored error or result.
    if (cancel.Cancelled()) throw TaskCancelled();
    if (error) std::rethrow_exception(error);
}

TaskStateBase::~TaskStateBase() {
    // The last reference is gone, so nobody can read the error any more. It is rethrown only to
    // tell its type: a cancelled task ends silently, others are logged.
    if (!error || observed) return;
    try {
        std::rethrow_exception(error);
    } catch (const TaskCancelled&) {
    } catch (...) {
        LogCurrentException("in a task whose result nobody looked at");
    }
}

void TaskStateBase::Then(std::function<void()> continuation) {
    observed = true;
    {
        std::lock_guard guard(lock);
        // Checked under the lock that Finish holds while it sets done and takes the list. So a
        // continuation is either in that list or posted below, and none is lost.
        if (!Done()) {
            continuations.push_back(std::move(continuation));
            return;
        }
    }
    if (home) home->Post(std::move(continuation));
}

void TaskStateBase::Fail(std::exception_ptr failure) {
    if (Done()) return;
    // The error must be stored before Finish sets done, because other threads read it after they
    // have seen done.
    error = std::move(failure);
    Finish();
}

void TaskStateBase::Finish() {
    std::vector<std::function<void()>> waiting;
    {
        std::lock_guard guard(lock);
        done.store(true, std::memory_order_release);
        waiting.swap(continuations);
    }
    if (!home) return;
    for (auto& continuation : waiting) home->Post(std::move(continuation));
}

void TaskRegistry::Add(void* coroutine) {
    std::lock_guard guard(lock);
    coroutines.insert(coroutine);
}

void TaskRegistry::Remove(void* coroutine) {
    std::lock_guard guard(lock);
    coroutines.erase(coroutine);
}

void TaskRegistry::EndAll() {
    for (;;) {
        void* next;
        {
            std::lock_guard guard(lock);
            if (coroutines.empty()) return;
            next = *coroutines.begin();
            coroutines.erase(coroutines.begin());
        }
        // Destroyed without the lock, since the coroutine's promise may call Remove, which takes
        // it. Destruction can also remove other coroutines, so each round starts again from the
        // set.
        std::coroutine_handle<>::from_address(next).destroy();
    }
}

// Work that hasn't started is dropped. Work that is running finishes first, because join waits for
// it.
WorkerPool::~WorkerPool() {
    {
        std::lock_guard guard(lock);
        ending = true;
        queue.clear();
    }
    wake.notify_all();
    for (auto& thread : threads) thread.join();
}

void WorkerPool::Run(std::function<void()> work) {
    std::lock_guard guard(lock);
    queue.push_back(std::move(work));
    // A thread is added only if the idle ones can't cover the queue: with one idle and two items
    // queued, a second one starts. Beyond four threads, work waits in the queue.
    if (idle < int(queue.size()) && threads.size() < 4) threads.emplace_back([this] { Serve(); });
    wake.notify_one();
}

void WorkerPool::Serve() {
    World::Use use(world);
    std::unique_lock guard(lock);
    for (;;) {
        ++idle;
        wake.wait(guard, [this] { return ending || !queue.empty(); });
        --idle;
        // The wait only returns with an empty queue if the pool is ending.
        if (queue.empty()) return;
        {
            // The inner scope destroys the work and what it captured before the lock is taken
            // again, so destructors may call Run.
            std::function<void()> work = std::move(queue.front());
            queue.pop_front();
            guard.unlock();
            work();
        }
        guard.lock();
    }
}

void RunOnWorkerThread(std::function<void()> work) {
    // While the world ends there are no workers any more. The task never completes then, like all other waiting tasks.
    auto& workers = ComponentAccess::Parts(World::Current()).workers;
    if (!workers) return;
    if (World::Current().Options().realTime) {
        workers->Run(std::move(work));
    } else {
        work();
    }
}

}  // namespace Detail

void CancelToken::OnCancel(std::function<void()> action) const {
    // The state itself is the owner, so the action stays valid as long as the token's state
    // exists. A weak reference avoids a cycle.
    OnCancel(state, std::move(action));
}

void CancelToken::OnCancel(std::weak_ptr<const void> owner, std::function<void()> action) const {
    if (!state) return;
    if (state->cancelled) {
        if (const auto alive = owner.lock()) action();
        return;
    }
    // Clearing expired entries at each registration keeps the list of a long-lived token from
    // growing without end.
    std::erase_if(state->actions, [](const Action& one) { return one.owner.expired(); });
    state->actions.push_back({std::move(owner), std::move(action)});
}

TaskCancelled::TaskCancelled() : std::runtime_error("cancelled") {}
TaskCancelled::~TaskCancelled() = default;

CancelSource::CancelSource() {
    token.state = std::make_shared<CancelToken::State>();
}

void CancelSource::Cancel() {
    // The copy keeps the state alive if an action destroys this source. The flag is set before the
    // actions run, so a nested Cancel returns at once, and an action registered meanwhile runs
    // immediately.
    auto state = token.state;
    if (std::exchange(state->cancelled, true)) return;
    for (auto& action : std::exchange(state->actions, {})) {
        if (const auto owner = action.owner.lock()) action.run();
    }
}

Task<> Yield() {
    TaskSource<> source;
    // The task is already complete. The delay comes from Then, which posts the continuation even
    // for a finished task.
    source.Complete();
    return source.GetTask();
}

namespace {
Task<> StartTimer(bool scaled, TimeSpan time, const CancelToken& token) {
    World& world = World::Current();
    double now = scaled ? world.Time().Now() : world.Time().UnscaledNow();
    TaskSource<> source(token);
    // The timer holds an absolute time on the chosen clock: 1.5 seconds started at 5 are due at
    // 6.5. It shares the task's state through the copied source.
    Detail::ComponentAccess::Parts(world).timers.push_back({scaled, now + time.TotalSeconds(), source, token});
    return source.GetTask();
}
}  // namespace

Task<> Delay(TimeSpan time, CancelToken token) {
    return StartTimer(false, time, token);
}
Task<> DelayScaled(TimeSpan time, CancelToken token) {
    return StartTimer(true, time, token);
}

}  // namespace Engine
