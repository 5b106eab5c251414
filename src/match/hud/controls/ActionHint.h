#pragma once

#include "engine/ui/text/Text.h"
#include "ui/framework/widgets/ControllerBasedImage.h"

namespace Stratolance::Match {

/// Tells with which key or gamepad button something in a match is done:
///     {"type": "ActionHint", "action": "FireMissile"}
class ActionHint final : public ControllerFollower {
public:
    void Describe(Engine::Fields& fields) override;
    /// Makes its own widgets.
    void OnCreate() override;

private:
    void Update(bool wanted) override;

    std::string map = "Gameplay", action;
    Engine::Ref<Engine::Image> buttonImage, keyImage;
    Engine::Ref<Engine::Text> keyText;
};

}  // namespace Stratolance::Match
