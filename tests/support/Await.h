#pragma once

#include <chrono>
#include <source_location>
#include <stdexcept>
#include <string>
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

/// The line of a test that waits. Functions that wait for what their caller chooses take it as their last parameter and
/// pass it on, so that a failure names the caller.
using Place = std::source_location;

/// Throws an exception whose message names the place. Call it if a test has waited too long.
[[noreturn]] inline void GiveUp(const Place& place) {
    throw std::runtime_error(place.file_name() + (":" + std::to_string(place.line())) +
                             ": The condition did not hold within a minute");
}

/// Runs short frames until the condition holds. Throws after a minute.
template <class Condition>
void RunUntil(Engine::World& world, Condition condition, Place place = Place::current()) {
    if (!StepUntil([&] { world.RunFrame(0.001); }, condition)) GiveUp(place);
}

/// Runs frames until the task is done, and returns its result.
template <class T>
decltype(auto) Await(Engine::World& world, const Engine::Task<T>& task, Place place = Place::current()) {
    RunUntil(world, [&] { return task.Done(); }, place);
    return task.Result();
}

}  // namespace Support
