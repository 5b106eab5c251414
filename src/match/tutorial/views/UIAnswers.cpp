/*
 * Connects up to three answers to the gameplay UI input actions and holds the subscriptions until
 * Stop or the next Start.
 */
#include "match/tutorial/views/UIAnswers.h"

#include "core/input/ControllerInputManager.h"

namespace Stratolance::Match {

void UIAnswers::Start(Engine::World& world, const Action& take, const Action& left, const Action& right) {
    Stop();
    auto on = [&](Engine::InputAction& input, const Action& answer) {
        // Calling an empty function would throw, so left and right can be omitted.
        if (!answer) return;
        // The answer is copied, but time is a reference, so the world has to outlive the
        // subscription.
        subscriptions += input.OnPerformed.Subscribe([answer, &time = world.Time()](const Engine::InputAction&) {
            // If time is stopped, the player is answering another popup.
            if (time.Scale() > 0) answer();
        });
    };
    auto& actions = ControllerInputManager::Instance()->PlayerInputActions().GameplayUI;
    on(actions.TakeUIAction, take);
    on(actions.SelectLeft, left);
    on(actions.SelectRight, right);
}

void UIAnswers::Stop() {
    subscriptions.Clear();
}

}  // namespace Stratolance::Match
