#pragma once

#include <string>
#include <vector>

#include "match/jets/JetSystem.h"

namespace Stratolance::Match {

class ConsumableSystem;
class CountermeasureComponent;
class EnhancementComponent;
class HealthComponent;
class IdComponent;
class JetRollbackSystem;
class MissileReloadComponent;

/// Used in the game, in matches with a match server. When the player is destroyed, it sets the jet's missiles,
/// countermeasures and enhancements to what the server's jet has left: items used just before may have been too late
/// for the server. Enable it when the jet has all its items.
class JetStockSystem : public JetSystem {
public:
    void OnEnable() override;

private:
    /// Counts an item that the server's jet has used.
    void Take(int32_t& amount);
    void Restore();
    void Correct(const std::string& id, int32_t& amount, int32_t right);

    Companion<IdComponent> idComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<ConsumableSystem> consumableSystem{this};
    Companion<JetRollbackSystem> jetRollbackSystem{this};
    Companion<CountermeasureComponent> countermeasureComponent{this};
    Companion<EnhancementComponent> enhancementComponent{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};

    // What the server's jet has left, by slot
    std::vector<int32_t> missiles, enhancements;
    int32_t countermeasures = 0;
};

}  // namespace Stratolance::Match
