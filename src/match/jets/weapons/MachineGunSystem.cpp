/*
 * Fires a jet's gun frame by frame, independently of the match clock. Input snapshots store the
 * aim point and the trigger in MachineGunComponent; OnFrame reads them, checks the angle and fires
 * as many bullets as the elapsed time allows. Bullets come from a shared pool that SystemSetup
 * fetches together with the weapon data, so it has to run before the first shot. SetShooting turns
 * single shots into start and stop events.
 */
#include "match/jets/weapons/MachineGunSystem.h"

#include "data/match/JetWeaponData.h"
#include "match/jets/scene/ConfigSection.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MachineGunSystem> registered;

void MachineGunSystem::SystemSetup() {
    weaponData = &ConfigSection<JetWeaponData>(weaponSection);
    bullets = &TemplatePoolCollection::Current().Bullet();
}

void MachineGunSystem::ApplyDumbBotSetup(const protos::DumbBotSetup& setup) {
    canShoot = setup.can_shoot();
    ApplyDamageMultiplier(setup.damage_percent());
}

void MachineGunSystem::OnEnable() {
    subscriptions += inputComponent->OnSnapshot.Subscribe([this](const InputComponent::Snapshot& snapshot) {
        machineGunComponent->targetPosition = snapshot.targetPosition;
        machineGunComponent->shooting = snapshot.shooting;
    });
    subscriptions += TemplatePoolCollection::Current().Bullet().OnHit.Subscribe([this](BulletComponent& bullet) {
        // The pool reports the hits of all jets, so those of other shooters are skipped.
        if (bullet.shooter == &Owner()) OnBulletHit();
    });
}

void MachineGunSystem::OnDisable() {
    JetSystem::OnDisable();
    // Listeners hear of the end of a burst even if the gun is disabled in the middle of it.
    SetShooting(false);
}

void MachineGunSystem::SetShooting(bool value) {
    if (value == shooting) return;
    shooting = value;
    OnShootingChanged(value);
}

bool MachineGunSystem::Aimed() const {
    constexpr float LargestAngle = 30;
    const Engine::Vector3 way = machineGunComponent->targetPosition - Owner().Position();
    // Allows 30 degrees to each side of the nose, the limit included.
    return Engine::Angle(Owner().Forward(), way) <= LargestAngle;
}

void MachineGunSystem::OnFrame() {
    if (!weaponData) return;
    float seconds = GetWorld().Time().Delta();
    cooldown -= seconds;
    const float pause = weaponData->MachineGun().bulletCooldown;
    // A pause of zero or less must not get past this point, since the loop below would never end.
    // Written this way, the test also catches NaN.
    if (!machineGunComponent->shooting || !Aimed() || !(pause > 0)) {
        SetShooting(false);
        // Time without shooting must not be saved up, or the next burst would begin with many
        // bullets at once. A pause that is still running is kept.
        cooldown = std::max(cooldown, 0.0f);
        return;
    }
    // Several bullets can be due in one frame. With a cooldown of 0 before the frame, a frame of
    // 0.1 seconds and a pause of 0.04, three are fired, with flight times of 0.1, 0.06 and 0.02,
    // and the cooldown ends at 0.02.
    for (; canShoot && cooldown < 0; cooldown += pause, seconds -= pause) Fire(seconds);
}

void MachineGunSystem::Fire(float seconds) {
    Engine::Entity& port = gameplayAircraftVisuals->NextGunSlotTransform(count++);
    // Called here rather than in OnFrame, so that a burst is reported only once a bullet really
    // leaves the gun.
    SetShooting(true);
    const Engine::Vector3 place = port.Position();
    BulletComponent& bullet = bullets->Get();
    bullet.shooter = &Owner();
    bullet.damageMultiplier = gameplayJetData->totalAttributes.firePower * damageMultiplier;
    bullet.echo = machineGunComponent->echo;
    bullet.Owner().SetPlace(place, Engine::Quaternion::LookRotation(machineGunComponent->targetPosition - place));
    bullet.Owner().SetActive(true);
    // Move the bullet by the time since it was fired, in whole ticks
    const int ticks = Engine::Saturate<int>(double(seconds / Clock::DeltaTime));
    // If less than a whole tick has passed, the bullet stays at the port for now.
    if (ticks > 0) bullet.HandleTick(ticks);
    OnShot(bullet);
}

void MachineGunSystem::Describe(Engine::Fields& fields) {
    fields("weaponSection", weaponSection);
}

}  // namespace Stratolance::Match
