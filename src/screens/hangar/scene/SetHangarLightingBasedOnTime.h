#pragma once

#include "match/render/map/SceneLightingVariants.h"

namespace Stratolance {

/// Lights the hangar like the player's own hour of the day. The first visit ever is by day.
class SetHangarLightingBasedOnTime final : public Engine::Component {
public:
    enum Variant { Day, Sunset, Night };

    int dayStartHour = 5, sunsetStartHour = 15, nightStartHour = 18;

    int GetVariantBasedOnTimeOfDay() const;
    int VariantAt(int hour) const;
    void SetSceneLightVariant(int variant) { Get<Match::SceneLightingVariants>()->ApplySettings(variant); }

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { SetSceneLightVariant(GetVariantBasedOnTimeOfDay()); }
};

}  // namespace Stratolance
