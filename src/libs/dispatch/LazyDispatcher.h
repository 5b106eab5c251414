#pragma once

#include <utility>
#include <vector>

#include "libs/dispatch/ThreadDispatcher.h"

namespace Dravo::Modules::Interface {

/// Stores actions until the real dispatcher is available, then passes them on. Delays start at that moment. Until
/// SetDispatcher has been called, use it on one thread only.
class LazyDispatcher : public IThreadDispatcher {
public:
    using IThreadDispatcher::Dispatch;
    void Dispatch(std::function<void()> action) override {
        if (dispatcher) return dispatcher->Dispatch(std::move(action));
        actions.push_back(std::move(action));
    }
    void DispatchAfter(float seconds, std::function<void()> action) override {
        if (dispatcher) return dispatcher->DispatchAfter(seconds, std::move(action));
        delayedActions.emplace_back(seconds, std::move(action));
    }

    /// target must outlive this object.
    void SetDispatcher(IThreadDispatcher& target) {
        dispatcher = &target;
        for (auto& action : std::exchange(actions, {})) target.Dispatch(std::move(action));
        for (auto& [seconds, action] : std::exchange(delayedActions, {})) {
            target.DispatchAfter(seconds, std::move(action));
        }
    }

private:
    IThreadDispatcher* dispatcher = nullptr;
    std::vector<std::function<void()>> actions;
    std::vector<std::pair<float, std::function<void()>>> delayedActions;
};

}  // namespace Dravo::Modules::Interface
