#pragma once

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/world/World.h"

namespace Support {

/// Takes a step after the other until the condition holds. For what the network or another thread decides. False after
/// a real minute: no slower machine fails, and none that is fast waits.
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

/// The same with short frames; throws instead.
template <class Condition>
void RunUntil(Engine::World& world, Condition condition) {
    if (!StepUntil([&] { world.RunFrame(0.001); }, condition)) throw std::runtime_error("waited in vain");
}

/// The task's result, after as many frames as it takes.
template <class T>
decltype(auto) Await(Engine::World& world, const Engine::Task<T>& task) {
    RunUntil(world, [&] { return task.Done(); });
    return task.Result();
}

}  // namespace Support
