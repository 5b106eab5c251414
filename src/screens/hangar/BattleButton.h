#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Control.h"

namespace Stratolance {

/// The way into a match, with what it pays more than usual.
class BattleButton final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    /// 1 for an ordinary reward.
    void Setup(double softMultiplier, double xpMultiplier);
    void SetText(const std::string& text) { buttonText->SetText(text); }
    /// What the player's own bonus brings, and for how long yet. Hidden without one, and once it is over.
    void SetMultiplierPanel(double multiplier, Engine::DateTime activeUntil);

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Text> buttonText, bonusText, multiplierText;
    Engine::Ref<Engine::Entity> containerWithBonus, multiplierPanel;
    double multiplierFactor = 0;
    /// The smallest date while there is none.
    Engine::DateTime multiplierActiveUntil;
    int64_t shownSecond = 0;
};

}  // namespace Stratolance
