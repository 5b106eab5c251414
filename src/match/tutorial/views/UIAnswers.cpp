#include "match/tutorial/views/UIAnswers.h"

#include "core/input/ControllerInputManager.h"

namespace Stratolance::Match {

void UIAnswers::Start(Engine::World& world, const Action& take, const Action& left, const Action& right) {
    Stop();
    auto listen = [&](PlayerInputActions::GameplayUIActions& actions) {
        auto on = [this](Engine::InputAction& input, const Action& answer) {
            if (answer) subscriptions += input.OnPerformed.Subscribe([answer](const Engine::InputAction&) { answer(); });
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
