#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

/// The way into a match, with what it pays more than usual.
class BattleButton final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    /// 1 for an ordinary reward.
    void Setup(double softMultiplier, double xpMultiplier);
    void SetText(const std::string& text) { buttonText->SetText(text); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> buttonText, bonusText;
    Engine::Ref<Engine::Entity> containerWithBonus;
};

}  // namespace Stratolance
