#pragma once

#include "match/render/map/SceneLightingVariants.h"

namespace Stratolance {

/// Lights the hangar like the player's own hour of the day. The first visit ever is by day.
class SetHangarLightingBasedOnTime final : public Engine::Component {
public:
    enum Variant { Day, Sunset, Night };

    /// The hangar's, if one is open.
    static SetHangarLightingBasedOnTime* Instance();

    int dayStartHour = 5, sunsetStartHour = 15, nightStartHour = 18;

    int GetVariantBasedOnTimeOfDay() const;
    int VariantAt(int hour) const;
    void SetSceneLightVariant(int variant);
    /// The one that is shown.
    int SceneLightVariant() const;

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { SetSceneLightVariant(GetVariantBasedOnTimeOfDay()); }
};

}  // namespace Stratolance
