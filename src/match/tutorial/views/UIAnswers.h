#pragma once

#include <functional>
#include <optional>

#include "match/hud/controls/DesktopControls.h"

namespace Stratolance::Match {

/// Answers a question in the middle of a flight without the mouse: by gamepad and by keys.
class UIAnswers {
public:
    using Action = std::function<void()>;
    /// While the view with the question is enabled.
    void Start(Engine::World& world, const Action& take, const Action& left = {}, const Action& right = {});
    void Stop();

private:
    std::optional<DesktopUIActions> keys;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
