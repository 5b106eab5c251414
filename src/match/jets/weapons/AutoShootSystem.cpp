/*
 * Turns the enemies around a jet into gun and missile controls. Each update reads the jet's pose,
 * runs through all targets once while collecting the best candidate for either weapon, and only
 * then writes to the input buffer. Angles are compared as cosines, so a higher score means closer
 * to the nose. A selected missile target is kept for a while even if another one scores better, so
 * that the selection doesn't flicker.
 */
#include "match/jets/weapons/AutoShootSystem.h"

#include <algorithm>
#include <limits>

#include "data/RemoteConfigCollection.h"
#include "data/game/GameUtils.h"
#include "data/match/BulletData.h"
#include "data/match/CloudsData.h"
#include "data/match/JetWeaponData.h"
#include "engine/physics/Physics.h"
#include "match/jets/scene/ConfigSection.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/targeting/JetTargetableSystem.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<AutoShootSystem> registered;

void AutoShootSystem::SystemSetup() {
    weaponData = &ConfigSection<JetWeaponData>(weaponSection);
    bulletData = &MatchConfigs().BulletData();
    cloudsData = &MatchConfigs().CloudsData();
    // Cosines can be compared directly with dot products of unit vectors: for an angle of 60
    // degrees the limit is 0.5, and a score of 0.7 is inside the cone.
    minMachineGunCos = std::cos(weaponData->MachineGun().angle * Engine::DegreesToRadians);
    minMissileCos = std::cos(weaponData->Missile().angle * Engine::DegreesToRadians);
}

void AutoShootSystem::ApplyDumbBotSetup(const protos::DumbBotSetup& setup) {
    SetEnabled(setup.can_shoot());
}

void AutoShootSystem::OnDisable() {
    JetSystem::OnDisable();
    // No updates run while the system is disabled, so these pointers could outlive their targets.
    visibleTargets.clear();
}

void AutoShootSystem::SystemUpdate() {
    const Engine::Entity& jet = gameplayAircraftVisuals->GetJetTransform();
    position = jet.Position();
    nose = jet.Forward();
    visibleTargets.clear();
    MissileAim missile;
    GunAim gun;
    for (TargetableComponent* target : TargetableComponent::PoolList()) {
        if (!IsEnemy(*target)) continue;
        Consider(*target, missile, gun);
        visibleTargets.push_back(target);
    }
    // Must come before AimMissile: with no target selected, the best candidate is taken at once
    // instead of after the time for changing targets.
    if (!missile.keepsCurrent) inputComponent->buffer.targetId = -1;
    AimGun(gun);
    AimMissile(missile);
}

bool AutoShootSystem::IsEnemy(const TargetableComponent& target) const {
    return target.showReticle && target.teamComponent && target.teamComponent->team != teamComponent->team;
}

void AutoShootSystem::Consider(TargetableComponent& target, MissileAim& missile, GunAim& gun) const {
    const Vector3 place = target.Position(), way = place - position;
    const float score = Dot(nose, Normalized(way));
    if (score > minMachineGunCos) ConsiderForGun(target, gun);

    if (target.lockImmune || score <= minMissileCos || Length(way) >= targetComponent->maxTargetDistance) return;
    const bool isCurrent = target.id == inputComponent->buffer.targetId;
    // The current target goes on even with a lower score, because the tests below decide whether
    // it can stay selected. For others, this saves the costly line tests.
    if (score <= missile.score && !isCurrent) return;
    if (HiddenByClouds(*targetableComponent, target, place, *cloudsData)) return;
    if (Engine::Physics::Of(GetWorld()).Blocked(position, place, GameUtils::VisionTestLayerMask)) return;
    missile.keepsCurrent = missile.keepsCurrent || isCurrent;
    if (score <= missile.score) return;
    missile.target = &target;
    missile.score = score;
}

float AutoShootSystem::TargetSphereRadius(const TargetableComponent& target, Vector3 leadingPosition) const {
    const JetMachineGunConfig& config = weaponData->MachineGun();
    // The faster a target crosses, the farther its leading position is from it and the larger the
    // sphere. With a minimum of 10 and a multiplier of 0.5, a lead of 30 gives 15 and a target at
    // rest gives 5.
    return std::max(config.targetSphereMinRadius, Distance(leadingPosition, target.Position())) *
           config.targetSphereRadiusMultiplier;
}

void AutoShootSystem::ConsiderForGun(const TargetableComponent& target, GunAim& gun) const {
    const Vector3 lead = GetLeadingPosition(target), way = lead - position, direction = Normalized(way);
    // Moves the leading position sideways by the sphere's radius, at a right angle to the line of
    // sight. The angle to that edge is the limit for the nose: at a distance of 400 and a radius
    // of 300 the edge is 500 away, so the score must exceed 400 / 500 = 0.8.
    const Vector3 edge = way + Normalized(Vector3{way.z, 0, -way.x}) * TargetSphereRadius(target, lead);
    const float score = Dot(nose, direction);
    if (score > gun.score && score > Dot(Normalized(edge), direction)) gun = {lead, score, true};
}

Vector3 AutoShootSystem::GetLeadingPosition(const TargetableComponent& target) const {
    const Vector3 place = target.Position();
    if (!target.physicsComponent) return place;
    const Vector3 velocity = target.physicsComponent->velocity, way = place - Owner().Position();
    const float speed = Length(velocity), bulletSpeed = bulletData->BulletVelocity();
    // Solves for the time at which bullet and target have reached the same point. Example: a
    // target 500 away crosses at 300, and bullets fly at 500. Then advantage is 160000, towards is
    // 0, root is 400 and the time is 500 * 400 / 160000 = 1.25. The target moves 375, and the
    // bullet covers the 625 to that point in the same time.
    const float advantage = bulletSpeed * bulletSpeed - speed * speed;
    if (advantage <= 0) return place;  // the target outruns the bullets
    const Vector3 heading = Normalized(velocity);
    const float towards = -Dot(heading, Normalized(way)) * speed;
    const float root = std::sqrt(advantage + towards * towards);
    return place + heading * (Length(way) * speed / advantage * (root - towards));
}

bool AutoShootSystem::CanShootMachineGun(const TargetableComponent& target) const {
    if (!IsEnemy(target)) return false;
    // Reads the pose afresh instead of using position and nose, which are only as recent as the
    // last update.
    const Engine::Entity& jet = gameplayAircraftVisuals->GetJetTransform();
    const Vector3 way = target.Position() - jet.Position();
    return Dot(jet.Forward(), Normalized(way)) > minMachineGunCos && Length(way) < weaponData->MachineGun().maxDistance;
}

void AutoShootSystem::AimGun(const GunAim& gun) {
    constexpr float FarAhead = 10000;
    const JetMachineGunConfig& config = weaponData->MachineGun();
    auto& controls = inputComponent->buffer;
    // Without a gun target this stays above every range, so only a held trigger fires.
    float distance = std::numeric_limits<float>::max();
    if (gun.found) {
        const Vector3 way = gun.point - position;
        distance = Length(way);
        // Grows from 0 at the edge of the cone to the full factor at the nose. With a cone of 10,
        // an angle of 2.5 and a factor of 0.8, the aim moves 0.75 * 0.8 = 0.6 of the way to the
        // leading position.
        const float pull = Engine::InverseLerp(config.angle, 0, Engine::Angle(nose, way)) * config.autoAimFactor;
        controls.targetPosition = Lerp(position + nose * distance, gun.point, pull);
    } else {
        controls.targetPosition = position + nose * FarAhead;
    }
    if (targetComponent->machineGunAutoShoot) {
        controls.shooting = distance < config.maxDistance || targetComponent->holdsTrigger;
    }
}

void AutoShootSystem::AimMissile(const MissileAim& missile) {
    int32_t& targetId = inputComponent->buffer.targetId;
    targetComponent->SetNextTarget(missile.target);
    if (!missile.target) {
        targetId = -1;
        return;
    }
    targetComponent->timeUnlocking += GetWorld().Time().Delta();
    // An empty selection is filled at once; an existing one is replaced only after the waiting
    // time.
    if (targetId < 0 || targetComponent->timeUnlocking > weaponData->Missile().timeToChangeTarget) {
        targetId = missile.target->id;
    }
}

void AutoShootSystem::Describe(Engine::Fields& fields) {
    fields("weaponSection", weaponSection);
}

}  // namespace Stratolance::Match
