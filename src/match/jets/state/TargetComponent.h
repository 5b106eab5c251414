#pragma once

#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// What a jet aims its missiles at, and how well it holds it.
class TargetComponent : public Engine::Component {
public:
    /// Seconds that a target must be held to be locked, and the farthest distance at which it can be held. Both depend
    /// on the selected missile.
    float timeToLock = 0, maxTargetDistance = 0, maxDistanceMultiplier = 1;
    /// Seconds for which the current target has been held.
    float timeLocking = 0;
    /// Seconds for which aim assist has preferred the same target.
    float timeUnlocking = 0;
    /// The gun fires by itself when it can hit.
    bool machineGunAutoShoot = false;
    /// The player holds the trigger. The gun fires, even at nothing.
    bool holdsTrigger = false;
    float jamDurationTime = 10, jammedTime = 0;

    /// The target, when the indicator becomes complete.
    Engine::Event<TargetableComponent*> Locked;
    Engine::Event<> LockLost;
    Engine::Event<bool> OnJammedStateChanged;

    /// Null when there is none.
    TargetableComponent* CurrentTarget() const { return currentTarget.Get(); }
    void SetCurrentTarget(TargetableComponent* value);
    /// What aim assist would like best.
    TargetableComponent* NextTarget() const { return nextTarget.Get(); }
    void SetNextTarget(TargetableComponent* value);

    /// Whether a missile fired now would follow the current target.
    bool HasLock() const { return CurrentTarget() && timeLocking >= timeToLock; }
    /// The same as the player is shown it; the interface keeps it up to date.
    bool LockedIn() const { return lockedIn; }
    void SetLockedIn(bool value);

    /// No target can be held.
    bool IsJammed() const { return isJammed; }
    void SetIsJammed(bool value);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<TargetableComponent> currentTarget, nextTarget;
    bool lockedIn = false, isJammed = false;
};

}  // namespace Stratolance::Match
