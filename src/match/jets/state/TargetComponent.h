#pragma once

#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// The target of a jet's missiles and the progress of the lock.
class TargetComponent : public Engine::Component {
public:
    /// Seconds that it takes to lock a target, and the maximum distance of a target in metres. Both depend on the
    /// selected missile.
    float timeToLock = 0, maxTargetDistance = 0, maxDistanceMultiplier = 1;
    /// Seconds since the current target was selected.
    float timeLocking = 0;
    /// Seconds for which NextTarget has been the same.
    float timeUnlocking = 0;
    /// If true, the gun fires by itself when it can hit something.
    bool machineGunAutoShoot = false;
    /// True while the player holds the trigger. The gun then fires even without a target.
    bool holdsTrigger = false;
    float jamDurationTime = 10, jammedTime = 0;

    /// Raised when the player's lock indicator is complete. Passes the target.
    Engine::Event<TargetableComponent*> Locked;
    Engine::Event<> LockLost;
    Engine::Event<bool> OnJammedStateChanged;

    /// Null if there is no target.
    TargetableComponent* CurrentTarget() const { return currentTarget.Get(); }
    void SetCurrentTarget(TargetableComponent* value);
    /// The best target according to aim assist. If it stays the best for a while, it becomes the current target.
    TargetableComponent* NextTarget() const { return nextTarget.Get(); }
    void SetNextTarget(TargetableComponent* value);

    /// True if a missile fired now would follow the current target.
    bool HasLock() const { return CurrentTarget() && timeLocking >= timeToLock; }
    /// Like HasLock, but as shown to the player. The HUD updates it.
    bool LockedIn() const { return lockedIn; }
    void SetLockedIn(bool value);

    /// True while the radar is jammed, so that no target can be selected.
    bool IsJammed() const { return isJammed; }
    void SetIsJammed(bool value);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<TargetableComponent> currentTarget, nextTarget;
    bool lockedIn = false, isJammed = false;
};

}  // namespace Stratolance::Match
