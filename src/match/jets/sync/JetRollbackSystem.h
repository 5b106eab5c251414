#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "match/jets/JetSystem.h"
#include "match/jets/sync/DueActions.h"
#include "match/jets/sync/SyncArgs.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

class HealthComponent;
class IdComponent;
class InputComponent;
class JetMissileSystem;
class JetTargetSystem;
class MachineGunSystem;
class MissileComponent;
class PhysicsComponent;

/// Runs on the client, in matches with a match server. The player's own jet reacts to input at once. This system
/// compares its flight with the server's result of the same input. If they differ, it corrects the jet and repeats the
/// flight since then.
class JetRollbackSystem : public JetSystem {
public:
    /// The jet is corrected if it is at least this many metres away from its position on the server.
    static constexpr float Tolerance = 10;

    /// Resets the counters. Call it at the start of a match.
    void Initialize() { rollbackCount = fineCount = 0; }
    int32_t RollbackCount() const { return rollbackCount; }
    /// Number of states from the server that agreed with the jet's own flight.
    int32_t FineCount() const { return fineCount; }
    int32_t RollbacksCountSinceTick(int32_t tick) const;
    /// Returns where the jet should be on the server in this tick of the server, or nothing if that was too long ago.
    std::optional<Engine::Vector3> PlaceOnServer(int32_t tick) const;
    /// Moves the jet forward to where it should be by now. Call it after a respawn, with the tick at which the server
    /// launched the jet.
    void BeginLife(int32_t tick);

    /// Raised when the server reports a missile of the player's jet, even while the jet is destroyed.
    Engine::Event<const JetShootMissileArgs&> OnShotReported;

    void Describe(Engine::Fields& fields) override { fields("rollbackLimit", rollbackLimit); }
    void OnEnable() override;

private:
    /// Subscribes to messages that matter even while the jet is destroyed: its missiles still fly, and on the server
    /// its next life begins earlier.
    void SubscribePermanently();
    void Record(int32_t tick);
    void HandleTick();
    void Compare(int32_t tick, const JetSyncArgs& state);
    /// Makes the player's own missile follow the server's from now on.
    void HandOver(int32_t tick, const JetShootMissileArgs& args);
    void TakeTarget(MissileComponent& missile, int32_t targetId);
    /// Runs the action DelayRollback ticks after the given tick.
    void Schedule(int32_t tick, std::function<void()> action);

    Companion<IdComponent> idComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<InputComponent> inputComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<JetMissileSystem> jetMissileSystem{this};
    Companion<MachineGunSystem> machineGunSystem{this};
    Companion<JetTargetSystem> jetTargetSystem{this};

    /// Number of ticks for which the jet's own flight is kept.
    int32_t rollbackLimit = 80;
    Timeline<JetSyncArgs> snapshots;
    DueActions events;
    Engine::Subscriptions reports;
    struct OwnMissile {
        Engine::Ref<MissileComponent> missile;
        uint32_t use;
    };
    /// Missiles that the server hasn't reported yet, by shot index.
    std::unordered_map<int32_t, OwnMissile> ownMissiles;
    std::vector<int32_t> rollbackTimes;
    int32_t rollbackCount = 0, fineCount = 0;
};

}  // namespace Stratolance::Match
