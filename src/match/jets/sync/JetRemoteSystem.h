#pragma once

#include <optional>

#include "match/jets/JetSystem.h"
#include "match/jets/sync/DueActions.h"
#include "match/jets/sync/SyncArgs.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

class AnimationComponent;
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

/// Runs on the client, in matches with a match server. Shows another player's jet as the server reports it, DelayRemote
/// ticks late.
class JetRemoteSystem : public JetSystem {
public:
    /// Finishes the jet's previous life. Call it before the jet respawns, with the tick in which the game shows that.
    /// Otherwise, reports of earlier damage that arrive at the same time or later could destroy the jet again.
    void BeginLife(int32_t tick);

    void OnEnable() override;

private:
    void HandleTick(int deltaTick);
    /// Moves the flaps, rudders and engine flames. The server doesn't send the pilot's controls, so they are guessed
    /// from the flight.
    void AnimateFlight(float seconds);
    void HandleShootMissile(int32_t tick, const JetShootMissileArgs& args);
    /// Runs the action DelayRemote ticks after the given tick.
    void Schedule(int32_t tick, std::function<void()> action);

    Companion<AnimationComponent> animationComponent{this};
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
    Engine::Quaternion lastRotation;
    DueActions events;
    /// Tick in which the jet's current life began here.
    int32_t firstTick = 0;
};

}  // namespace Stratolance::Match
