#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Control.h"

namespace Stratolance {

/// Button that leads into a match. Also shows the current bonuses on the rewards of matches.
class BattleButton final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    /// A multiplier of 1 is an ordinary reward and isn't shown.
    void Setup(double softMultiplier, double xpMultiplier);
    void SetText(const std::string& text) { buttonText->SetText(text); }
    /// Shows the player's personal reward multiplier and how long it still lasts. Hidden without a multiplier, or if it
    /// has expired.
    void SetMultiplierPanel(double multiplier, Engine::DateTime activeUntil);

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Text> buttonText, bonusText, multiplierText;
    Engine::Ref<Engine::Entity> containerWithBonus, multiplierPanel;
    double multiplierFactor = 0;
    /// End of the player's multiplier. The smallest DateTime if none is active.
    Engine::DateTime multiplierActiveUntil;
    int64_t shownSecond = 0;
};

}  // namespace Stratolance
