#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

/// Answers a question in the middle of a flight without the mouse: by gamepad and by keys.
class UIAnswers {
public:
    using Action = std::function<void()>;
    /// While the view with the question is enabled.
    void Start(Engine::World& world, const Action& take, const Action& left = {}, const Action& right = {});
    void Stop();

private:
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
