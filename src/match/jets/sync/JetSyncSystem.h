#pragma once

#include <optional>

#include "match/jets/JetSystem.h"
#include "match/jets/sync/SyncArgs.h"

namespace Stratolance::Match {

class CountermeasureComponent;
class HealthComponent;
class IdComponent;
class JetEnhancementSystem;
class JetMissileSystem;
class MachineGunComponent;
class MissileComponent;
class MissileReloadComponent;
class PhysicsComponent;
class TargetComponent;

/// On the match server: tells the players' games where a jet is and what happens to it. Enable it after the jet's
/// input, so that it sends what the tick's input has done.
class JetSyncSystem : public JetSystem {
public:
    void OnEnable() override;

private:
    void HandleTick();
    void HandleShot(MissileComponent& missile, int32_t shotIndex);

    Companion<IdComponent> idComponent{this};
    Companion<CountermeasureComponent> countermeasureComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<MachineGunComponent> machineGunComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<JetMissileSystem> jetMissileSystem{this};
    Companion<JetEnhancementSystem> jetEnhancementSystem{this};
    Companion<TargetComponent> targetComponent{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};
    Engine::Ref<Router> router;
    std::optional<JetRoutes> routes;
    int32_t lastTick = 0;
};

}  // namespace Stratolance::Match
