/*
 * Keeps a flag for each task name and runs the completions when all flags are set. In automatic
 * mode TaskDone and AddCompletion trigger that check, in manual mode only ExecuteCompletion does.
 * The status callback hears of a finished task before the completions run.
 */
#include "libs/barrier/TaskBarrier.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace Dravo {

TaskBarrier::TaskBarrier(const std::vector<std::string>& tasks, std::vector<Completion> completions)
    : completions(std::move(completions)) {
    for (auto& task : tasks) taskFinished[task] = false;
}

std::vector<std::string> TaskBarrier::GetTasks() const {
    std::vector<std::string> tasks;
    for (auto& [task, finished] : taskFinished) tasks.push_back(task);
    return tasks;
}

void TaskBarrier::AddTask(const std::string& task) {
    taskFinished[task] = false;
    LogTasks(task);
}

void TaskBarrier::TaskDone(const std::string& task) {
    bool* finished = taskFinished.Find(task);
    if (!finished) return;
    *finished = true;
    LogTasks(task);
    if (executeAutomatically) CheckAllTasksCompleted();
}

bool TaskBarrier::CompletedTask(const std::string& task) const {
    const bool* finished = taskFinished.Find(task);
    return finished && *finished;
}

bool TaskBarrier::CompletedTasks() const {
    return std::all_of(taskFinished.begin(), taskFinished.end(), [](auto& task) { return task.second; });
}

void TaskBarrier::AddCompletion(Completion completion) {
    completions.push_back(std::move(completion));
    if (executeAutomatically) CheckAllTasksCompleted();
}

void TaskBarrier::ExecuteCompletion() {
    // In automatic mode the completions have their own triggers, so running them here too would
    // repeat them.
    if (!executeAutomatically) CheckAllTasksCompleted();
}

void TaskBarrier::LogTasks(const std::string& current) const {
    if (!verbose || !statusCallback) return;
    std::string status = "|";
    for (auto& [task, finished] : taskFinished) {
        status += " " + (task == current ? Engine::ToUpper(task) : task) + (finished ? ":True |" : ":False |");
    }
    statusCallback(status);
}

void TaskBarrier::CheckAllTasksCompleted() {
    if (!CompletedTasks()) return;
    // Loops over a copy, because a completion may add or clear completions, which would invalidate
    // iterators into the member.
    for (auto& completion : std::vector(completions)) completion();
    // Reached only if no completion threw. After an exception the list stays as it is.
    if (destroyCompletion) completions.clear();
}

}  // namespace Dravo
