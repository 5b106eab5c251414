/*
 * Tests which target a jet selects, how long it must keep the target for a lock, and what makes it
 * lose the target again. The jet hovers in place and its input asks for one target id, while the
 * tests put targets at positions relative to the jet. Ticking the arena runs the selection, and
 * the result is read from the TargetComponent. Clouds are built by hand as grids of bits, so that
 * single lines of sight can be blocked. Durations are counted in ticks, 40 to a second.
 */
#include <gtest/gtest.h>

#include "data/game/GameUtils.h"
#include "engine/physics/Collider.h"
#include "match/jets/Arena.h"
#include "match/jets/sync/EchoSystem.h"
#include "match/jets/targeting/JetTargetSystem.h"
#include "match/jets/targeting/JetTargetableSystem.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::Vector3;

struct TargetingTest : testing::Test {
    Arena arena;
    JetSystemsController& jet = arena.AddJet();
    TargetComponent& aim = *jet.Get<TargetComponent>();
    InputComponent& input = *jet.Get<InputComponent>();

    TargetingTest() {
        jet.Get<PhysicsSystem>()->SetEnabled(false);  // Without physics, the jet hovers.
        // AddTarget uses the same id by default, so its targets are the ones that the input asks
        // for.
        input.buffer.targetId = 100;
    }
    TargetableComponent& AddTarget(Vector3 place, int id = 100) {
        Entity& entity = Entity::Create("Target");
        // The entity stays inactive until its id and position are set, so that no system meets a
        // half-finished target.
        entity.SetActive(false);
        auto& target = entity.Add<TargetableComponent>();
        target.id = id;
        entity.SetPosition(jet.Owner().Position() + place);
        entity.SetActive(true);
        return target;
    }
    /// Returns true if the jet selects a target at this position.
    bool Holds(Vector3 place) {
        auto& target = AddTarget(place);
        // A new target is selected in the seventh tick, so eight are enough. The eight ticks after
        // its removal let the jet forget it before the next call.
        arena.Tick(8);
        const bool held = aim.CurrentTarget() == &target;
        target.Owner().DestroyNow();
        arena.Tick(8);
        return held;
    }
};

TEST_F(TargetingTest, SelectsTargetsInItsConeAndRange) {
    const float range = aim.maxTargetDistance;
    EXPECT_TRUE(Holds({0, 0, range - 1}));
    EXPECT_FALSE(Holds({0, 0, range + 1}));
    // This position lies about 17 degrees off the nose, and the next one lies 45 degrees off.
    EXPECT_TRUE(Holds({300, 0, 1000}));
    EXPECT_FALSE(Holds({1000, 0, 1000}));
    EXPECT_FALSE(Holds({0, 0, -100}));
    // A target in the same place has no direction that could be compared with the nose.
    EXPECT_FALSE(Holds({0, 0, 0}));
}

TEST_F(TargetingTest, PlayersKeepTheTargetThatTheySee) {
    JetSystemsController& other = arena.AddJet(Team::TeamId2, jet.Owner().Position() + Vector3{0, 0, 500});
    other.Get<PhysicsSystem>()->SetEnabled(false);
    other.Get<EchoSystem>()->SetEnabled(true);
    input.buffer.targetId = other.Get<TargetableComponent>()->id;
    // This is enough time to select the other jet, and more than the 28 ticks by which players see
    // it late.
    arena.Tick(40);
    // The jet is behind the player now, but players see it where it was 28 ticks ago.
    other.Owner().SetPosition(jet.Owner().Position() - Vector3{0, 0, 500});
    jet.Get<MachineGunComponent>()->echo = true;
    // After 20 ticks, the position from 28 ticks ago is still the one in front. After 40 ticks it
    // is the one behind the player, and the target is lost.
    arena.Tick(20);
    EXPECT_TRUE(aim.CurrentTarget());
    arena.Tick(20);
    EXPECT_FALSE(aim.CurrentTarget());

    other.Owner().SetPosition(jet.Owner().Position() + Vector3{0, 0, 500});
    jet.Get<MachineGunComponent>()->echo = false;  // A bot has taken over.
    // Without the echo, the current position counts. Two ticks are enough then, whereas a player
    // would see the move only after 28.
    arena.Tick(2);
    EXPECT_TRUE(aim.CurrentTarget());
}

TEST_F(TargetingTest, LocksAfterSelectingATargetLongEnough) {
    auto& target = AddTarget({0, 0, 500});
    auto& other = AddTarget({10, 0, 500}, 101);
    int locks = 0;
    auto subscription = target.OnTargetLockAdded.Subscribe([&] { ++locks; });
    aim.timeToLock = 1;
    arena.Tick(7 + 40);  // The target is selected in the seventh tick.
    EXPECT_FALSE(aim.HasLock());
    // The target was selected in the seventh tick and the lock time is 40 ticks. The lock comes
    // with the tick after that, the 48th.
    arena.Tick();
    EXPECT_TRUE(aim.HasLock());
    EXPECT_TRUE(target.HasLock());

    input.buffer.targetId = 101;
    arena.Tick(8);
    // Eight ticks are too few for aim to have a lock again, yet the new target already reports
    // one. The two HasLock methods therefore don't have to agree.
    EXPECT_TRUE(other.HasLock());
    EXPECT_FALSE(target.HasLock() || aim.HasLock());
    EXPECT_EQ(locks, 1);
}

TEST_F(TargetingTest, DestroyedJetsHaveNoTarget) {
    auto& target = AddTarget({0, 0, 500});
    aim.timeToLock = 0.5f;
    // Selecting takes 7 ticks and locking 0.5 * 40 = 20, which leaves a few to spare.
    arena.Tick(30);
    EXPECT_TRUE(aim.HasLock());
    jet.healthComponent->Damage(nullptr, 1e6f);
    arena.Tick();
    EXPECT_FALSE(target.HasLock() || aim.HasLock());
}

TEST_F(TargetingTest, JammersRemoveTheTargetForAWhile) {
    AddTarget({0, 0, 500});
    std::vector<bool> changes;
    auto subscription = aim.OnJammedStateChanged.Subscribe([&](bool jammed) { changes.push_back(jammed); });
    arena.Tick(10);
    jet.Get<JetTargetSystem>()->SetJammed();
    // The jammer works for about ten seconds: after 395 ticks there is still no target, and after
    // 405 it is back.
    arena.Tick(395);
    EXPECT_EQ(aim.CurrentTarget(), nullptr);
    arena.Tick(10);
    EXPECT_NE(aim.CurrentTarget(), nullptr);
    EXPECT_EQ(changes, (std::vector{true, false}));
}

TEST_F(TargetingTest, GroundAndCloudsHideTargets) {
    auto& target = AddTarget({0, 0, 1000});
    Entity& hill = Entity::Create("Hill");
    hill.SetPosition(jet.Owner().Position() + Vector3{0, 0, 500});
    // The box stands halfway to the target, right on the line of sight.
    hill.Add<Engine::BoxCollider>().SetSize({100, 100, 100});
    arena.Tick(8);
    EXPECT_EQ(aim.CurrentTarget(), nullptr);
    hill.SetLayer(int(Layer::Plane));  // Other jets don't hide a target.
    arena.Tick();
    EXPECT_EQ(aim.CurrentTarget(), &target);

    target.insideCloud = true;
    target.insideCloudDeltaTimeInSeconds = 1.4f;
    arena.Tick();
    EXPECT_EQ(aim.CurrentTarget(), &target);  // The target entered the cloud less than 1.5 seconds ago.
    target.insideCloudDeltaTimeInSeconds = 1.6f;
    arena.Tick();
    EXPECT_EQ(aim.CurrentTarget(), nullptr);
}

/// Adds a cloud of 100 × 50 × 100 m, about 600 m ahead of the position and a little to the right. The air around it is
/// clear.
static void AddCloud(Vector3 from) {
    auto& clouds = Entity::Create("Clouds").Add<CloudComponent>();
    // The second vector reaches from the centre to the sides, so the whole volume measures 400 ×
    // 200 × 400 m and each of its 4 × 4 × 4 boxes measures 100 × 50 × 100 m.
    clouds.cloudHitMapBounds = {from + Vector3{0, 0, 600}, {200, 100, 200}};
    clouds.textureSize = {4, 4, 4};
    std::vector<uint8_t> bits(8);
    // This is the box at (2, 2, 2), with the index 2 + 4 * 10 = 42, so it is bit 2 of byte 5.
    // Relative to the given position, it covers x from 0 to 100, y from 0 to 50 and z from 600 to
    // 700.
    const int index = 2 + 4 * (2 + 4 * 2);
    bits[index / 8] = uint8_t(1 << index % 8);
    clouds.cloudHitMapStorage = std::make_shared<std::vector<uint8_t>>(bits);
}

TEST_F(TargetingTest, ATargetBehindACloudIsLostImmediately) {
    AddCloud(jet.Owner().Position());
    auto& target = AddTarget({0, 0, 1200});
    arena.Tick(8);
    struct Case {
        Vector3 place;
        bool isSeen;
    };
    // What matters is where the line of sight crosses the cloud's depth. The line to (100, 50,
    // 1200) enters at (50, 25, 600) and is blocked, while the line to (260, 50, 1200) passes
    // beside the cloud at x = 130. The target at z = 590 is still in front of the cloud.
    for (auto [place, isSeen] : {Case{{-10, -10, 1200}, true},
                                 {{100, 50, 1200}, false},
                                 {{100, -50, 1200}, true},
                                 {{-100, 50, 1200}, true},
                                 {{60, 30, 590}, true},
                                 {{260, 50, 1200}, true},
                                 {{150, 70, 1300}, false}}) {
        target.Owner().SetPosition(jet.Owner().Position() + place);
        arena.Tick(2);
        EXPECT_EQ(aim.CurrentTarget() == &target, isSeen) << place.x << " " << place.y;
    }
}

TEST_F(TargetingTest, CloudsAreStoredAsAGridOfBoxes) {
    auto& clouds = Entity::Create("Clouds").Add<CloudComponent>();
    // The volume reaches 100 m from its centre in each direction. With 4 × 3 × 2 boxes, the one at
    // (3, 1, 1) covers x from 50 to 100, y from about -33 to 33 and z from 0 to 100.
    clouds.cloudHitMapBounds = {jet.Owner().Position(), {100, 100, 100}};
    clouds.textureSize = {4, 3, 2};
    std::vector<uint8_t> bits(3);
    const int index = 3 + 4 * (1 + 3 * 1);  // This is the bit of the box at (3, 1, 1).
    // The index is 3 + 4 * 4 = 19, which is bit 3 of byte 2.
    bits[index / 8] = uint8_t(1 << index % 8);
    clouds.cloudHitMapStorage = std::make_shared<std::vector<uint8_t>>(bits);
    auto inside = [&](Vector3 place) { return clouds.Contains(jet.Owner().Position() + place); };
    EXPECT_EQ(inside({60, 0, 50}), true);
    EXPECT_EQ(inside({100, 30, 100}), true);  // The last box reaches up to the border.
    EXPECT_EQ(inside({40, 0, 50}), false);
    EXPECT_EQ(inside({60, 0, -1}), false);
    // Outside the volume the grid has no information, so the answer is empty and not false.
    EXPECT_EQ(inside({101, 0, 50}), std::nullopt);

    jet.Owner().SetPosition(jet.Owner().Position() + Vector3{60, 0, 50});
    arena.Tick(42);  // The first tick finds the clouds, the second one detects that the jet is inside.
    // After those two ticks, 40 remain, which make up the one second.
    EXPECT_NEAR(jet.Get<TargetableComponent>()->insideCloudDeltaTimeInSeconds, 1, 0.001f);
}

}  // namespace Stratolance::Match
