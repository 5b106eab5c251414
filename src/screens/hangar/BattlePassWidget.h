#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

class MetagameBattlePassCache;

/// The hangar's way to the battle pass: how near the next milestone of the season is, and how much waits to be claimed.
class BattlePassWidget final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    /// Hidden while there is no pass.
    void Setup(const MetagameBattlePassCache& passes);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click = {}; }

private:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> titleText, levelText, claimsText;
    Engine::Ref<Engine::Slider> progressBar;
    Engine::Ref<Engine::Image> claimsPanel;
    Engine::Subscription click;
};

}  // namespace Stratolance
