#pragma once

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/world/World.h"

namespace Support {

/// Runs short frames until the condition holds; throws after a real minute. For what the network decides.
template <class Condition>
void RunUntil(Engine::World& world, Condition condition) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) throw std::runtime_error("waited in vain");
        world.RunFrame(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

/// The task's result, after as many frames as it takes.
template <class T>
decltype(auto) Await(Engine::World& world, const Engine::Task<T>& task) {
    RunUntil(world, [&] { return task.Done(); });
    return task.Result();
}

}  // namespace Support
