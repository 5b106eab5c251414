/*
 * Checks how health reacts to damage, healing, destruction and revival, first on a bare component,
 * then on a drone and on a flying jet. The fixtures write the component's events into one list of
 * texts, so a test can compare both what happened and in which order. Reading the list empties it,
 * and each check therefore covers only the events since the previous one. Jets add collisions and
 * the wait before a revival.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/game/GameUtils.h"
#include "engine/physics/Collider.h"
#include "match/jets/Arena.h"
#include "match/jets/health/DroneHealthSystem.h"

namespace Stratolance::Match {

using testing::ElementsAre;
using testing::IsEmpty;

struct HealthTest : testing::Test {
    Arena arena;
    HealthComponent& health = Engine::Entity::Create("Target").Add<HealthComponent>();
    std::vector<std::string> heard;
    // Declared after the arena and the list, so it is destroyed before them and no callback
    // outlives the list it writes to.
    Engine::Subscriptions subscriptions;

    HealthTest() {
        Listen(health);
        // Starts with 100 health and 2 lives. The listeners are already attached, and tests rely
        // on this call reporting nothing.
        health.Initialize(100, 2, 0);
    }
    // Can be called for several components. They share the list, and the texts don't tell which
    // component an event came from.
    void Listen(HealthComponent& component) {
        subscriptions += component.OnDamaged.Subscribe(
            [this](const DamageSource*, float amount) { heard.push_back(fmt::format("damaged {}", amount)); });
        subscriptions += component.OnDestroyed.Subscribe([this](const DamageSource* source) {
            heard.push_back(source ? fmt::format("destroyed {}", int(source->damageType)) : "destroyed");
        });
        subscriptions +=
            component.OnHealed.Subscribe([this](float amount) { heard.push_back(fmt::format("healed {}", amount)); });
        subscriptions += component.OnReviveAllowed.Subscribe([this] { heard.push_back("revive allowed"); });
        subscriptions += component.OnRevived.Subscribe([this] { heard.push_back("revived"); });
    }
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    // The source exists only during this call, so a pointer to it must not be used afterwards.
    DamageReport Hit(float amount, int attacker = 3) {
        const DamageSource source{.jetIndex = attacker, .damageType = DamageType::MachineGun};
        return health.Damage(&source, amount);
    }
};

TEST_F(HealthTest, CanBeDestroyedOnlyOnce) {
    health.ApplyDamageMultiplier(0.5f);
    EXPECT_EQ(Hit(100), (DamageReport{50, false}));
    EXPECT_EQ(Hit(100), (DamageReport{50, true}));  // The health is exactly 0 now.
    // A destroyed target still reports damage, here 10 * 0.5 = 5, but isn't destroyed a second
    // time and loses no further life.
    EXPECT_EQ(Hit(10), (DamageReport{5, false}));
    EXPECT_THAT(Heard(), ElementsAre("damaged 50", "damaged 50", "destroyed 2", "damaged 5"));
    EXPECT_EQ(health.lives, 1);
    EXPECT_EQ(health.LastKillerJetIndex(), 3);

    health.Heal(50);  // Healing has no effect after the destruction.
    EXPECT_FALSE(health.IsAlive());
    health.ReviveInvulnerable(NetTime::Now().tick + 5);
    EXPECT_EQ(health.health, 100);
    // While the target is invulnerable, a hit reports no damage and raises no event.
    EXPECT_EQ(Hit(10), DamageReport());
    EXPECT_THAT(Heard(), ElementsAre("revived"));
    arena.Tick(5);
    // The multiplier of 0.5 is still in effect after the revival.
    EXPECT_EQ(Hit(10).amount, 5);
}

TEST_F(HealthTest, IgnoresInvalidDamage) {
    for (float amount : {0.0f, -5.0f, std::numeric_limits<float>::quiet_NaN()}) {
        EXPECT_EQ(Hit(amount), DamageReport());
        health.Heal(amount);
    }
    EXPECT_THAT(Heard(), IsEmpty());
    health.Damage(nullptr, 10);
    // The health is 90 here, so only 10 of the 30 points are applied and reported.
    health.Heal(30);
    EXPECT_THAT(Heard(), ElementsAre("damaged 10", "healed 10"));
    // Damage without a source lowers the health but isn't credited to any player.
    EXPECT_THAT(health.damagePerPlayer, IsEmpty());
}

TEST_F(HealthTest, TheAssistGoesToWhoeverDidMostOtherDamage) {
    EXPECT_EQ(health.GetAssistantJetIndex(), std::nullopt);
    Hit(49, 1);
    EXPECT_EQ(health.GetAssistantJetIndex(), std::nullopt);
    Hit(60, 2);
    EXPECT_EQ(health.GetAssistantJetIndex(), 2);
    // Jet 1 now has 49 + 11 = 60 damage, as much as jet 2, and jet 4 draws level with the next
    // hit.
    Hit(11, 1);
    Hit(60, 4);
    EXPECT_EQ(health.GetAssistantJetIndex(), 4);  // Of two equal attackers, the later one gets the assist.
    // A revival forgets the damage of the previous life.
    health.Revive();
    EXPECT_EQ(health.GetAssistantJetIndex(), std::nullopt);
}

TEST_F(HealthTest, DronesCanBeMadeIndestructible) {
    Engine::Entity& drone = Engine::Entity::Create("Drone");
    auto& droneHealth = drone.Add<HealthComponent>();
    drone.Add<TargetableComponent>();
    auto& system = drone.Add<DroneHealthSystem>();
    system.Setup();
    int wrecks = 0, destroyed = 0;
    subscriptions += system.OnWreck.Subscribe([&](Engine::Vector3) { ++wrecks; });
    subscriptions += system.OnDroneDestroyed.Subscribe([&] { ++destroyed; });

    system.SetInvencible(true);
    // An indestructible drone still reports a wreck when the damage would destroy it, but it gets
    // its full health back and stays active. The weaker hit of 20 below doesn't add a wreck.
    droneHealth.Damage(nullptr, 500);
    EXPECT_EQ(droneHealth.health, 100);
    droneHealth.Damage(nullptr, 20);
    EXPECT_EQ(wrecks, 1);
    EXPECT_FALSE(system.IsDisabled());

    system.SetInvencible(false);
    droneHealth.Damage(nullptr, 500);
    EXPECT_EQ(destroyed, 1);
    EXPECT_FALSE(drone.ActiveSelf());
    system.RespawnDrone();
    EXPECT_TRUE(drone.ActiveSelf());
    EXPECT_EQ(droneHealth.health, 100);
}

/// A jet that collides with things.
struct JetHealthTest : HealthTest {
    JetSystemsController& jet = arena.AddJet(Team::TeamId1, {0, 1000, 0});
    HealthComponent& jetHealth = *jet.healthComponent;
    JetHealthSystem& system = *jet.Get<JetHealthSystem>();

    JetHealthTest() { Listen(jetHealth); }

    // The wall stands across the path of the jet, which starts at z = 0 and flies towards positive
    // z. Its front is at 60 - 2 / 2 = 59.
    void AddWall(Layer layer) {
        Engine::Entity& wall = Engine::Entity::Create("Wall");
        wall.SetLayer(int(layer));
        wall.SetPosition({0, 1000, 60});
        wall.Add<Engine::BoxCollider>().SetSize({500, 500, 2});
    }
};

TEST_F(JetHealthTest, ObstaclesDestroyTheJet) {
    AddWall(Layer::Clouds);
    AddWall(Layer::Default);
    jetHealth.invulnerabilityTick = 10000;  // Invulnerability doesn't protect against obstacles.
    // 30 ticks are 0.75 seconds, so the jet needs at least 79 m/s to reach the wall in time.
    arena.Tick(30);
    EXPECT_FALSE(jetHealth.IsAlive());
    EXPECT_EQ(Heard().back(), "destroyed 0");
}

TEST_F(JetHealthTest, CollidingJetsDestroyEachOtherUnlessTheServerDecides) {
    auto& other = arena.AddJet(Team::TeamId2, {0, 1000, 150}, {0, 0, -1});
    // Set for the first jet only. The second one still handles the collision itself, so it is the
    // only one destroyed.
    system.ignoreJetCollisions = true;
    arena.Tick(40);
    EXPECT_TRUE(jetHealth.IsAlive());
    EXPECT_FALSE(other.healthComponent->IsAlive());
    EXPECT_EQ(other.healthComponent->LastKillerJetIndex(), 1);  // The jet counts as destroyed by itself.
}

TEST_F(JetHealthTest, RespawnsAfterAWhile) {
    jet.Get<InputComponent>()->AutoDestruct(DamageType::LeftBattleZone);
    EXPECT_TRUE(jetHealth.reviving);
    system.Kill();
    EXPECT_EQ(TargetableComponent::Find(0), nullptr);
    EXPECT_FALSE(jet.AircraftModel()->ActiveSelf());
    const Engine::Vector3 wreck = jet.Owner().Position();
    // Drops the events of the destruction, so that the next check sees only what happens during
    // the wait.
    Heard();
    // The wait is 5 seconds or 200 ticks. Nothing may be heard after 198 ticks, and the permission
    // must have come after 202, which leaves some room for rounding.
    arena.Tick(5 * 40 - 2);
    EXPECT_THAT(Heard(), IsEmpty());
    arena.Tick(4);
    EXPECT_THAT(Heard(), ElementsAre("revive allowed"));
    // The permission alone changes nothing: the jet stays where it was destroyed until Revive is
    // called.
    EXPECT_EQ(jet.Owner().Position(), wreck);

    system.Revive(NetTime::Now().tick + 40);
    EXPECT_TRUE(jetHealth.Invulnerable());
    EXPECT_NE(TargetableComponent::Find(0), nullptr);
    arena.Tick(10);
    EXPECT_NE(jet.Owner().Position(), wreck);
}

TEST_F(JetHealthTest, TheNextLifeStartsUpright) {
    auto& controls = jet.Get<InputComponent>()->buffer;
    controls.steerDirection = {0, 1};
    controls.steerActive = true;
    // Pulls until the jet is upside down. The limit of 400 ticks ends the loop if that never
    // happens, and the assertion below then fails.
    for (int ticks = 0; ticks < 400 && jet.Owner().Up().y > -0.9f; ++ticks) arena.Tick();
    ASSERT_LT(jet.Owner().Up().y, -0.9f);
    jet.Get<InputComponent>()->AutoDestruct(DamageType::None);
    system.Kill();

    jet.Owner().SetPlace({0, 1000, 0}, {});
    // The stick is still pulled from the first life, so the climb below depends on the new life
    // not starting upside down.
    system.Revive(0);
    arena.Tick(60);
    EXPECT_GT(jet.Owner().Position().y, 1050) << "pulling the stick makes the jet climb";
}

TEST_F(JetHealthTest, StaysDestroyedWithoutLives) {
    jetHealth.lives = 1;
    jet.Get<InputComponent>()->AutoDestruct(DamageType::None);
    Heard();
    // Twice the usual wait of 200 ticks, and still no revival is allowed, because the last life is
    // used up.
    arena.Tick(400);
    EXPECT_THAT(Heard(), IsEmpty());
}

}  // namespace Stratolance::Match
