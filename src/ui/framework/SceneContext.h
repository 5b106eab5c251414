#pragma once

#include <vector>

namespace Stratolance {

/// Where the player is, as a stack: the match on top of the menus that he left for it.
class SceneContext {
public:
    enum class State { None, MainMenu, Gameplay };

    static bool ContextIsPlaying(State state) { return state == State::Gameplay; }
    static bool ContextNotPlaying(State state) { return state != State::Gameplay; }

    void Push(State state) { states.push_back(state); }
    /// None when the stack is empty; so is Pop then.
    State Top() const { return states.empty() ? State::None : states.back(); }
    State Pop() {
        State top = Top();
        if (!states.empty()) states.pop_back();
        return top;
    }
    void Clear() { states.clear(); }
    int StatesCount() const { return int(states.size()); }
    /// Never while the top is None.
    bool Matches(bool (*predicate)(State)) const { return Top() != State::None && predicate(Top()); }
    void PopUntilMainMenu() {
        while (!states.empty() && Top() != State::MainMenu) Pop();
    }

private:
    std::vector<State> states;
};

}  // namespace Stratolance
