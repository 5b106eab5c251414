#include "screens/hangar/scene/SetHangarLightingBasedOnTime.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/world/World.h"

namespace Stratolance {

static const Engine::RegisterComponents<SetHangarLightingBasedOnTime> registeredHangarLighting;

void SetHangarLightingBasedOnTime::Describe(Engine::Fields& fields) {
    fields("dayStartHour", dayStartHour)("sunsetStartHour", sunsetStartHour)("nightStartHour", nightStartHour);
}

int SetHangarLightingBasedOnTime::VariantAt(int hour) const {
    if (hour < dayStartHour || hour >= nightStartHour) return Night;
    return hour < sunsetStartHour ? Day : Sunset;
}

int SetHangarLightingBasedOnTime::GetVariantBasedOnTimeOfDay() const {
    if (EnvPlayerPrefs::IsHangarFirstSession) {
        EnvPlayerPrefs::IsHangarFirstSession = false;
        return Day;
    }
    const Engine::Clock& clock = GetWorld().Time();
    return VariantAt((clock.UtcNow() + clock.LocalOffset()).Hour());
}

}  // namespace Stratolance
