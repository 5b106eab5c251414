/*
 * Checks when the machine gun and the missile launcher fire, and at what. GunTest sets the gun's
 * state directly and runs frames of chosen lengths, counting the shots of each. LauncherTest sends
 * shots through the jet's input and collects what the launcher reports, with an enemy 800 m ahead.
 * Both keep the jets in place, so that angles and distances stay as set.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/match/JetWeaponData.h"
#include "data/match/MissileData.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/jets/weapons/WeaponArena.h"

namespace Stratolance::Match {

using Engine::Vector3;
using testing::ElementsAre;

struct GunTest : testing::Test {
    WeaponArena arena;
    JetSystemsController& jet = arena.AddJet();
    MachineGunSystem& gun = *jet.Get<MachineGunSystem>();
    MachineGunComponent& state = *jet.Get<MachineGunComponent>();
    int shots = 0;
    std::vector<bool> bursts;
    Engine::Subscriptions subscriptions;

    GunTest() {
        auto weapons = arena.configs.PlayerWeapons().RemoteConfig();
        // A round cooldown makes the shots easy to count. It is loaded into this arena's
        // configuration before the tests shoot.
        weapons.machineGun.bulletCooldown = 0.1f;
        arena.configs.PlayerWeapons().Load(weapons);
        jet.Get<PhysicsSystem>()->SetEnabled(false);
        arena.clock->SetPause(true);  // Pausing the clock stops the jet's own input.
        subscriptions += gun.OnShot.Subscribe([this](BulletComponent&) { ++shots; });
        subscriptions += gun.OnShootingChanged.Subscribe([this](bool on) { bursts.push_back(on); });
        // The gun starts ready: aimed straight ahead, with the trigger held. The first frame of a
        // test therefore already fires.
        AimAt(0);
        state.shooting = true;
    }
    void AimAt(float degrees) {
        state.targetPosition =
            jet.Owner().Position() + Engine::Quaternion::AngleAxis(degrees, Vector3::Up) * Vector3{0, 0, 500};
    }
    // Runs a single frame of this length and returns its shots. The gun keeps its remaining
    // cooldown between calls, so the results of successive calls depend on each other.
    int ShotsIn(double seconds) {
        shots = 0;
        arena.world.RunFrame(seconds);
        return shots;
    }
};

TEST_F(GunTest, FiresAtTheSameRateWithAnyFrameRate) {
    // Shots are due at 0, 0.1, 0.2 and 0.3 s. The next two frames end at 0.39 and 0.41 s, on
    // either side of the one due at 0.4 s.
    EXPECT_EQ(ShotsIn(0.35), 4);
    EXPECT_EQ(ShotsIn(0.04), 0);
    EXPECT_EQ(ShotsIn(0.02), 1);
    int total = 0;
    for (int i = 0; i < 600; ++i) total += ShotsIn(1.0 / 60);
    // Ten seconds hold 100 shots. If each frame lost the time left over after its shot, the number
    // would be clearly lower.
    EXPECT_NEAR(total, 100, 1);
    state.shooting = false;
    ShotsIn(1);
    state.shooting = true;
    EXPECT_EQ(ShotsIn(0.01), 1);  // The first shot comes immediately.
    EXPECT_THAT(bursts, ElementsAre(true, false, true));
}

TEST_F(GunTest, FiresOnlyForwards) {
    // The limit is 30° to the side. In the second case, five cooldowns pass without a shot, so
    // it's the angle that holds the gun back.
    AimAt(29.9f);
    EXPECT_EQ(ShotsIn(0.05), 1);
    AimAt(30.1f);
    EXPECT_EQ(ShotsIn(0.5), 0);
    AimAt(0);
    gun.canShoot = false;
    EXPECT_EQ(ShotsIn(0.5), 0);
}

TEST_F(GunTest, DestroysAJetWithinAFewSecondsOfAccurateFire) {
    auto& enemy = arena.AddJet(Team::TeamId2, {0, 1000, 400});
    enemy.Get<PhysicsSystem>()->SetEnabled(false);
    // Here the shots come through the input, which needs a running clock.
    arena.clock->SetPause(false);
    auto& controls = jet.Get<InputComponent>()->buffer;
    controls.targetPosition = enemy.Owner().Position();
    controls.shooting = true;
    // The enemy has to survive 2 s of steady hits but not 7 s.
    arena.Tick(80);
    EXPECT_TRUE(enemy.healthComponent->IsAlive());
    arena.Tick(200);
    EXPECT_FALSE(enemy.healthComponent->IsAlive());
}

struct LauncherTest : testing::Test {
    WeaponArena arena;
    JetSystemsController& jet = arena.AddJet();
    JetSystemsController& enemy = arena.AddJet(Team::TeamId2, {0, 1000, 800});
    JetMissileSystem& launcher = *jet.Get<JetMissileSystem>();
    MissileReloadComponent& reload = *jet.Get<MissileReloadComponent>();
    InputComponent& input = *jet.Get<InputComponent>();
    std::vector<std::string> shots;
    Engine::Subscriptions subscriptions;

    LauncherTest() {
        for (auto one : {&jet, &enemy}) one->Get<PhysicsSystem>()->SetEnabled(false);
        const TargetableComponent* aim = enemy.Get<TargetableComponent>();
        // With two charges, two missiles can be fired before the launcher has to reload.
        reload.charges.resize(2);
        subscriptions += launcher.OnShot.Subscribe([this, aim](MissileComponent& missile, int32_t) {
            shots.push_back(missile.config->id + (missile.Target() == aim ? " at the enemy" : ""));
        });
    }
    // Returns the missiles fired within 5 ticks of the input, each marked if it flies at the
    // enemy. A burst that goes on afterwards keeps adding to the member, not to the returned copy.
    std::vector<std::string> Shoot(int32_t slotIndex) {
        shots.clear();
        input.ShootMissile(slotIndex);
        arena.Tick(5);
        return shots;
    }
};

TEST_F(LauncherTest, NeedsAmmunitionAndALoadedCharge) {
    reload.SetSlots({{"missile_default", 0, true}, {"missile_fast_1", 1, false}});
    EXPECT_THAT(Shoot(1), ElementsAre("missile_fast_1"));
    EXPECT_THAT(Shoot(1), ElementsAre());  // The second charge of this missile isn't loaded yet.
    // There is no slot 7, and asking for it has to be harmless.
    EXPECT_THAT(Shoot(7), ElementsAre());
    EXPECT_THAT(Shoot(0), ElementsAre("missile_default"));
    EXPECT_THAT(Shoot(0), ElementsAre());  // Both charges are reloading.
    arena.Tick(7 * 40);                    // The faster missile reloads in this time.
    EXPECT_THAT(Shoot(0), ElementsAre("missile_default"));
    jet.healthComponent->Damage(nullptr, 1e6f);
    // Death makes the charges ready, although both were in use.
    EXPECT_NE(reload.GetReadyCharge(0), nullptr);
}

TEST_F(LauncherTest, UsesTheLockedTargetOrTheNearestOneAhead) {
    reload.SetSlots({{"missile_default", 0, true}, {"missile_auto_aim_1", 9, false}});
    // Without a lock, this missile is fired but has no target.
    EXPECT_THAT(Shoot(0), ElementsAre("missile_default"));
    // This enemy is nearer, at 100 m, but behind the jet. The missile has to choose the one 800 m
    // ahead.
    arena.AddJet(Team::TeamId2, {0, 1000, -100}).Get<PhysicsSystem>()->SetEnabled(false);
    EXPECT_THAT(Shoot(1), ElementsAre("missile_auto_aim_1 at the enemy"));
    // Both charges are used up by now, and the next shot needs one.
    reload.ResetCharges();
    input.buffer.targetId = 1;
    arena.Tick(100);
    ASSERT_TRUE(jet.Get<TargetComponent>()->HasLock());
    EXPECT_THAT(Shoot(0), ElementsAre("missile_default at the enemy"));

    std::vector<float> hits;
    subscriptions += launcher.OnHit.Subscribe(
        [&](TargetableComponent*, const Missile&, const DamageReport& report) { hits.push_back(report.amount); });
    launcher.SetEnabled(false);  // The shooter has been destroyed meanwhile.
    arena.Tick(200);
    // The missile in flight still reports its hit, and reports it once.
    EXPECT_EQ(hits.size(), 1u);
}

TEST_F(LauncherTest, LateShotsStartFartherAhead) {
    std::vector<float> ways;
    subscriptions += launcher.OnShot.Subscribe([&](MissileComponent& missile, int32_t) {
        ways.push_back(Distance(missile.Owner().Position(), jet.Owner().Position()));
    });
    input.ShootMissile(0, 0, NetTime::Now().tick + 1, 0);
    input.ShootMissile(0, 15, NetTime::Now().tick + 3, 28);
    arena.Tick(5);
    ASSERT_EQ(ways.size(), 2u);
    // Both shots come from the same motionless jet, so the difference is due to the arguments of
    // the second one alone.
    EXPECT_GT(ways[1], ways[0] + 50);
}

TEST_F(LauncherTest, RapidFireLaunchesTheOthersOneByOne) {
    reload.SetSlots({{"missile_rapid_fire_1", 5, false}, {"missile_default", 0, true}});
    std::vector<int32_t> indexes;
    subscriptions += launcher.OnShot.Subscribe([&](MissileComponent&, int32_t index) { indexes.push_back(index); });
    EXPECT_THAT(Shoot(0), ElementsAre("missile_rapid_fire_1"));
    EXPECT_THAT(Shoot(1), ElementsAre());  // No other missile can be fired during the burst.
    arena.Tick(60);
    // The burst launches three missiles with indexes of their own but costs a single item of
    // ammunition.
    EXPECT_THAT(indexes, ElementsAre(0, 1, 2));
    EXPECT_EQ(reload.Slots()[0].ammo, 4);
    EXPECT_THAT(Shoot(1), ElementsAre("missile_default"));

    reload.ResetCharges();
    Shoot(0);
    jet.healthComponent->Damage(nullptr, 1e6f);
    jet.Get<JetHealthSystem>()->Kill();
    // The first missile of the second burst has already been recorded, so the list is cleared to
    // leave room for stragglers alone.
    shots.clear();
    arena.Tick(100);
    EXPECT_THAT(shots, ElementsAre());  // The rest of the burst isn't fired after the jet was destroyed.
}

TEST_F(LauncherTest, RapidFireIsAsFastAtLowFrameRates) {
    reload.SetSlots({{"missile_rapid_fire_1", 5, false}});
    for (int ticksPerFrame : {1, 4, 8}) {
        reload.ResetCharges();
        Shoot(0);
        int ticks = 0;
        // Shoot has cleared the list and fired the first missile, so two more are awaited. The
        // limit of 400 ticks ends the loop if they don't come.
        for (; shots.size() < 3 && ticks < 400; ticks += ticksPerFrame) {
            arena.world.RunFrame(double(ticksPerFrame) * double(Clock::DeltaTime));
        }
        // The tolerance is one frame of the longest kind, because the end of the burst is noticed
        // after a whole frame.
        EXPECT_NEAR(ticks, 40, 8) << ticksPerFrame;
    }
}

TEST_F(LauncherTest, AHitTellsItsTargetEvenIfItWasDeadly) {
    reload.SetSlots({{"missile_default", 0, true}});
    input.buffer.targetId = 1;
    arena.Tick(100);
    std::vector<const TargetableComponent*> targets;
    subscriptions +=
        launcher.OnHit.Subscribe([&](TargetableComponent* target, const Missile&, const DamageReport& report) {
            EXPECT_TRUE(report.killingBlow);
            targets.push_back(target);
        });
    // With 1 health left, the hit kills. The lock is gained before that, and the report still has
    // to name the target after its death.
    enemy.healthComponent->Damage(nullptr, enemy.healthComponent->health - 1);
    Shoot(0);
    arena.Tick(200);
    EXPECT_THAT(targets, ElementsAre(enemy.Get<TargetableComponent>()));
}

}  // namespace Stratolance::Match
