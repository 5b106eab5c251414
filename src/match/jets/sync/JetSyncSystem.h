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

/// Used on the match server. Sends a jet's state and events to the players' games. Enable it after the jet's input
/// systems, so that it sends the results of the current tick's input.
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
