/*
 * Fires bullets and missiles at hovering jets and checks what they hit, how much damage they do
 * and when they end. The shots come from the pools of WeaponArena, so several tests also check
 * that a reused object starts afresh. MissileTest adds a log of the pool's events to the shared
 * fixture, and its tests compare this log with the expected order. Tick counts are chosen to fall
 * just before or after a change, so a different speed or delay in the configs can break them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/game/GameUtils.h"
#include "data/match/BulletData.h"
#include "data/match/MissileData.h"
#include "match/jets/state/CollisionReference.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/weapons/WeaponArena.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::Vector3;
using testing::ElementsAre;

// Two jets of different teams, 500 apart along the z axis. Lost() compares the enemy's health with
// its value at the start, so it adds up all hits of a test.
struct ProjectileTest : testing::Test {
    WeaponArena arena;
    JetSystemsController& shooter = arena.AddJet(Team::TeamId1, {0, 1000, 0});
    JetSystemsController& enemy = arena.AddJet(Team::TeamId2, {0, 1000, 500});
    HealthComponent& health = *enemy.healthComponent;
    const float full = health.health;
    // The factor is the damageMultiplier that WeaponArena gives each shot. Both must change
    // together.
    const float bulletDamage = arena.configs.BulletData().RemoteConfig().bulletDamage * 100;

    ProjectileTest() {
        for (auto jet : {&shooter, &enemy}) Hover(*jet);
    }
    // A jet without physics keeps its place, which makes distances in the tests exact. Tests that
    // need a flying target turn physics on again.
    static void Hover(JetSystemsController& jet) { jet.Get<PhysicsSystem>()->SetEnabled(false); }
    float Lost() const { return full - health.health; }
    TargetableComponent* EnemyTarget() { return enemy.Get<TargetableComponent>(); }
};

TEST_F(ProjectileTest, BulletsHitEnemiesAndWeakenWithAge) {
    int hits = 0;
    auto subscription = arena.pools->Bullet().OnHit.Subscribe([&](BulletComponent& bullet) {
        EXPECT_EQ(bullet.shooter, &shooter.Owner());
        ++hits;
    });
    arena.FireBullet({0, 1000, 450}, {0, 0, 1}, &shooter.Owner());
    arena.Tick(10);
    EXPECT_EQ(hits, 1);
    EXPECT_NEAR(Lost(), bulletDamage, 0.01f);
    // The damage is credited to the shooter, which was the first jet added and so has index 0.
    EXPECT_EQ(health.damagePerPlayer.at(0).jetIndex, 0);

    enemy.Owner().SetPosition({0, 1000, 1700});  // The bullet needs more than 70 ticks to get there.
    // Lost() still contains the first hit, so the second one is measured as a difference.
    const float before = Lost();
    // The bullet starts inside the shooter's own jet, which it must not hit.
    arena.FireBullet({0, 1000, 0}, {0, 0, 1}, &shooter.Owner());
    arena.Tick(100);
    EXPECT_EQ(hits, 2);
    // After such a long flight the bullet does between 30% and 60% of its fresh damage.
    EXPECT_GT(Lost() - before, bulletDamage * 0.3f);
    EXPECT_LT(Lost() - before, bulletDamage * 0.6f);
}

TEST_F(ProjectileTest, BulletsEndAtTheFirstContactOrByAge) {
    Entity& wall = Entity::Create("Wall");
    wall.SetPosition({0, 1000, 300});
    // The wall is far thinner than the way a bullet flies in one tick, at least about 17. Checking
    // only the places where ticks end would miss it.
    wall.Add<Engine::BoxCollider>().SetSize({100, 100, 0.1f});
    // One bullet flies towards the enemy behind the wall, the other straight up, where nothing can
    // stop it but its age.
    auto& stopped = arena.FireBullet({0, 1000, 50}, {0, 0, 1});
    auto& free = arena.FireBullet({0, 1000, 50}, {0, 1, 0});
    arena.Tick(30);
    EXPECT_FALSE(stopped.Owner().ActiveSelf());
    EXPECT_EQ(Lost(), 0);
    EXPECT_TRUE(free.Owner().ActiveSelf());
    arena.Tick(170);
    EXPECT_FALSE(free.Owner().ActiveSelf());
    EXPECT_EQ(&arena.FireBullet({0, 1000, 50}, {0, 1, 0}), &free);  // The pool reuses the bullet.
    // The reused bullet must count its age from zero. With the 200 ticks of its former flight it
    // would vanish at once.
    arena.Tick(5);
    EXPECT_TRUE(free.Owner().ActiveSelf());
}

TEST_F(ProjectileTest, EchoBulletsHitOnlyEchoes) {
    Entity& echo = Entity::Create("Echo");
    echo.SetPosition({0, 1000, 300});
    echo.SetLayer(int(Layer::Echo));
    auto& shape = echo.Add<Engine::SphereCollider>();
    shape.SetTrigger(true);
    shape.SetRadius(10);
    // This link leads from the echo's shape to the jet, so that a hit on the echo damages the
    // enemy.
    echo.Add<CollisionReference>().owner = &enemy.Owner();

    arena.FireBullet({0, 1000, 200}, {0, 0, 1}).LayerMask();
    arena.Tick(30);
    EXPECT_NEAR(Lost(), bulletDamage, 0.01f) << "the bullet passed through the echo and hit the jet";
    auto& bullet = arena.FireBullet({0, 1000, 200}, {0, 0, 1});
    // This must come after FireBullet, which resets the flag.
    bullet.echo = true;
    // A bullet needs more than 70 ticks for 1700, so it flies less than 125 in 5 ticks. That is
    // enough for the echo, 90 away, but not for the jet, 300 away.
    arena.Tick(5);
    EXPECT_NEAR(Lost(), 2 * bulletDamage, 0.01f);
    EXPECT_FALSE(bullet.Owner().ActiveSelf());
}

// Writes each hit and each miss of the missile pool into one list, so a test can check which
// events came, in which order, and that there were no others.
struct MissileTest : ProjectileTest {
    std::vector<std::string> heard;
    Engine::Subscriptions subscriptions;

    MissileTest() {
        auto& missiles = arena.pools->Missile();
        subscriptions += missiles.OnHit.Subscribe([this](MissileComponent&, const DamageReport& report) {
            heard.push_back(fmt::format("hit {:.0f}", report.amount));
        });
        // A deflected missile raises the same event as one that lost its target; only the flag
        // tells them apart.
        subscriptions += missiles.OnMissed.Subscribe([this](MissileComponent&, TargetableComponent*, bool deflected) {
            heard.push_back(deflected ? "deflected" : "missed");
        });
    }
};

TEST_F(MissileTest, FollowsAndHitsAJetThatFliesAway) {
    auto& physics = *enemy.Get<PhysicsSystem>();
    physics.SetEnabled(true);
    physics.ResetVelocity();
    enemy.Get<InputComponent>()->buffer.steerDirection = {0.6f, 0};
    enemy.Get<InputComponent>()->buffer.steerActive = true;
    auto& missile = arena.FireMissile("missile_default", {0, 1000, 10}, {0, 0, 1}, EnemyTarget(), &shooter.Owner());
    // The target knows of the missile as soon as it is fired, before the first tick.
    EXPECT_EQ(EnemyTarget()->ClosestMissile(), &missile);
    while (heard.empty() && missile.Owner().ActiveSelf()) arena.Tick();
    EXPECT_FALSE(EnemyTarget()->HasMissile()) << "an exploded missile is no threat";
    // These ticks give the missile time to be switched off, and would reveal a second hit in the
    // list.
    arena.Tick(40);
    const float damage = missile.config->damage * 100;
    EXPECT_THAT(heard, ElementsAre(fmt::format("hit {:.0f}", damage)));
    EXPECT_NEAR(Lost(), damage, 0.1f);
    EXPECT_FALSE(missile.Owner().ActiveSelf());
}

TEST_F(MissileTest, EveryMissileTypeHitsATargetThatFliesStraight) {
    enemy.Get<PhysicsSystem>()->SetEnabled(true);
    for (const Missile* type : arena.configs.Missile().GetAllTiersOfMissile("missile_")) {
        // The last round moved the jet and filled the list, so each missile type gets a fresh
        // start.
        heard.clear();
        enemy.Owner().SetPlace({0, 1000, 1200}, {});
        health.Revive();
        // An invulnerable jet reports hits with a damage of 0. So it survives, and the same text
        // fits all types whatever their damage is.
        health.SetForceInvulnerable(true);
        enemy.Get<PhysicsSystem>()->ResetVelocity();
        arena.FireMissile(type->id.c_str(), {0, 1000, 100}, {0, 0, 1}, EnemyTarget(), &shooter.Owner());
        arena.Tick(400);
        EXPECT_THAT(heard, ElementsAre("hit 0")) << type->id;
    }
}

TEST_F(MissileTest, SteersMoreWithEveryTick) {
    MissileConfig config = arena.configs.Missile().RemoteConfig();
    config.missiles["missile_default"].rotationDelay = 1.25f;
    // The changed table must be loaded before firing, because FireMissile points the missile at
    // its row.
    arena.configs.Missile().Load(config);
    enemy.Owner().SetPosition({300, 1000, 700});
    auto& missile = arena.FireMissile("missile_default", {0, 1000, 0}, {0, 0, 1}, EnemyTarget(), &shooter.Owner());
    const Missile& type = *missile.config;
    const float strongest = type.targetAngularForce * Clock::DeltaTime;
    arena.Tick(15);
    // The missile flies straight for its first 15 ticks, although the target is already off to the
    // side.
    EXPECT_EQ(Length(missile.angularForce), 0);
    arena.Tick();
    // With a delay of 1.25, the first steering tick reaches 1 / 1.25 = 80% of the strongest force.
    // Two ticks later it is at the full force and doesn't exceed it.
    EXPECT_NEAR(Length(missile.angularForce), strongest / type.rotationDelay, 1e-5f);
    arena.Tick(2);
    EXPECT_NEAR(Length(missile.angularForce), strongest, 1e-5f);
}

TEST_F(MissileTest, UsesTheTargetsPositionOfTheSameTick) {
    auto& missile = arena.FireMissile("missile_default", {0, 1000, 0}, {0, 0, 1}, EnemyTarget(), &shooter.Owner());
    arena.Tick(20);
    // The target is straight ahead, so there is nothing to steer for yet.
    EXPECT_EQ(Length(missile.angularForce), 0);
    // The jet jumps aside during the tick itself. If the missile used the position from before,
    // its force would still be zero after this tick.
    auto flight = arena.clock->OnTick.Subscribe([&](int) { enemy.Owner().SetPosition({300, 1000, 700}); });
    arena.Tick();
    EXPECT_GT(missile.angularForce.x, 0);
}

TEST_F(MissileTest, CanSteerImmediately) {
    MissileConfig config = arena.configs.Missile().RemoteConfig();
    // The edge case of the ramp tested above, where the force is divided by this delay.
    config.missiles["missile_default"].rotationDelay = 0;
    arena.configs.Missile().Load(config);
    enemy.Owner().SetPosition({300, 1000, 700});
    arena.FireMissile("missile_default", {0, 1000, 0}, {0, 0, 1}, EnemyTarget(), &shooter.Owner());
    arena.Tick(200);
    // Exactly one event came, and the lost health shows that it was a hit.
    EXPECT_EQ(heard.size(), 1u);
    EXPECT_GT(Lost(), 0);
}

TEST_F(MissileTest, LosesATargetThatFallsBehind) {
    enemy.Owner().SetPosition({100, 1000, -300});
    auto& missile = arena.FireMissile("missile_default", {0, 1000, 0}, {0, 0, 1}, EnemyTarget(), &shooter.Owner());
    // The target is behind from the start, but the missile keeps it for these 15 ticks and gives
    // it up within the next two.
    arena.Tick(15);
    EXPECT_NE(missile.Target(), nullptr);
    arena.Tick(2);
    EXPECT_EQ(missile.Target(), nullptr);
    EXPECT_THAT(heard, ElementsAre("missed"));
    const uint32_t use = missile.Use();
    arena.Tick(600);
    EXPECT_LT(missile.Owner().Position().z, 15 * 429);
    arena.Tick(10);
    EXPECT_FALSE(missile.Owner().ActiveSelf());
    arena.FireMissile("missile_default", {0, 1000, 0}, {0, 0, 1}, nullptr);
    // The pool hands out the same object again. Its use number changes, so whoever still holds a
    // reference can tell the new flight from the old one.
    EXPECT_NE(missile.Use(), use);
}

TEST_F(MissileTest, FlaresDeflectNearbyMissiles) {
    auto& countermeasures = *enemy.Get<CountermeasureComponent>();
    countermeasures.countermeasureId = "flare_1";
    enemy.Owner().SetPosition({0, 1000, 1000});
    // The distances to the jet are 900 for the first missile and 500 for the other two. The flare
    // affects only the near default missile: one is too far away, and the other is of a type that
    // resists it.
    auto& far = arena.FireMissile("missile_default", {0, 1000, 100}, {0, 0, 1}, EnemyTarget());
    auto& near = arena.FireMissile("missile_default", {0, 1000, 500}, {0, 0, 1}, EnemyTarget());
    auto& stubborn = arena.FireMissile("missile_radar_jammer_2", {0, 1000, 500}, {0, 0, 1}, EnemyTarget());
    // Countermeasures act within this call, so no tick is needed before the checks.
    countermeasures.Shoot();
    EXPECT_THAT(heard, ElementsAre("deflected"));
    EXPECT_EQ(near.Target(), nullptr);
    EXPECT_NE(far.Target(), nullptr);
    EXPECT_NE(stubborn.Target(), nullptr);

    countermeasures.countermeasureId = "chaff_1";
    countermeasures.Shoot();
    EXPECT_NE(stubborn.Target(), nullptr);
    health.Damage(nullptr, 1e6f);
    EXPECT_EQ(far.Target(), nullptr);  // The target was destroyed, which doesn't count as a miss.
    EXPECT_THAT(heard, ElementsAre("deflected"));
}

TEST_F(MissileTest, RadarJammersJamTheirTarget) {
    arena.FireMissile("missile_radar_jammer_1", {0, 1000, 400}, {0, 0, 1}, EnemyTarget(), &shooter.Owner());
    arena.Tick(30);
    EXPECT_TRUE(enemy.Get<TargetComponent>()->IsJammed());
}

TEST_F(MissileTest, BlastsDamageEnemiesByDistance) {
    // The ally and the near enemy are both 30 away from the jet that is hit, so only their teams
    // differ. The last jet is 100 away, beyond the blast.
    auto& ally = arena.AddJet(Team::TeamId1, {0, 1030, 500});
    auto& near = arena.AddJet(Team::TeamId2, {0, 970, 500});
    auto& outside = arena.AddJet(Team::TeamId2, {0, 900, 500});
    for (auto jet : {&ally, &near, &outside}) Hover(*jet);
    const auto fire = [this] {
        // Without a target, the missile flies straight into the jet 100 ahead.
        arena.FireMissile("missile_cluster_1", {0, 1000, 400}, {0, 0, 1}, nullptr, &shooter.Owner());
        // The blast ends within a few long frames.
        for (int i = 0; i < 5; ++i) arena.world.RunFrame(0.3);
    };
    fire();
    const float direct = arena.configs.Missile().Get("missile_cluster_1").damage * 100;
    EXPECT_GT(Lost(), direct * 1.5f);  // The jet takes the direct hit and the blast.
    EXPECT_LT(Lost(), direct * 2);
    auto lost = [](JetSystemsController& jet) { return jet.healthComponent->maxHealth - jet.healthComponent->health; };
    // The jet at a distance of 30 takes only a part of the damage, as the blast weakens outwards.
    EXPECT_GT(lost(near), direct * 0.3f);
    EXPECT_LT(lost(near), direct * 0.7f);
    EXPECT_EQ(lost(ally), 0);
    EXPECT_EQ(lost(outside), 0);

    const float once = lost(near);
    fire();  // The pool reuses the blast.
    // A blast that remembered its former victims or its former size would do less the second time.
    EXPECT_NEAR(lost(near), 2 * once, 0.01f);
}

}  // namespace Stratolance::Match
