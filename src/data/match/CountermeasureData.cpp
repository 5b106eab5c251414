/*
 * Defines the types of countermeasures and reads their settings. One table feeds both the list of
 * names and the lookup of effects, so a type added there is known to both.
 */
#include "data/match/CountermeasureData.h"

namespace Stratolance {

static constexpr std::pair<std::string_view, CountermeasureEffect> CountermeasureEffects[]{
    {CountermeasureType::Flare, CountermeasureEffect::Deflect},
    {CountermeasureType::Chaff, CountermeasureEffect::Hide},
};

KnownNames CountermeasureType::All() {
    return NamesIn(CountermeasureEffects);
}

std::optional<CountermeasureEffect> CountermeasureType::EffectOf(std::string_view type) {
    return FindIn(CountermeasureEffects, type);
}

void Countermeasure::Describe(Engine::Fields& fields) {
    fields("Id", id)("Cooldown", cooldown)("ImmunityTime", immunityTime)("MaxDistance", maxDistance);
    fields("MinDistance", minDistance)("UpgradeInfo", upgradeInfo)("Tier", tier);
}

void CountermeasureConfig::ResetCountermeasures() {
    // The assignment drops all earlier entries. Fields that aren't named here keep their defaults,
    // such as an immunity of 0 seconds, and maxPerMatch isn't changed.
    countermeasures = {
        {CountermeasureType::Flare,
         {.id = CountermeasureType::Flare, .cooldown = 10, .maxDistance = 600, .minDistance = 100, .tier = 1}}};
}

void CountermeasureConfig::Describe(Engine::Fields& fields) {
    fields("Countermeasures", countermeasures)("MaxPerMatch", maxPerMatch);
}

}  // namespace Stratolance
