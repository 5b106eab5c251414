#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

/// Lets the player answer a question during the flight with gamepad or keyboard, without a mouse.
class UIAnswers {
public:
    using Action = std::function<void()>;
    /// Starts to listen. take is called when the player presses Enter or the gamepad's confirm button, left and right
    /// when they press those directions. Call Stop when the view with the question is disabled.
    void Start(Engine::World& world, const Action& take, const Action& left = {}, const Action& right = {});
    void Stop();

private:
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
