#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <vector>

namespace Stratolance::Match {

/// Delays messages of the match server until the game shows the tick at which they were sent.
class DueActions {
public:
    void Add(int32_t tick, std::function<void()> action) {
        auto later = std::ranges::upper_bound(actions, tick, {}, &Action::tick);
        actions.insert(later, Action{tick, std::move(action)});
    }
    /// Runs and removes all actions up to this tick, sorted by tick. Actions of the same tick run in the order in which
    /// they were added.
    void Run(int32_t now) {
        while (!actions.empty() && actions.front().tick <= now) {
            const auto run = std::move(actions.front().run);
            actions.erase(actions.begin());
            run();
        }
    }
    void RemoveBefore(int32_t tick) {
        std::erase_if(actions, [tick](const Action& action) { return action.tick < tick; });
    }
    void Clear() { actions.clear(); }

private:
    struct Action {
        int32_t tick;
        std::function<void()> run;
    };
    std::vector<Action> actions;
};

}  // namespace Stratolance::Match
