#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "match/jets/JetSystem.h"
#include "match/jets/sync/SyncArgs.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

class HealthComponent;
class IdComponent;
class InputComponent;
class JetMissileSystem;
class MachineGunSystem;
class MissileComponent;
class PhysicsComponent;
class TargetComponent;

/// On a phone, in a match that a server decides: compares the player's own jet, which flies at once, with what the
/// server has made of the same input, and flies it anew when they differ.
class JetRollbackSystem : public JetSystem {
public:
    /// Distance from which a correction is made.
    static constexpr float Tolerance = 10;

    /// At the start of a match.
    void Initialize() { rollbackCount = fineCount = 0; }
    int32_t RollbackCount() const { return rollbackCount; }
    int32_t FineCount() const { return fineCount; }
    int32_t RollbacksCountSinceTick(int32_t tick) const;

    void Describe(Engine::Fields& fields) override { fields("rollbackLimit", rollbackLimit); }
    void OnEnable() override;

private:
    void Record(int32_t tick);
    void HandleTick();
    void Compare(int32_t tick, const JetSyncArgs& state);
    /// From here on the own missile follows the server's.
    void HandOver(int32_t tick, const JetShootMissileArgs& args);
    /// Runs DelayRollback ticks after its stamp.
    void Schedule(int32_t tick, std::function<void()> action);

    Companion<IdComponent> idComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<InputComponent> inputComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<JetMissileSystem> jetMissileSystem{this};
    Companion<MachineGunSystem> machineGunSystem{this};
    Companion<TargetComponent> targetComponent{this};

    /// How many ticks of its own flight are kept.
    int32_t rollbackLimit = 80;
    Timeline<JetSyncArgs> snapshots;
    Timeline<std::function<void()>> events;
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
