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

/// On the client, sets the player's missiles, countermeasures and enhancements to the match server's amounts whenever
/// the jet is destroyed or revived. The amounts can differ because items used just before the jet is destroyed may
/// reach the server too late. Enable it once the jet has all its items.
class JetStockSystem : public JetSystem {
public:
    void OnEnable() override;

private:
    /// Subtracts an item that the match server has reported as used.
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
