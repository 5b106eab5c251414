/*
 * Lets tests place a shot directly into the arena. Both methods take an object from a pool,
 * overwrite what its last flight may have left behind, place it and then activate it. The returned
 * reference stays usable after the shot ends, but the pool may hand out the same object for a
 * later one.
 */
#pragma once

#include "data/match/MissileData.h"
#include "match/jets/Arena.h"

namespace Stratolance::Match {

/// An arena in which tests can fire bullets and missiles without a jet's weapons.
class WeaponArena : public Arena {
public:
    using Arena::Arena;

    /// Fires a bullet from a position in a direction.
    BulletComponent& FireBullet(Engine::Vector3 from, Engine::Vector3 direction, Engine::Entity* shooter = nullptr) {
        BulletComponent& bullet = pools->Bullet().Get();
        bullet.shooter = shooter;
        bullet.damageMultiplier = 100;
        // The pool may return a bullet that was an echo before. Callers who want an echo set this
        // afterwards.
        bullet.echo = false;
        bullet.Owner().SetPlace(from, Engine::Quaternion::LookRotation(direction));
        bullet.Owner().SetActive(true);
        return bullet;
    }
    MissileComponent& FireMissile(const char* type, Engine::Vector3 from, Engine::Vector3 direction,
                                  TargetableComponent* target, Engine::Entity* shooter = nullptr) {
        MissileComponent& missile = pools->Missile().Get();
        // The missile points into the config table, so changes to the table should be loaded
        // before firing.
        missile.config = &configs.Missile().Get(type);
        missile.speed = 200;
        missile.damageMultiplier = 100;
        missile.Owner().SetPlace(from, Engine::Quaternion::LookRotation(direction));
        missile.Owner().SetActive(true);
        missile.shooter = shooter;
        // The target may be null; the missile then flies straight on.
        missile.SetTarget(target);
        missile.Get<MissileMovementSystem>()->SetEnabled(true);
        return missile;
    }
};

}  // namespace Stratolance::Match
