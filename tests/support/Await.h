#pragma once

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/world/World.h"

namespace Support {

/// Repeats the step until the condition holds. Use it for results that depend on the network or another thread. Returns
/// false after a minute of real time, which is enough for slow machines.
template <class Step, class Condition>
[[nodiscard]] bool StepUntil(Step step, Condition condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

/// Runs short frames until the condition holds. Throws after a minute.
template <class Condition>
void RunUntil(Engine::World& world, Condition condition) {
    if (!StepUntil([&] { world.RunFrame(0.001); }, condition))
        throw std::runtime_error("The condition did not hold within a minute");
}

/// Runs frames until the task is done, and returns its result.
template <class T>
decltype(auto) Await(Engine::World& world, const Engine::Task<T>& task) {
    RunUntil(world, [&] { return task.Done(); });
    return task.Result();
}

}  // namespace Support
