/*
 * Puts the ships from the match's templates through damage, waves, travel and network messages. A
 * test adjusts mode and then calls Start, which picks the ships for the game mode and sets their
 * health and paths. Time advances through the arena, at 40 ticks per second, and Hit and Destroy
 * damage parts as jet 3. Server and client behaviour are tested apart, by enabling the systems of
 * one side and looking at the datagrams sent or received.
 */
#include <gmock/gmock.h>

#include "data/game/GameUtils.h"
#include "data/match/GamemodesData.h"
#include "engine/physics/Physics.h"
#include "match/control/MatchEvents.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/jets/state/CollisionReference.h"
#include "match/jets/weapons/WeaponArena.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// The ships of the game's match scene on the archipelago map.
struct ShipTest : testing::Test {
    // Comes first because members are initialized in this order and the ones below create
    // entities.
    WeaponArena arena;
    GameplayShipsController& ships = *Engine::MakeFromTemplate("match/Ships").Get<GameplayShipsController>();
    ShipPathsSystem& paths = *Engine::MakeFromTemplate("environments/archipelago/ShipPaths").Get<ShipPathsSystem>();
    Gamemode mode;
    std::string told;
    Engine::Subscriptions subscriptions;

    ShipTest() {
        mode.matchDuration = 100;
        mode.numberOfShips = 3;
        mode.shipNumberOfParts = 4;
        mode.shipRespawnCooldown = 10;
        mode.shipMaxHealthMultiplier = 2;
        mode.shipMaxHealthConstant = 5;
        // Subscribed before Start, so that the objective chosen during initialization is recorded
        // too.
        subscriptions += ships.OnObjectiveChanged.Subscribe(
            [this](ShipObjectiveComponent* objective) { told += objective ? objective->Name() + ", " : "none, "; });
    }
    void Start(const std::string& gamemode, std::vector<std::string> liveEvents = {}) {
        ships.Initialize({.gamemodeKey = gamemode,
                          .gamemode = mode,
                          .paths = paths,
                          .partMaxHealth = 10,
                          .liveEvents = std::move(liveEvents)});
    }
    // Not for ships that have disappeared in a payload match, whose entries become null, nor for
    // deathmatches, where the list is empty.
    Ship& At(int index) { return *ships.ActiveShips()[size_t(index)]; }
    static void Hit(Ship& ship, int part, float amount = 1000) {
        const DamageSource source{3};
        ship.ShipParts()[size_t(part)]->healthComponent->Damage(&source, amount);
    }
    // Works down from the highest part: with four alive it hits 3, 2, 1 and 0. The parts alive
    // must therefore be the lowest ones, or the loop would keep hitting a wreck.
    static void Destroy(Ship& ship) {
        while (ship.AlivePartCount() > 0) Hit(ship, ship.AlivePartCount() - 1);
    }
};

}  // namespace

TEST_F(ShipTest, IsDestroyedWithItsLastPart) {
    mode.numberOfShips = 2;
    mode.shipNumberOfParts = 5;
    Start("payload");
    Ship& ship = At(0);
    // 10 * 2 + 5, from partMaxHealth, the multiplier and the constant.
    EXPECT_EQ(ship.ShipParts()[0]->healthComponent->maxHealth, 25);
    // Target ids are the ship's id times 100, plus the part's number counted from 1. Ship 1 is 100
    // and its fifth part 105.
    EXPECT_EQ(TargetableComponent::Find(105), ship.Parts()[4].Get());
    EXPECT_FALSE(TargetableComponent::Find(106));  // With five parts, the sixth one isn't used.
    EXPECT_FALSE(At(2).Owner().ActiveSelf());
    EXPECT_EQ(At(2).AlivePartCount(), 0);

    std::string events;
    subscriptions += ship.OnPartDestroyed.Subscribe([&](const DamageSource*) { events += "part "; });
    subscriptions += ship.OnHalfPartsDestroyed.Subscribe([&](int id) { events += "half" + std::to_string(id) + " "; });
    subscriptions += ships.OnDestroyed.Subscribe(
        [&](const DamageSource* source, const std::string& name, const std::string& label, Team team) {
            events += name + label + std::to_string(int(team)) + " by " + std::to_string(source->jetIndex);
        });
    // Part 2 is hit twice but reported once. The third loss passes half of the five parts, and
    // from then on each further loss reports it again. The ship's own event comes last and names
    // the jet of the final hit.
    for (int part : {4, 2, 2, 0, 1, 3}) Hit(ship, part);
    EXPECT_FALSE(ship.ShipParts()[4]->Get<Engine::Collider>()->Enabled()) << "bullets pass through wrecks";
    EXPECT_EQ(events, "part part part half1 part half1 part half1 shipCargoPlaneA2 by 3");
    EXPECT_FALSE(TargetableComponent::Find(100));
    EXPECT_FALSE(ship.Get<Engine::Collider>()->Enabled()) << "jets can't collide with a hull that is sinking";
    // The wreck stays for 8 seconds, then its entry becomes null. Hiding the visuals afterwards
    // has to cope with that.
    arena.world.RunFor(7.9);
    EXPECT_TRUE(ships.ActiveShips()[0]);
    arena.world.RunFor(0.2);
    EXPECT_FALSE(ships.ActiveShips()[0]);
    ships.SetVisualsActive(false);
}

// Three ships form a wave, and the next three appear 10 seconds, or 400 ticks, after the last of
// them is destroyed. Losing only two starts nothing.
TEST_F(ShipTest, AppearsInWaves) {
    Start("skirmish");
    arena.Tick(100);
    Destroy(At(0));
    Destroy(At(1));
    arena.Tick(100);
    EXPECT_FALSE(At(0).Owner().ActiveSelf());
    Destroy(At(2));
    const int end = NetTime::Now().tick;
    EXPECT_EQ(ships.SkirmishShipWaveCount(), 1);
    EXPECT_EQ(ships.WaveOfLastShip(), 1);
    arena.Tick(399);
    EXPECT_FALSE(At(3).Owner().ActiveSelf());
    arena.Tick(2);
    EXPECT_TRUE(At(3).Owner().ActiveSelf() && At(4).Owner().ActiveSelf() && At(5).Owner().ActiveSelf());
    EXPECT_EQ(At(3).AlivePartCount(), 4);
    EXPECT_LT(Distance(At(3).Owner().Position(), paths.GetPath("skirmish", 3)->GetPoint(0)), 10);
    EXPECT_LE(NetTime::Now().tick, end + 401);

    Destroy(At(3));
    EXPECT_EQ(ships.WaveOfLastShip(), 2);
    for (int i : {4, 5}) Destroy(At(i));
    // The third wave uses the first three ships again, so their health, colliders and targets must
    // be restored. At(0) has id 4 in a skirmish, hence target 401.
    arena.Tick(401);
    EXPECT_EQ(At(0).ShipParts()[0]->healthComponent->health, 25);
    EXPECT_TRUE(At(0).ShipParts()[0]->Get<Engine::Collider>()->Enabled());
    EXPECT_TRUE(At(0).Get<Engine::Collider>()->Enabled());
    EXPECT_TRUE(TargetableComponent::Find(401));
    EXPECT_EQ(told, "Airship 1, none, Airship 3, none, Airship 1, ");
}

// With six ships and no cooldown, the next wave needs the ships that were destroyed a moment ago.
// Their disappearance must not switch them off again.
TEST_F(ShipTest, StaysActiveIfItsNextWaveStartsImmediately) {
    mode.shipRespawnCooldown = 0;
    mode.numberOfShips = 6;
    Start("skirmish");
    for (int i = 0; i < 6; ++i) Destroy(At(i));
    arena.world.RunFor(1);
    EXPECT_TRUE(At(0).Owner().ActiveSelf());
    EXPECT_EQ(At(0).AlivePartCount(), 4);
}

TEST_F(ShipTest, TravelsAlongItsPathOnce) {
    mode.matchDuration = 1;
    Start("payload");
    const Path& path = *paths.GetPath("payload", 1);
    EXPECT_EQ(At(1).Owner().Position(), path.GetPoint(0));
    const int start = NetTime::Now().tick;
    arena.Tick(20);
    // The path takes the whole match, here 1 second or 40 ticks, so the tick gives the fraction
    // travelled.
    const float way = float(NetTime::Now().tick) / 40;
    EXPECT_GT(way, 0.4f);
    EXPECT_EQ(At(1).Owner().Position(), path.GetPoint(way));
    EXPECT_GT(Dot(At(1).Owner().Forward(), path.GetPoint(way + 0.01f) - path.GetPoint(way)), 0);
    // Ends at tick 80 whatever the start was, well past the end of the path. The ship stays on the
    // last vertex.
    arena.Tick(60 - start);
    EXPECT_EQ(At(1).Owner().Position(), path.Vertices().back());
    EXPECT_FALSE(At(1).followPath->Enabled());
}

TEST_F(ShipTest, IsInactiveInDeathmatches) {
    Start("deathmatch");
    EXPECT_THAT(ships.ActiveShips(), IsEmpty());
    EXPECT_EQ(told, "none, ");
}

TEST_F(ShipTest, AllButBattleshipsAreUfosDuringTheirEvent) {
    Start("skirmish", {"Ufo"});
    std::vector<int> ufos;
    for (auto& ship : ships.SkirmishShips()) {
        if (ship->IsUfo()) ufos.push_back(ship->Id());
    }
    EXPECT_THAT(ufos, ElementsAre(4, 6, 7, 9));  // The others are battleships.
}

TEST_F(ShipTest, HitsOnItsHullDamageTheNearestRemainingPart) {
    Start("payload");
    Ship& ship = At(0);
    auto partAt = [&](Engine::Vector3 place) {
        HealthComponent* health = ship.Get<CollisionReference>()->HealthAt(ship.Owner().TransformPoint(place));
        return health ? health->Get<ShipPart>()->Index() : -1;
    };
    auto placeOf = [&](int part) { return ship.ShipParts()[size_t(part)]->Owner().LocalPosition(); };
    // Moving a part's place a little towards the ship's centre must still find the same part.
    for (int part : {0, 3}) EXPECT_EQ(partAt(placeOf(part) * 0.9f), part);
    EXPECT_LT(partAt(placeOf(3) + Engine::Vector3{0, 0, -1000}), 4) << "unused parts can't be hit";
    Hit(ship, 3);
    EXPECT_NE(partAt(placeOf(3)), 3);

    const float before = ship.ShipParts()[size_t(partAt({}))]->healthComponent->health;
    arena.FireMissile("missile_default", ship.Owner().TransformPoint({0, 300, 0}), {0, -1, 0}, nullptr);
    arena.Tick(100);
    float least = before;
    for (auto& part : ship.ShipParts()) least = std::min(least, part->healthComponent->health);
    EXPECT_LT(least, before);
}

TEST_F(ShipTest, SaucersHaveARoundHullWhosePartsCanAllBeHit) {
    Start("skirmish", {"Ufo"});
    Ship& saucer = At(0);
    arena.Tick();
    auto& physics = Engine::Physics::Of(arena.world);
    auto blocked = [&](Engine::Vector3 from, Engine::Vector3 to) {
        return physics.Blocked(saucer.Owner().TransformPoint(from), saucer.Owner().TransformPoint(to),
                               MaskOfLayers({Layer::Plane}));
    };
    // Goes around the saucer in steps of half a radian with vertical lines. They hit the hull at a
    // distance of 65 and miss it at 80.
    for (float turn = 0; turn < 6; turn += 0.5f) {
        const Engine::Vector3 out{std::sin(turn), 0, std::cos(turn)};
        EXPECT_TRUE(blocked(out * 65 + Engine::Vector3{0, -50, 0}, out * 65 + Engine::Vector3{0, 50, 0})) << turn;
        EXPECT_FALSE(blocked(out * 80 + Engine::Vector3{0, -50, 0}, out * 80 + Engine::Vector3{0, 50, 0})) << turn;
    }
    for (int part = 0; part < 4; ++part) {
        const Engine::Vector3 above = saucer.ShipParts()[size_t(part)]->Owner().Position() + Engine::Vector3{0, 100, 0};
        Engine::RayHit hit;
        // The first thing below each part's position must be that part, not the hull or a
        // neighbour.
        ASSERT_TRUE(physics.Raycast(above, {0, -1, 0}, 200, MaskOfLayers({Layer::Plane}), hit));
        EXPECT_EQ(hit.collider->Get<ShipPart>(), saucer.ShipParts()[size_t(part)].Get());
    }
}

TEST_F(ShipTest, SendsItsDamageToThePlayers) {
    Start("skirmish");
    ships.EnabledServerSystems(arena.network.router);
    arena.Tick();
    Hit(At(1), 2, 4);
    // At(1) is ship 5, and the message carries the part, the source and the amount.
    const std::string expected(Datagram::Of("ship#5/damagePart", ShipDamagePartArgs{2, DamageSource{3}, 4}));
    ASSERT_EQ(arena.network.transport.sent.size(), 1u);
    EXPECT_EQ(arena.network.transport.sent[0].first, expected);
}

TEST_F(ShipTest, DamageIsShownWithTheSameDelayAsTheShip) {
    Start("skirmish");
    ships.EnabledClientSystems();
    arena.Tick(10);
    auto receive = [&](int part, float amount) {
        arena.network.transport.Receive(
            Datagram::Of("ship#4/damagePart", ShipDamagePartArgs{part, DamageSource{3}, amount}));
    };
    receive(0, 5);
    receive(0, 7);
    // Parts that don't exist are ignored. The two valid hits are applied on the 16th tick: 25 - 5
    // - 7 = 13.
    receive(99, 7);
    receive(-1, 7);
    auto& health = *At(0).ShipParts()[0]->healthComponent;
    arena.Tick(15);
    EXPECT_EQ(health.health, 25);
    arena.Tick();
    EXPECT_EQ(health.health, 13);

    // The server's ship has returned and was hit again before the player's game shows it.
    for (int i : {0, 1, 2}) Destroy(At(i));
    arena.Tick(401);
    for (int i : {3, 4, 5}) Destroy(At(i));
    // The ship returns 400 ticks after the second wave, so this hit arrives about 5 ticks early
    // and its delay ends after the return. It must wait and then reduce the restored health: 25 -
    // 6 = 19.
    arena.Tick(395);
    receive(0, 6);
    arena.Tick(20);
    EXPECT_EQ(health.health, 19);
}
