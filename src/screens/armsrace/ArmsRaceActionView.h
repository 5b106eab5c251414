#pragma once

#include "engine/ui/Control.h"
#include "screens/armsrace/ArmsRaceUtils.h"

namespace Stratolance {

/// Shows how many points an action earns. If the action has several kinds, a button lists them.
class ArmsRaceActionView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> moreButton;

    void Setup(const ArmsRaceAction& action, bool canShowMore);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> actionDescription, scorePerActionUnit, actionUnitLabel;
};

}  // namespace Stratolance
