#pragma once

#include <functional>
#include <map>

#include "engine/base/Event.h"

namespace Stratolance::Match {

/// Where a lesson stands. Reports use the names.
enum class TutorialStates : int32_t {
    Transition = 0,  // on the way from one section to the next
    Popup = 1,       // the step is explained
    Start = 2,
    Step = 3,    // the player's turn, until he has done it
    Finish = 4,  // decides how the next step begins
    EndTutorial = 5,
    Idle = 6,  // until a section begins again
};

/// Runs what belongs to the present state. Each state is added once; what is done on entering it still sees the state
/// before, so it never changes the state itself.
class TutorialStateMachine {
public:
    using Action = std::function<void()>;

    /// After every change.
    Engine::Event<TutorialStates> OnSetState;

    /// Either action may be empty. Throws when the state is there already.
    void AddState(TutorialStates state, Action onEnterStateEvent, Action onUpdateEvent);
    /// Enters it, also when it is the present one. Throws for one that was never added.
    void SetState(TutorialStates newState);
    /// Once a frame.
    void UpdateState();
    TutorialStates CurrentState() const { return currentState; }

private:
    struct Actions {
        Action onEnter, onUpdate;
    };
    std::map<TutorialStates, Actions> states;
    TutorialStates currentState = TutorialStates::Transition;
};

}  // namespace Stratolance::Match
