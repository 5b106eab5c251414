#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/widgets/BadgeView.h"

namespace Stratolance {

class MetagameMilitaryContractsCache;

/// How long the first of the player's military contracts still needs until it is full, or that one waits to be emptied.
/// Hidden while there are no contracts.
class MilitaryContractsWidget final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    void Setup(const MetagameMilitaryContractsCache& contracts);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click = {}; }

private:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> stateText;
    Engine::Ref<Engine::Slider> fillBar;
    Engine::Ref<BadgeView> badge;
    Engine::Subscription click;
};

}  // namespace Stratolance
