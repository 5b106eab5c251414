/*
 * Decides in each input snapshot whether the jet can hold the target that the player's input
 * names. SelectMissile derives range and lock time from the chosen missile, and CanHold tests the
 * target against range, viewing angle and obstacles. The results go into TargetComponent, which
 * also holds the timers for locking and jamming.
 */
#include "match/jets/targeting/JetTargetSystem.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/GameUtils.h"
#include "data/match/CloudsData.h"
#include "data/match/JetWeaponData.h"
#include "data/match/MissileData.h"
#include "engine/physics/Physics.h"
#include "match/jets/scene/ConfigSection.h"
#include "match/jets/sync/EchoSystem.h"
#include "match/jets/targeting/JetTargetableSystem.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<JetTargetSystem> registered;

void JetTargetSystem::SystemSetup() {
    weaponData = &ConfigSection<JetWeaponData>(weaponSection);
    missileData = &MatchConfigs().Missile();
    cloudsData = &MatchConfigs().CloudsData();
    // The tolerance widens the cone. With an angle of 60 degrees and a tolerance of 0.1, the limit
    // is 0.5 - 0.1 = 0.4, or about 66 degrees.
    minCos = std::cos(weaponData->Missile().angle * Engine::DegreesToRadians) - tolerance;
    // Has to come last, since it reads the weapon and missile data set above.
    SelectMissile(0);
}

void JetTargetSystem::OnEnable() {
    subscriptions += inputComponent->OnSnapshot.Subscribe([this](const InputComponent::Snapshot& snapshot) {
        // Replayed snapshots were handled the first time. Handling them again would advance the
        // lock and jam timers twice.
        if (!inputComponent->IsRollingBack()) HandleSnapshot(snapshot);
    });
    subscriptions += inputComponent->OnMissileChanged.Subscribe(
        [this](int32_t slotIndex, int32_t, int32_t) { SelectMissile(slotIndex); });
    subscriptions += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) {
        targetComponent->SetLockedIn(false);
        SetJammed(false);
    });
}

// A destroyed jet can't become jammed, even by a message that takes effect late.
void JetTargetSystem::SetJammed(bool jammed) {
    targetComponent->SetIsJammed(jammed && healthComponent->IsAlive());
}

void JetTargetSystem::SelectMissile(int32_t slotIndex) {
    auto& slots = missileReloadComponent->Slots();
    // The cast turns a negative index into a huge one, so this check rejects it too. An empty slot
    // leaves the values of the previous missile in force.
    if (size_t(slotIndex) >= slots.size() || slots[size_t(slotIndex)].Empty()) return;
    const Missile* missile = missileData->RemoteConfig().missiles.Find(slots[size_t(slotIndex)].missileId);
    if (!missile) return;  // MatchJet removes unknown missiles from the jet
    const JetMissileConfig& weapon = weaponData->Missile();
    // A range of 1000 with a tolerance of 0.1 and a multiplier of 1.5 gives 1650.
    targetComponent->maxTargetDistance = weapon.range * (tolerance + 1) * missile->maxDistanceMultiplier;
    targetComponent->maxDistanceMultiplier = missile->maxDistanceMultiplier;
    targetComponent->timeToLock = weapon.timeToLock * missile->timeToLockMultiplier;
}

void JetTargetSystem::HandleSnapshot(const InputComponent::Snapshot& snapshot) {
    TargetComponent& state = *targetComponent;
    if (state.IsJammed()) {
        state.jammedTime += Clock::DeltaTime;
        // The jam is ended before the target is chosen, so the jet can take a target in this same
        // snapshot.
        if (state.jamDurationTime < state.jammedTime) state.SetIsJammed(false);
    }
    // Counts time for the target held so far. A target gained below starts counting with the next
    // snapshot.
    if (state.CurrentTarget()) state.timeLocking += Clock::DeltaTime;

    TargetableComponent* candidate = TargetableComponent::Find(snapshot.targetId);
    state.SetCurrentTarget(candidate && CanHold(*candidate) ? candidate : nullptr);
}

bool JetTargetSystem::CanHold(const TargetableComponent& candidate) const {
    // A destroyed jet loses its target, so that it begins its next life without one.
    if (targetComponent->IsJammed() || !healthComponent->IsAlive()) return false;
    const Engine::Entity& jet = gameplayAircraftVisuals->GetJetTransform();
    const Vector3 position = jet.Position(), place = PlaceSeen(candidate), way = place - position;
    const float distance = Length(way);
    // The dot product of the two directions is the cosine of the angle between them, so a larger
    // value means closer to the nose. The test for obstacles comes last and is skipped if range or
    // angle already fails.
    return distance <= targetComponent->maxTargetDistance && Dot(jet.Forward(), Normalized(way)) >= minCos &&
           !Hidden(candidate, place, position);
}

// Gives the place of the target's echo if echoes are in use and this one is active, and otherwise
// the real place.
Vector3 JetTargetSystem::PlaceSeen(const TargetableComponent& candidate) const {
    const Vector3 place = candidate.Position();
    if (!machineGunComponent->echo || !candidate.echoSystem) return place;
    const Engine::Entity* echo = candidate.echoSystem->Echo();
    if (!echo || !echo->ActiveInHierarchy()) return place;
    // Keeps the target's offset from its owner: a target at 105 whose owner is at 100 and whose
    // echo is at 80 counts as being at 85.
    return place - candidate.echoSystem->Owner().Position() + echo->Position();
}

bool JetTargetSystem::Hidden(const TargetableComponent& candidate, Vector3 place, Vector3 position) const {
    const TargetableComponent& self = *targetableComponent;
    if (HiddenByClouds(self, candidate, place, *cloudsData)) return true;
    // Once the cloud test has passed, a jet inside a cloud skips the physics test, so obstacles
    // don't hide the target in that case.
    if (self.insideCloud || candidate.insideCloud) return false;
    return Engine::Physics::Of(GetWorld()).Blocked(position, place, GameUtils::VisionTestLayerMask);
}

}  // namespace Stratolance::Match
