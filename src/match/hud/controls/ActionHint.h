#pragma once

#include "engine/ui/text/Text.h"
#include "ui/framework/widgets/ControllerBasedImage.h"

namespace Stratolance::Match {

/// Shows the key or gamepad button that triggers an action in a match. In a layout file:
///     {"type": "ActionHint", "action": "FireMissile"}
class ActionHint final : public ControllerFollower {
public:
    void Describe(Engine::Fields& fields) override;
    /// Creates the widgets that the layout file doesn't provide.
    void OnCreate() override;

private:
    void Update(bool wanted) override;

    std::string map = "Gameplay", action;
    Engine::Ref<Engine::Image> buttonImage, keyImage;
    Engine::Ref<Engine::Text> keyText;
};

}  // namespace Stratolance::Match
