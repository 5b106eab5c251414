#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Dravo {

/// Waits for named tasks: once every one is done it runs its completions. In automatic mode that happens whenever a
/// task is done or a completion is added while none is open, so also again; DestroyCompletionAfterExecution makes it
/// happen once. What a completion throws reaches the caller, and the later completions don't run.
class TaskBarrier {
public:
    using Completion = std::function<void()>;

    TaskBarrier() = default;
    /// All tasks are open; nothing runs yet, even without tasks.
    explicit TaskBarrier(const std::vector<std::string>& tasks, std::vector<Completion> completions = {});

    std::vector<std::string> GetTasks() const;
    /// One that was done is open again.
    void AddTask(const std::string& task);
    /// Completes nothing, even if it was the last one open.
    void RemoveTask(const std::string& task) { taskFinished.erase(task); }
    /// A name that was never added is ignored.
    void TaskDone(const std::string& task);
    bool HasTask(const std::string& task) const { return taskFinished.contains(task); }
    bool CompletedTask(const std::string& task) const;
    /// True also without tasks.
    bool CompletedTasks() const;

    void AddCompletion(Completion completion);
    void ClearCompletionCallbacks() { completions.clear(); }
    void DestroyCompletionAfterExecution() { destroyCompletion = true; }
    /// From now on completions run only by ExecuteCompletion.
    void ExecuteCompletionManually() { executeAutomatically = false; }
    /// In manual mode: runs the completions if every task is done.
    void ExecuteCompletion();

    /// Told at each added or finished task how all stand: "| connection:True | PLAYER_ACCOUNT:False |", the current
    /// one in capitals.
    void AddStatusCallback(std::function<void(const std::string&)> callback) { statusCallback = std::move(callback); }
    void ClearStatusCallback() { statusCallback = nullptr; }
    void SetVerbose(bool value) { verbose = value; }

private:
    void LogTasks(const std::string& current) const;
    void CheckAllTasksCompleted();

    Engine::OrderedMap<std::string, bool> taskFinished;
    std::vector<Completion> completions;
    std::function<void(const std::string&)> statusCallback;
    bool executeAutomatically = true;
    bool destroyCompletion = false;
    bool verbose = true;
};

}  // namespace Dravo

namespace Stratolance {
using Dravo::TaskBarrier;
}
