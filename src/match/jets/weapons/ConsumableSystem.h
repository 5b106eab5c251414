#pragma once

#include <string>

#include "engine/base/OrderedMap.h"
#include "match/jets/JetSystem.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance::Match {

class JetEnhancementSystem;

/// Counts the consumables that a jet uses in a match.
class ConsumableSystem : public JetSystem {
public:
    // These pass the consumable's id
    Engine::Event<const std::string&> OnFlareConsumed, OnEnhancementConsumed;
    Engine::Event<const std::string&, TargetableComponent*> OnMissileConsumed;

    const Engine::OrderedMap<std::string, int32_t>& UsedConsumables() const { return usedConsumables; }

    /// Adds difference, which may be negative, to the number of used items. Called if the match server has counted
    /// differently.
    void Correct(const std::string& id, int32_t difference) { usedConsumables[id] += difference; }

    void OnEnable() override;

private:
    void Count(const std::string& id);

    Companion<CountermeasureComponent> countermeasureComponent{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};
    Companion<JetEnhancementSystem> jetEnhancementSystem{this};
    Engine::OrderedMap<std::string, int32_t> usedConsumables;
};

}  // namespace Stratolance::Match
