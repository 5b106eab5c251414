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

/// In a player's game, in a match that a server decides: compares the player's own jet, which flies at once, with what
/// the server has made of the same input, and flies it anew when they differ.
class JetRollbackSystem : public JetSystem {
public:
    /// Distance from which a correction is made.
    static constexpr float Tolerance = 10;

    /// At the start of a match.
    void Initialize() { rollbackCount = fineCount = 0; }
    int32_t RollbackCount() const { return rollbackCount; }
    int32_t FineCount() const { return fineCount; }
    int32_t RollbacksCountSinceTick(int32_t tick) const;
    /// The server has launched the player's next jet, at that tick of its own: brings this one to where it is by now.
    void BeginLife(int32_t tick);

    /// What the server's jet has fired; also while this one is down.
    Engine::Event<const JetShootMissileArgs&> OnShotReported;
    /// It has fired without a target, though the player had one.
    Engine::Event<> OnLockDenied;

    void Describe(Engine::Fields& fields) override { fields("rollbackLimit", rollbackLimit); }
    void OnEnable() override;

private:
    /// What it hears while the jet is down, too: missiles still fly, and the next jet's life begins earlier there.
    void ListenForGood();
    void Record(int32_t tick);
    void HandleTick();
    void Compare(int32_t tick, const JetSyncArgs& state);
    /// From here on the own missile follows the server's.
    void HandOver(int32_t tick, const JetShootMissileArgs& args);
    void TakeTarget(MissileComponent& missile, int32_t targetId);
    /// Runs DelayRollback ticks after its stamp.
    void Schedule(int32_t tick, std::function<void()> action);

    Companion<IdComponent> idComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<InputComponent> inputComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<JetMissileSystem> jetMissileSystem{this};
    Companion<MachineGunSystem> machineGunSystem{this};
    Companion<JetTargetSystem> jetTargetSystem{this};

    /// How many ticks of its own flight are kept.
    int32_t rollbackLimit = 80;
    Timeline<JetSyncArgs> snapshots;
    DueActions events;
    Engine::Subscriptions reports;
    struct OwnMissile {
        Engine::Ref<MissileComponent> missile;
        uint32_t use;
    };
    /// By shot index, until the server reports them.
    std::unordered_map<int32_t, OwnMissile> ownMissiles;
    std::vector<int32_t> rollbackTimes;
    int32_t rollbackCount = 0, fineCount = 0;
};

}  // namespace Stratolance::Match
