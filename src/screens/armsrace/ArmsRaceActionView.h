#pragma once

#include "engine/ui/Control.h"
#include "screens/armsrace/ArmsRaceUtils.h"

namespace Stratolance {

/// What an action earns. One that stands for several kinds leads to them.
class ArmsRaceActionView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> moreButton;

    void Setup(const ArmsRaceAction& action, bool canShowMore);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> actionDescription, scorePerActionUnit, actionUnitLabel;
};

}  // namespace Stratolance
