#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

class MetagameBattlePassCache;
class MetagameMilitaryContractsCache;

/// Button in the hangar that opens the battle pass or the military contracts. Shows the player's progress, and how many
/// rewards can be claimed.
class ProgressWidget final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    // These hide the widget if there is nothing to show.

    void ShowBattlePass(const MetagameBattlePassCache& passes);
    /// Shows the contract that will be full soonest.
    void ShowMilitaryContracts(const MetagameMilitaryContractsCache& contracts);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click = {}; }

private:
    void Show(const std::string& detail, float share, int claims);

    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> titleText, detailText, claimsText;
    Engine::Ref<Engine::Image> iconImage, claimsPanel;
    Engine::Ref<Engine::Slider> progressBar;
    Engine::Subscription click;
};

}  // namespace Stratolance
