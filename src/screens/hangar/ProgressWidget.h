#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

class MetagameBattlePassCache;

/// Button in the hangar that opens the battle pass. Shows the player's progress, and how many rewards can be claimed.
class ProgressWidget final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    /// Hides the widget if the player has no battle pass.
    void ShowBattlePass(const MetagameBattlePassCache& passes);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> titleText, detailText, claimsText;
    Engine::Ref<Engine::Image> claimsPanel;
    Engine::Ref<Engine::Slider> progressBar;
};

}  // namespace Stratolance
