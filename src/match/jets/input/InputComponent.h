#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"
#include "match/jets/state/Damage.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

enum class InputScheme : int32_t { Disabled = 0, Basic = 1, Hybrid = 2, Advanced = 3 };

/// A jet's controls for each tick. Players, bots and the network write them; the jet's systems receive them through
/// OnSnapshot.
class InputComponent : public Engine::Component {
public:
    /// Difference between the shot indices of two successive shots. A rapid-fire shot uses the indices in between for
    /// its extra missiles.
    static constexpr int32_t ShotsPerRequest = 15;

    /// The controls in one tick.
    struct Snapshot {
        InputScheme inputScheme = InputScheme::Disabled;
        /// Tilt of the phone.
        Engine::Vector3 rotation;
        /// The stick: x right, y up.
        Engine::Vector2 steerDirection;
        bool steerActive = false, braking = false;
        float thrust = 0.5f;
        /// The point to shoot at.
        Engine::Vector3 targetPosition;
        /// Id of the target that missiles should follow; -1 for none.
        int32_t targetId = -1;
        bool shooting = false;
    };

    /// The current controls. They can be written at any time. The next Flush makes them take effect
    /// NetConstants::DelayInput ticks later.
    Snapshot buffer;

    Engine::Event<const Snapshot&> OnFlush;
    /// Raised for each tick, in order. This is where the jet flies, aims and shoots.
    Engine::Event<const Snapshot&> OnSnapshot;
    /// Raised right after OnSnapshot, with the tick.
    Engine::Event<int32_t> OnLateSnapshot;

    // Single actions, raised when they take effect. tick is the tick for which the action was scheduled. rush is the
    // number of ticks by which a missile is moved forward at its launch, to make up for the network delay.
    Engine::Event<DamageType> OnAutoDestruct;
    Engine::Event<int32_t, int32_t, int32_t> OnMissileChanged;         // slotIndex, tick, rush
    Engine::Event<int32_t, int32_t, int32_t, int32_t> OnShootMissile;  // slotIndex, shotIndex, tick, rush
    Engine::Event<int32_t> OnUseCountermeasure;                        // tick
    Engine::Event<const std::string&, int32_t> OnActivateEnhancement;  // enhancementId, tick

    // The same actions, raised when the local player or bot requests them, so that they can be sent
    Engine::Event<DamageType> OnAutoDestructPushed;
    Engine::Event<int32_t> OnChangeMissilePushed;
    Engine::Event<int32_t, int32_t> OnShootMissilePushed;
    Engine::Event<> OnUseCountermeasurePushed;
    Engine::Event<const std::string&> OnActivateEnhancementPushed;

    /// Makes the current controls take effect DelayInput ticks from now.
    void Flush();
    void Push(int32_t tick, const Snapshot& snapshot) { snapshots.Add(tick, snapshot); }
    /// Repeats the controls from the given tick up to now, but not the single actions. Used after the jet's position
    /// was corrected.
    void Rollback(int32_t tick);
    /// True during Rollback, which only corrects the flight. Systems that count ticks must ignore the repeated ones.
    bool IsRollingBack() const { return rollingBack; }
    /// Resets all controls except the scheme and the target.
    void ResetBuffer();

    // Requests from the local player or bot. Self-destruction takes effect at once, everything else after DelayInput
    // ticks.
    void AutoDestruct(DamageType damageType);
    void ChangeMissile(int32_t slotIndex);
    void ShootMissile(int32_t slotIndex);
    void UseCountermeasure();
    void ActivateEnhancement(const std::string& enhancementId);

    // Schedules actions for a tick. Actions for past ticks are dropped.
    void AutoDestruct(DamageType damageType, int32_t tick);
    void ChangeMissile(int32_t slotIndex, int32_t tick, int32_t rush);
    void ShootMissile(int32_t slotIndex, int32_t shotIndex, int32_t tick, int32_t rush);
    void UseCountermeasure(int32_t tick);
    void ActivateEnhancement(const std::string& enhancementId, int32_t tick);

    /// Number of actions that haven't taken effect yet.
    int PendingActions() const { return events.GetSize(); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    struct Action {
        enum Kind : uint8_t { AutoDestruct, ChangeMissile, ShootMissile, UseCountermeasure, ActivateEnhancement };
        Kind kind;
        /// Damage type or slot index, depending on the kind.
        int32_t first = 0;
        int32_t shotIndex = 0, rush = 0;
        std::string enhancementId{};
    };

    void HandleTick(int deltaTick);
    void Run(const Action& action, int32_t tick);
    void Replay(int32_t from, int32_t to);

    /// Number of ticks for which controls are kept, so that Rollback can repeat them.
    int32_t rollbackLimit = 80;
    Timeline<Snapshot> snapshots;
    Timeline<Action> events;
    int32_t shootMissileCount = 0;
    bool rollingBack = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
