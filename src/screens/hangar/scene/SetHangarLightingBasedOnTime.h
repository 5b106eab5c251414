#pragma once

#include "match/render/map/SceneLightingVariants.h"

namespace Stratolance {

/// Lights the hangar according to the player's local time. The very first visit is always by day.
class SetHangarLightingBasedOnTime final : public Engine::Component {
public:
    enum Variant { Day, Sunset, Night };

    /// Null if the hangar isn't loaded.
    static SetHangarLightingBasedOnTime* Instance();

    int dayStartHour = 5, sunsetStartHour = 15, nightStartHour = 18;

    int GetVariantBasedOnTimeOfDay() const;
    int VariantAt(int hour) const;
    void SetSceneLightVariant(int variant);
    /// Returns the current variant. -1 if the scene has no variants.
    int SceneLightVariant() const;

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { SetSceneLightVariant(GetVariantBasedOnTimeOfDay()); }
};

}  // namespace Stratolance
