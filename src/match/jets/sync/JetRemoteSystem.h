#pragma once

#include <optional>

#include "match/jets/JetSystem.h"
#include "match/jets/sync/DueActions.h"
#include "match/jets/sync/SyncArgs.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

class HealthComponent;
class IdComponent;
class JetCountermeasureSystem;
class JetEnhancementSystem;
class JetTargetSystem;
class MachineGunComponent;
class MachineGunSystem;
class MissileReloadComponent;
class PhysicsComponent;
class TeamComponent;

/// In a player's game, in a match that a server decides: shows another player's jet, DelayRemote ticks late.
class JetRemoteSystem : public JetSystem {
public:
    /// Beyond the newest state, which was the last one.
    bool fliesOn = false;

    void OnEnable() override;

private:
    void HandleTick();
    void HandleShootMissile(int32_t tick, const JetShootMissileArgs& args);
    /// Runs DelayRemote ticks after its stamp.
    void Schedule(int32_t tick, std::function<void()> action);

    Companion<IdComponent> idComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<MachineGunComponent> machineGunComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<TeamComponent> teamComponent{this};
    Companion<JetCountermeasureSystem> jetCountermeasureSystem{this};
    Companion<JetEnhancementSystem> jetEnhancementSystem{this};
    Companion<MachineGunSystem> machineGunSystem{this};
    Companion<JetTargetSystem> jetTargetSystem{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};
    Timeline<JetSyncArgs> snapshots;
    DueActions events;
};

}  // namespace Stratolance::Match
