#pragma once

#include <vector>

namespace Stratolance {

/// Tracks whether the player is in the menus or in a match, as a stack: a match is on top of the menus that it was
/// started from.
class SceneContext {
public:
    enum class State { None, MainMenu, Gameplay };

    static bool ContextIsPlaying(State state) { return state == State::Gameplay; }
    static bool ContextNotPlaying(State state) { return state != State::Gameplay; }

    void Push(State state) { states.push_back(state); }
    /// Top and Pop return None if the stack is empty.
    State Top() const { return states.empty() ? State::None : states.back(); }
    State Pop() {
        State top = Top();
        if (!states.empty()) states.pop_back();
        return top;
    }
    void Clear() { states.clear(); }
    int StatesCount() const { return int(states.size()); }
    /// Returns false if the top is None, whatever the predicate says.
    bool Matches(bool (*predicate)(State)) const { return Top() != State::None && predicate(Top()); }
    void PopUntilMainMenu() {
        while (!states.empty() && Top() != State::MainMenu) Pop();
    }

private:
    std::vector<State> states;
};

}  // namespace Stratolance
