#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

class MetagameBattlePassCache;
class MetagameMilitaryContractsCache;

/// A way from the hangar to something that grows: how far it is, and how much waits to be claimed.
class ProgressWidget final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    // Hidden while there is nothing of the kind

    void ShowBattlePass(const MetagameBattlePassCache& passes);
    /// The one that is full first.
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
