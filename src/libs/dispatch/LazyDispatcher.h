#pragma once

#include <utility>
#include <vector>

#include "libs/dispatch/ThreadDispatcher.h"

namespace Dravo::Modules::Interface {

/// Stands for a dispatcher that isn't there yet: keeps what it is given, and hands everything on once it has its
/// target. Delays begin then. One thread only until that moment.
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

    /// The target must outlive this.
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
