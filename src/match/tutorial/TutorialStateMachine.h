#pragma once

#include <functional>
#include <map>

#include "engine/base/Event.h"

namespace Stratolance::Match {

/// State of the flying lesson. The names are used in analytics.
enum class TutorialStates : int32_t {
    Transition = 0,  // fades to the next section
    Popup = 1,       // explains the step
    Start = 2,
    Step = 3,    // waits until the player has done the task
    Finish = 4,  // decides how the next step begins
    EndTutorial = 5,
    Idle = 6,  // waits until a section starts again
};

/// Runs the actions of the current state. An onEnter action is called before CurrentState changes, so it must not call
/// SetState itself.
class TutorialStateMachine {
public:
    using Action = std::function<void()>;

    /// Raised after every change.
    Engine::Event<TutorialStates> OnSetState;

    /// Adds a state. Either action may be empty. Throws std::logic_error if the state was added before.
    void AddState(TutorialStates state, Action onEnterStateEvent, Action onUpdateEvent);
    /// Enters a state, even if it is the current one. Throws std::out_of_range if it was never added.
    void SetState(TutorialStates newState);
    /// Call it once a frame.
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
