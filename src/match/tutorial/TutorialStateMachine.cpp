/*
 * Keeps the actions of each state in a map and calls them on entry and on update.
 */
#include "match/tutorial/TutorialStateMachine.h"

#include <stdexcept>

namespace Stratolance::Match {

void TutorialStateMachine::AddState(TutorialStates state, Action onEnterStateEvent, Action onUpdateEvent) {
    // If the state exists, try_emplace leaves its actions as they were.
    const bool added = states.try_emplace(state, std::move(onEnterStateEvent), std::move(onUpdateEvent)).second;
    if (!added) throw std::logic_error("this state of the lesson was added before");
}

void TutorialStateMachine::SetState(TutorialStates newState) {
    const Actions& actions = states.at(newState);
    if (actions.onEnter) actions.onEnter();
    currentState = newState;
    OnSetState(newState);
}

void TutorialStateMachine::UpdateState() {
    // Uses find, because the initial state may not have been added yet.
    auto actions = states.find(currentState);
    if (actions != states.end() && actions->second.onUpdate) actions->second.onUpdate();
}

}  // namespace Stratolance::Match
