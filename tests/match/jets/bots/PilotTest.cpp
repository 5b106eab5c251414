/*
 * Checks the bot pilot by running the match tick by tick and reading its state, target and input.
 * The fixture supplies a launched bot at height 2000 that flies along +z, and each test adds the
 * enemies, missiles, ground or ship that should provoke a reaction. Enemies are often invulnerable
 * or can't be shot at, so that the situation lasts as long as the check needs. The last tests let
 * six bots fight over the ground through Dogfight, and compare what destroyed them and whether a
 * seed repeats the fight.
 */
#include <gtest/gtest.h>

#include "match/jets/bots/Dogfight.h"
#include "match/jets/weapons/WeaponArena.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::Vector3;

/// A bot in an empty sky, whose warm-up is over.
struct PilotTest : testing::Test {
    WeaponArena arena;
    // AddBot uses the arena, and the references below use the jet, so the order of these members
    // matters.
    JetSystemsController& jet = AddBot("deathmatch", Team::TeamId1);
    JetAISystem& pilot = *jet.Get<JetAISystem>();
    JetAIStateComponent& state = *jet.Get<JetAIStateComponent>();
    InputComponent& input = *jet.Get<InputComponent>();
    PhysicsComponent& physics = *jet.Get<PhysicsComponent>();

    // The mode and the warm-up are set before the pilot is enabled, so its first tick already sees
    // them.
    JetSystemsController& AddBot(const char* gamemode, Team team, Vector3 position = {0, 2000, 0}, float warmUp = 0) {
        auto& bot = arena.MakeJet(team, position, {0, 0, 1}, "match/BotJet");
        Launch(bot);
        auto& ai = *bot.Get<JetAISystem>();
        ai.gamemodeKey = gamemode;
        ai.botsWarmUpTime = warmUp;
        ai.SetEnabled(true);
        bot.Get<AutoShootSystem>()->SetEnabled(true);
        return bot;
    }
    JetSystemsController& AddEnemy(Vector3 position) { return arena.AddJet(Team::TeamId2, position); }
    // Frames of zero length let the launch task proceed without match time passing.
    void Launch(JetSystemsController& bot) {
        auto launch = arena.Launch(bot, "dart", arena.aircrafts);
        while (!launch.Done()) arena.world.RunFrame(0);
        launch.Result();
    }
    /// Runs ticks until the condition holds. Returns false if it doesn't within the given time.
    template <class Condition>
    bool Within(float seconds, Condition condition) {
        // The condition is checked before each tick and once more after the last, so it runs even
        // for zero seconds. Tests also use it to record things on every tick.
        for (int tick = 0; tick < Clock::ToTicks(seconds); ++tick) {
            if (condition()) return true;
            arena.Tick();
        }
        return condition();
    }
    JetAIStateType State() const { return state.CurrentState(); }
};

TEST_F(PilotTest, FliesStraightDuringTheWarmUp) {
    auto& late = AddBot("deathmatch", Team::TeamId1, {500, 2000, 0}, 16);
    AddEnemy({-3000, 2000, 0});
    // 15 seconds lie within the warm-up of 16. The two more seconds below pass its end, and the
    // enemy that was there all along becomes a target.
    arena.Tick(Clock::ToTicks(15));
    EXPECT_EQ(late.Get<JetAIStateComponent>()->CurrentState(), JetAIStateType::WarmUp);
    EXPECT_FALSE(late.Get<JetAISystem>()->CurrentTarget());
    // 1500 in 15 seconds means an average speed above 100, so the bot really flies and doesn't
    // just wait.
    EXPECT_GT(late.Owner().Position().z, 1500);
    EXPECT_NEAR(late.Owner().Position().x, 500, 50);
    arena.Tick(Clock::ToTicks(2));
    EXPECT_EQ(late.Get<JetAIStateComponent>()->CurrentState(), JetAIStateType::Tailing);
}

TEST_F(PilotTest, FollowsTheNearestEnemyUntilItIsDestroyed) {
    // Missiles and guns are off so that the nearest enemy survives the minute of pursuit.
    pilot.canShootMissile = false;
    jet.Get<AutoShootSystem>()->SetEnabled(false);
    // The pilot pauses until both enemies exist. Otherwise it could settle on the far one, which
    // is added first.
    pilot.SetEnabled(false);
    // About 5025 away from the bot, while the other is about 1814 away.
    auto& far = AddEnemy({4000, 2500, -3000});
    auto& near = AddEnemy({-1500, 2200, -1000});
    for (auto* enemy : {&far, &near}) enemy->Get<InputComponent>()->buffer.thrust = 0.5f;
    pilot.SetEnabled(true);
    arena.Tick(2);
    EXPECT_EQ(pilot.CurrentTarget(), near.Get<TargetableComponent>());

    // The far enemy is now the nearer one, only 300 above the bot. The pilot must still keep the
    // target it has.
    far.Owner().SetPosition(jet.Owner().Position() + Vector3{0, 300, 0});
    arena.Tick(Clock::ToTicks(60));
    EXPECT_EQ(pilot.CurrentTarget(), near.Get<TargetableComponent>());
    const Vector3 way = near.Owner().Position() - jet.Owner().Position();
    EXPECT_NEAR(Length(way), 500, 150);
    // A dot product of 0.99 allows about 8 degrees between the nose and the enemy.
    EXPECT_GT(Dot(Normalized(way), jet.Owner().Forward()), 0.99f);

    near.healthComponent->Damage(nullptr, 1e6f);
    arena.Tick(2);
    EXPECT_EQ(pilot.CurrentTarget(), far.Get<TargetableComponent>());
}

TEST_F(PilotTest, KeepsADistanceToAlliesBehindTheSameEnemy) {
    auto& enemy = AddEnemy({0, 2000, 700});
    enemy.Get<InputComponent>()->buffer.thrust = 0.5f;
    // The enemy must outlast the whole minute, or the two bots would no longer share a target.
    enemy.healthComponent->SetForceInvulnerable(true);
    auto& wingman = AddBot("deathmatch", Team::TeamId1, {35, 2000, 0});
    // The bots start 35 apart. Within returns false only if they were never closer than 20 at any
    // check, so the full 60 seconds are run.
    EXPECT_FALSE(Within(60, [&] { return Distance(jet.Owner().Position(), wingman.Owner().Position()) < 20; }));
    EXPECT_EQ(pilot.CurrentTarget(), enemy.Get<TargetableComponent>());
    EXPECT_LT(Distance(jet.Owner().Position(), enemy.Owner().Position()), 700);
}

TEST_F(PilotTest, PullsUpBeforeHittingTheGround) {
    // Four equal corner heights make a level plateau at 1500.
    const std::vector<float> flat(4, 1500);
    Entity::Create("Plateau").Add<Engine::HeightFieldCollider>().SetField(
        std::make_shared<Engine::HeightField>(Engine::Rect{-20000, 0, 40000, 20000}, 2, 2, flat));
    // Without physics the enemy stays 100 above the plateau and lures the bot down.
    AddEnemy({0, 1600, 6000}).Get<PhysicsSystem>()->SetEnabled(false);
    // The nose drops 1 for every 10 forward. Straight on, the bot would sink from 1700 to the
    // plateau's height of 1500 after 2000, at z = 0.
    jet.Owner().SetPlace({0, 1700, -2000}, Engine::Quaternion::LookRotation({0, -0.1f, 1}));
    bool warned = false;
    EXPECT_FALSE(Within(40, [&] {
        // The forced manoeuvre may be over when the time ends, so it is noted on every tick.
        warned = warned || state.isForcingManeuver;
        return !jet.healthComponent->IsAlive();
    }));
    EXPECT_TRUE(warned);
}

TEST_F(PilotTest, EvadesMissilesAndDropsFlares) {
    auto& flares = *jet.Get<CountermeasureComponent>();
    flares.countermeasureId = "flare_1";
    flares.amount = 2;
    auto& target = *jet.Get<TargetableComponent>();
    arena.FireMissile("missile_default", jet.Owner().Position() - Vector3{0, 0, 1500}, {0, 0, 1}, &target);
    // The pilot may take up to its longest reaction time. The extra 0.1 seconds leave room for
    // whole ticks.
    EXPECT_TRUE(Within(JetAISystem::MaxReactionTimeToEvade + 0.1f, [&] { return State() == JetAIStateType::Evading; }));
    EXPECT_EQ(flares.amount, 2);  // The missile is still too far away for flares.
    // Exactly one of the two flares may go at first, since a jump from 2 to 0 would never meet
    // this condition.
    EXPECT_TRUE(Within(15, [&] { return flares.amount == 1; }));
    EXPECT_TRUE(Within(3, [&] { return State() == JetAIStateType::Tailing; }));
    EXPECT_TRUE(jet.healthComponent->IsAlive());
}

TEST_F(PilotTest, AlwaysEvadesToTheSameSide) {
    for (const Vector3 heading : {Vector3{0, 0, 1}, Vector3{0, 0, -1}}) {
        // No missile is in the air here. The state is set by hand to look at the steering alone.
        state.SetCurrentState(JetAIStateType::Evading);
        jet.Owner().SetPlace({0, 2000, 0}, Engine::Quaternion::LookRotation(heading));
        arena.Tick();
        // The side is fixed in the world and not relative to the jet. Heading along +z it must
        // steer left, and along -z right, and both lead towards -x.
        EXPECT_LT(input.buffer.steerDirection.x * heading.z, 0);
    }
}

TEST_F(PilotTest, DisengagesIfTooSlowOrTooClose) {
    // Far too slow for flight, so a single tick is enough to change the state.
    physics.velocity = {0, 0, 20};
    arena.Tick();
    EXPECT_EQ(State(), JetAIStateType::Disengaging);
    arena.Tick(Clock::ToTicks(JetAISystem::DisengageTime + 0.1f));
    EXPECT_EQ(State(), JetAIStateType::Tailing);

    // 95 ahead and 20 above make a distance of about 97, which counts as too close.
    AddEnemy(jet.Owner().Position() + jet.Owner().Forward() * 95 + Vector3{0, 20, 0});
    arena.Tick();
    EXPECT_EQ(State(), JetAIStateType::Disengaging);
}

TEST_F(PilotTest, FiresMissilesAfterALongEnoughLock) {
    auto& enemy = AddEnemy({0, 2000, 900});
    enemy.healthComponent->SetForceInvulnerable(true);
    auto& lock = *jet.Get<TargetComponent>();
    int shots = 0;
    float earliest = 1e9f;
    // Keeps the shortest lock time at which a missile was fired. The handler is in place before
    // the first tick, so no shot is missed.
    auto subscription = input.OnShootMissile.Subscribe([&](int32_t, int32_t, int32_t, int32_t) {
        ++shots;
        earliest = std::min(earliest, lock.timeLocking);
    });
    // For ten seconds the enemy is within reach but missiles are forbidden, which shows that the
    // flag alone holds them back.
    pilot.canShootMissile = false;
    arena.Tick(Clock::ToTicks(10));
    EXPECT_EQ(shots, 0);
    pilot.canShootMissile = true;
    arena.Tick(Clock::ToTicks(30));
    // Without a shot, earliest would keep its huge first value and pass the next check, so the
    // number of shots is checked first.
    EXPECT_GE(shots, 2);
    EXPECT_GT(earliest, lock.timeToLock);
}

/// A ship with a single part.
struct FakeShip final : IShip {
    std::vector<Engine::Ref<TargetableComponent>> parts;
    // One or zero, converted from the bool.
    int AlivePartCount() const override { return parts[0]->healthComponent->IsAlive(); }
    const std::vector<Engine::Ref<TargetableComponent>>& Parts() const override { return parts; }
};
static const Engine::RegisterComponents<FakeShip> registered;

/// Adds a ship that belongs to no team, so that all may attack it.
FakeShip& AddShip(Vector3 position) {
    Entity& part = Entity::Create("Part");
    part.SetActive(false);
    // The test below recognises the ship's part among the targets by this id.
    part.Add<TargetableComponent>().id = 50;
    part.Add<TeamComponent>().team = Team::None;
    part.Add<HealthComponent>().Initialize(100, 1, 0);
    part.SetPosition(position);
    part.SetActive(true);
    Entity& ship = Entity::Create("Ship");
    ship.SetPosition(position);
    auto& fake = ship.Add<FakeShip>();
    // AlivePartCount reads the first part, so the list must be filled before anything asks the
    // ship.
    fake.parts = {part.Get<TargetableComponent>()};
    return fake;
}

TEST_F(PilotTest, AttacksNearShipsIfItsTeamMay) {
    FakeShip& ship = AddShip({0, 2000, 900});
    // Gives each bot another target when it may not attack the ship. It must survive all five
    // cases.
    AddEnemy({300, 2000, 1500}).healthComponent->SetForceInvulnerable(true);

    struct Case {
        const char* gamemode;
        Team team;
        float distance;
        bool attacks;
    };
    for (auto [gamemode, team, distance, attacks] : {Case{"payload", Team::Attacker, 300, true},
                                                     {"payload", Team::Defender, 300, false},
                                                     {"skirmish", Team::TeamId1, 300, true},
                                                     {"skirmish", Team::TeamId1, 30000, false},
                                                     {"deathmatch", Team::TeamId1, 300, false}}) {
        // Moves only the ship. Its part is a separate entity and stays at z = 900, so the case
        // with 30000 shows that the distance to the ship decides.
        ship.Owner().SetPosition({0, 2000, distance});
        auto& bot = AddBot(gamemode, team, {0, 2000, -500});
        // A second bot of the same team must come to the same decision as the first.
        auto& wingman = AddBot(gamemode, team, {200, 2000, -500});
        arena.Tick(2);
        for (auto* jet : {&bot, &wingman}) {
            auto target = jet->Get<JetAISystem>()->CurrentTarget();
            ASSERT_TRUE(target);
            EXPECT_EQ(target->id == 50, attacks) << gamemode << int(team) << " " << distance;
            // Bots of one case must be gone before the next, where they would count as allies or
            // enemies.
            jet->Owner().DestroyNow();
        }
    }
}

/// Result of a fight.
struct Outcome {
    // Indexed by the number of the DamageType, which has to stay below 7.
    int byType[7] = {};
    uint64_t hash = 0;
};

// Six bots join in turn, three on each side, and each is launched before the next is made. The
// hash is taken while the arena still exists.
Outcome Fight(uint64_t seed, float seconds) {
    Arena arena(seed);
    AddGround();
    Dogfight fight(arena);
    Outcome outcome;
    for (int i = 0; i < 6; ++i) {
        auto& jet = fight.AddBot(i % 2 ? Team::TeamId2 : Team::TeamId1);
        auto launch = fight.Launch(jet, "dart", arena.aircrafts);
        while (!launch.Done()) arena.world.RunFrame(0);
        launch.Result();
        fight.subscriptions += jet.healthComponent->OnDestroyed.Subscribe(
            [&](const DamageSource* source) { ++outcome.byType[int(source->damageType)]; });
    }
    arena.Tick(Clock::ToTicks(seconds));
    outcome.hash = fight.StateHash();
    return outcome;
}

TEST(DogfightTest, BotsShootEachOtherDownAndAvoidTheGround) {
    const Outcome outcome = Fight(1, 600);
    EXPECT_GT(outcome.byType[int(DamageType::Missile)], 10);
    EXPECT_GT(outcome.byType[int(DamageType::MachineGun)], 0);
    EXPECT_LT(outcome.byType[int(DamageType::None)], 5);
}

TEST(DogfightTest, TheSameSeedGivesTheSameFight) {
    const uint64_t hash = Fight(7, 60).hash;
    EXPECT_EQ(Fight(7, 60).hash, hash);
    // Another seed must give another hash. Otherwise a hash that never changes would pass the
    // check above.
    EXPECT_NE(Fight(8, 60).hash, hash);
}

}  // namespace Stratolance::Match
