#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Dravo {

/// Runs callbacks (completions) as soon as all named tasks are done. If everything is done already, each further call
/// of TaskDone or AddCompletion runs all completions again, unless DestroyCompletionAfterExecution was called. If a
/// completion throws, the caller gets the exception and the remaining completions don't run.
class TaskBarrier {
public:
    using Completion = std::function<void()>;

    TaskBarrier() = default;
    /// Starts with all tasks open. Doesn't run the completions, even if there are no tasks.
    explicit TaskBarrier(const std::vector<std::string>& tasks, std::vector<Completion> completions = {});

    std::vector<std::string> GetTasks() const;
    /// Opens the task again if it was done.
    void AddTask(const std::string& task);
    /// Doesn't run the completions, even if this was the last open task.
    void RemoveTask(const std::string& task) { taskFinished.erase(task); }
    /// Does nothing if the task was never added.
    void TaskDone(const std::string& task);
    bool HasTask(const std::string& task) const { return taskFinished.contains(task); }
    bool CompletedTask(const std::string& task) const;
    /// True if all tasks are done, or if there are none.
    bool CompletedTasks() const;

    void AddCompletion(Completion completion);
    void ClearCompletionCallbacks() { completions.clear(); }
    void DestroyCompletionAfterExecution() { destroyCompletion = true; }
    /// Switches to manual mode, in which completions run only when ExecuteCompletion is called.
    void ExecuteCompletionManually() { executeAutomatically = false; }
    /// Runs the completions if all tasks are done. Does nothing unless ExecuteCompletionManually was called before.
    void ExecuteCompletion();

    /// Sets a callback that receives the state of all tasks whenever a task is added or finished. The changed task is
    /// in capitals:
    ///     | connection:True | PLAYER_ACCOUNT:False |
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
