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

/// On a phone, in a match that a server decides: once the player has fallen, his jet has the missiles, countermeasures
/// and enhancements that the server's has left. Those that he used just before came too late there. Enable it when the
/// jet has all it carries.
class JetStockSystem : public JetSystem {
public:
    void OnEnable() override;

private:
    /// The server's jet has used one.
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
