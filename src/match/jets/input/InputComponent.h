#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"
#include "match/jets/state/Damage.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

enum class InputScheme : int32_t { Disabled = 0, Basic = 1, Hybrid = 2, Advanced = 3 };

/// A jet's pilot, as its systems see him: what he did at which tick. Players, bots and the network write into it, and
/// every tick is replayed into the jet's systems exactly once.
class InputComponent : public Engine::Component {
public:
    /// Shots are numbered by these steps: the extra missiles of a shot have the numbers after its own.
    static constexpr int32_t ShotsPerRequest = 15;

    /// The controls in one tick.
    struct Snapshot {
        InputScheme inputScheme = InputScheme::Disabled;
        /// How the phone is tilted.
        Engine::Vector3 rotation;
        /// The stick: x right, y up.
        Engine::Vector2 steerDirection;
        bool steerActive = false, braking = false;
        float thrust = 0.5f;
        /// The point to shoot at.
        Engine::Vector3 targetPosition;
        /// Whom missiles should follow; -1 for nobody.
        int32_t targetId = -1;
        bool shooting = false;
    };

    /// The live controls, to be written at any time. They take effect DelayInput ticks after the next flush.
    Snapshot buffer;

    Engine::Event<const Snapshot&> OnFlush;
    /// For each tick, in order: here the jet flies, aims and shoots.
    Engine::Event<const Snapshot&> OnSnapshot;
    /// Right after it, with the tick.
    Engine::Event<int32_t> OnLateSnapshot;

    // Single actions, when they take effect. The tick is the one for which they were scheduled, rush the number of
    // ticks that a missile has to make up.
    Engine::Event<DamageType> OnAutoDestruct;
    Engine::Event<int32_t, int32_t, int32_t> OnMissileChanged;         // slotIndex, tick, rush
    Engine::Event<int32_t, int32_t, int32_t, int32_t> OnShootMissile;  // slotIndex, shotIndex, tick, rush
    Engine::Event<int32_t> OnUseCountermeasure;                        // tick
    Engine::Event<const std::string&, int32_t> OnActivateEnhancement;  // enhancementId, tick

    // The same when they are requested on this side, for sending them
    Engine::Event<DamageType> OnAutoDestructPushed;
    Engine::Event<int32_t> OnChangeMissilePushed;
    Engine::Event<int32_t, int32_t> OnShootMissilePushed;
    Engine::Event<> OnUseCountermeasurePushed;
    Engine::Event<const std::string&> OnActivateEnhancementPushed;

    /// Lets the live controls take effect DelayInput ticks from now.
    void Flush();
    void Push(int32_t tick, const Snapshot& snapshot) { snapshots.Add(tick, snapshot); }
    /// Replays the controls from that tick up to now, without the single actions.
    void Rollback(int32_t tick);
    /// Meanwhile: only the flight is corrected. What else counts ticks has counted these.
    bool IsRollingBack() const { return rollingBack; }
    /// Forgets all controls; scheme and target stay.
    void ResetBuffer();

    // Requests of this side's pilot. Only the self-destruction acts at once.
    void AutoDestruct(DamageType damageType);
    void ChangeMissile(int32_t slotIndex);
    void ShootMissile(int32_t slotIndex);
    void UseCountermeasure();
    void ActivateEnhancement(const std::string& enhancementId);

    // Actions at a certain tick. Too late, they never happen.
    void AutoDestruct(DamageType damageType, int32_t tick);
    void ChangeMissile(int32_t slotIndex, int32_t tick, int32_t rush);
    void ShootMissile(int32_t slotIndex, int32_t shotIndex, int32_t tick, int32_t rush);
    void UseCountermeasure(int32_t tick);
    void ActivateEnhancement(const std::string& enhancementId, int32_t tick);

    /// Actions that have not taken effect yet.
    int PendingActions() const { return events.GetSize(); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    struct Action {
        enum Kind : uint8_t { AutoDestruct, ChangeMissile, ShootMissile, UseCountermeasure, ActivateEnhancement };
        Kind kind;
        /// The damage type or the slot.
        int32_t first = 0;
        int32_t shotIndex = 0, rush = 0;
        std::string enhancementId{};
    };

    void HandleTick(int deltaTick);
    void Run(const Action& action, int32_t tick);
    void Replay(int32_t from, int32_t to);

    /// How many ticks of controls are kept for Rollback.
    int32_t rollbackLimit = 80;
    Timeline<Snapshot> snapshots;
    Timeline<Action> events;
    int32_t shootMissileCount = 0;
    bool rollingBack = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
