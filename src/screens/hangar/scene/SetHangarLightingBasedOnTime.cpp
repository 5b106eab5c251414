/*
 * Picks a lighting variant from the player's local hour and passes it to the variants component on
 * the same entity. Without that component, setting does nothing and reading gives -1.
 */
#include "screens/hangar/scene/SetHangarLightingBasedOnTime.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/world/World.h"

namespace Stratolance {

const Engine::RegisterComponents<SetHangarLightingBasedOnTime> registered;

void SetHangarLightingBasedOnTime::Describe(Engine::Fields& fields) {
    fields("dayStartHour", dayStartHour)("sunsetStartHour", sunsetStartHour)("nightStartHour", nightStartHour);
}

SetHangarLightingBasedOnTime* SetHangarLightingBasedOnTime::Instance() {
    return Engine::World::Current().FindFirst<SetHangarLightingBasedOnTime>();
}

void SetHangarLightingBasedOnTime::SetSceneLightVariant(int variant) {
    if (auto* variants = Get<Match::SceneLightingVariants>()) variants->ApplySettings(variant);
}

int SetHangarLightingBasedOnTime::SceneLightVariant() const {
    const auto* variants = Get<Match::SceneLightingVariants>();
    return variants ? variants->CurrentIndex() : -1;
}

// The night spans midnight, hence the "or": by default, 18 to 23 and 0 to 4 are Night, 5 to 14 Day
// and 15 to 17 Sunset.
int SetHangarLightingBasedOnTime::VariantAt(int hour) const {
    if (hour < dayStartHour || hour >= nightStartHour) return Night;
    return hour < sunsetStartHour ? Day : Sunset;
}

int SetHangarLightingBasedOnTime::GetVariantBasedOnTimeOfDay() const {
    if (EnvPlayerPrefs::IsHangarFirstSession) {
        // Asking uses up the first session, so a second call returns the variant for the hour.
        EnvPlayerPrefs::IsHangarFirstSession = false;
        return Day;
    }
    const Engine::Clock& clock = GetWorld().Time();
    return VariantAt((clock.UtcNow() + clock.LocalOffset()).Hour());
}

}  // namespace Stratolance
