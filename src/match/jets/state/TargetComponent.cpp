/*
 * Keeps a jet's selected target, the candidate for it, the lock and jam states, and its missile
 * slots and launchers. The setters of TargetComponent do nothing when the value is unchanged, so
 * repeated calls neither restart a timer nor raise an event again; those of MissileReloadComponent
 * raise theirs on each call.
 */
#include "match/jets/state/TargetComponent.h"

#include "match/jets/state/WeaponComponents.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<TargetComponent, MachineGunComponent, MissileReloadComponent, CountermeasureComponent>
    registered;

void TargetComponent::Describe(Engine::Fields& fields) {
    fields("jamDurationTime", jamDurationTime)("machineGunAutoShoot", machineGunAutoShoot);
}

// Pairs each AddLock with one RemoveLock on the same target. Their events run while CurrentTarget
// still returns the old one.
void TargetComponent::SetCurrentTarget(TargetableComponent* value) {
    TargetableComponent* before = CurrentTarget();
    if (value == before) return;
    if (before) before->RemoveLock();
    if (value) value->AddLock();
    currentTarget = value;
    timeLocking = 0;
}

void TargetComponent::SetNextTarget(TargetableComponent* value) {
    if (value == NextTarget()) return;
    nextTarget = value;
    timeUnlocking = 0;
}

void TargetComponent::SetLockedIn(bool value) {
    if (value == lockedIn) return;
    lockedIn = value;
    value ? Locked(CurrentTarget()) : LockLost();
}

// Listeners must use the passed value, as IsJammed changes only after the event.
void TargetComponent::SetIsJammed(bool value) {
    if (value == isJammed) return;
    if (value) jammedTime = 0;
    OnJammedStateChanged(value);
    isJammed = value;
}

void MissileReloadComponent::Describe(Engine::Fields& fields) {
    fields("charges", charges)("slots", slots);
}

void MissileReloadComponent::SetSlots(std::vector<Slot> value) {
    slots = std::move(value);
    OnSlotsChanged();
}

void MissileReloadComponent::SetCurrentSlotIndex(int32_t value) {
    currentSlotIndex = value;
    OnCurrentSlotChanged(value);
}

// Doesn't reserve the launcher. With readyTicks 120 and 90, tick 100 returns the second.
MissileReloadComponent::Charge* MissileReloadComponent::GetReadyCharge(int32_t tick) {
    for (Charge& charge : charges) {
        if (charge.readyTick <= tick) return &charge;
    }
    return nullptr;
}

// Doesn't check Empty. An infinite slot with 0 ammo still fires and stays at 0; an index out of
// range throws.
void MissileReloadComponent::Shoot(int32_t slotIndex, TargetableComponent* target) {
    Slot& slot = slots.at(size_t(slotIndex));
    if (slot.ammo > 0) --slot.ammo;
    OnShot(slot, target);
}

void MissileReloadComponent::ResetCharges() {
    std::fill(charges.begin(), charges.end(), Charge{});
}

}  // namespace Stratolance::Match
