#include "match/tutorial/views/UIAnswers.h"

#include "core/input/ControllerInputManager.h"

namespace Stratolance::Match {

void UIAnswers::Start(Engine::World& world, const Action& take, const Action& left, const Action& right) {
    Stop();
    auto listen = [&](PlayerInputActions::GameplayUIActions& actions) {
        auto on = [&](Engine::InputAction& input, const Action& answer) {
            if (!answer) return;
            subscriptions += input.OnPerformed.Subscribe([answer, &time = world.Time()](const Engine::InputAction&) {
                // While everything stands still, the player is asked something else.
                if (time.Scale() > 0) answer();
            });
        };
        on(actions.TakeUIAction, take);
        on(actions.SelectLeft, left);
        on(actions.SelectRight, right);
    };
    keys.emplace(Engine::Input::Of(world));
    listen(keys->Actions());
    if (auto manager = ControllerInputManager::Instance()) listen(manager->PlayerInputActions().GameplayUI);
}

void UIAnswers::Stop() {
    subscriptions.Clear();
    keys.reset();
}

}  // namespace Stratolance::Match
