/*
 * Checks which enemy the aim assistance picks for missiles and where it points the gun. The
 * fixture puts bare targets around a motionless jet, ticks the arena and reads the results from
 * the jet's input buffer, where the assistance writes its target and its shots. Positions stay
 * fixed between ticks unless a test moves something, so angles and sight lines can be worked out
 * by hand.
 */
#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "match/jets/Arena.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/weapons/AutoShootSystem.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::Vector3;

/// A jet that hovers at 1000 m and looks north. Its aim cones have 12° for the gun and 25° for missiles.
struct AimAssistTest : testing::Test {
    Arena arena;
    JetSystemsController& jet = arena.AddJet();
    AutoShootSystem& assist = *jet.Get<AutoShootSystem>();
    TargetComponent& aim = *jet.Get<TargetComponent>();
    InputComponent::Snapshot& controls = jet.Get<InputComponent>()->buffer;

    AimAssistTest() {
        // Without physics the jet stays where it is, and the angles to the targets don't change.
        jet.Get<PhysicsSystem>()->SetEnabled(false);
        assist.SetEnabled(true);
    }
    // Places a target relative to the jet. The entity is inactive until its id, team, velocity and
    // position are set, so that nothing finds it half finished.
    TargetableComponent& AddTarget(int id, Vector3 place, Team team = Team::TeamId2, Vector3 velocity = {}) {
        Entity& entity = Entity::Create("Target");
        entity.SetActive(false);
        auto& target = entity.Add<TargetableComponent>();
        target.id = id;
        entity.Add<TeamComponent>().team = team;
        entity.Add<PhysicsComponent>().velocity = velocity;
        entity.SetPosition(jet.Owner().Position() + place);
        entity.SetActive(true);
        return target;
    }
};

TEST_F(AimAssistTest, MissilesTargetTheBestAlignedVisibleEnemy) {
    AddTarget(20, {0, 0, 300}, Team::TeamId1);
    // This target is about 11° off the axis and so within the missile cone. The one before is
    // straight ahead but belongs to the jet's own team.
    AddTarget(21, {200, 0, 1000});
    arena.Tick();
    EXPECT_EQ(controls.targetId, 21);
    // At about 3° this would be the best visible target, but it is immune to locks. The next one,
    // at about 6°, therefore wins over the first.
    AddTarget(22, {50, 0, 1000}).lockImmune = true;
    auto& better = AddTarget(23, {100, 0, 1000});
    auto& hidden = AddTarget(24, {0, 0, 1000});
    auto& wall = Entity::Create("Wall");
    wall.SetPosition({0, 1000, 500});
    wall.Add<Engine::BoxCollider>().SetSize({10, 10, 10});
    arena.Tick(10);
    EXPECT_EQ(aim.NextTarget(), &better);
    EXPECT_EQ(controls.targetId, 21);  // The target changes only after a while.
    arena.Tick(Clock::ToTicks(1));
    EXPECT_EQ(controls.targetId, 23);

    // The wall now stands halfway to target 23 and frees the view of target 24. A target that is
    // out of sight is replaced at once, without the wait above.
    wall.SetPosition({50, 1000, 500});
    arena.Tick();
    EXPECT_EQ(controls.targetId, 24);  // The other enemy isn't visible.
    // At 45° the target leaves the cone.
    hidden.Owner().SetPosition({1000, 1000, 1000});
    wall.SetPosition({0, 2000, 0});
    arena.Tick();
    EXPECT_EQ(controls.targetId, 23);
    EXPECT_EQ(assist.VisibleTargets().size(), 4u);
}

TEST_F(AimAssistTest, TheGunAimsAheadOfMovingTargets) {
    const Vector3 velocity{90, 0, 0};
    auto& target = AddTarget(20, {0, 0, 600}, Team::TeamId2, velocity);
    aim.machineGunAutoShoot = true;
    arena.Tick();
    const Vector3 lead = assist.GetLeadingPosition(target), way = lead - jet.Owner().Position();
    // Bullets fly at 900 m/s, so they need about 0.67 s for this way. The target moves about 60 m
    // meanwhile, which is how far the aim has to lead.
    const float flight = Length(way) / 900;
    EXPECT_LT(Distance(lead, target.Position() + velocity * flight), 1);
    EXPECT_TRUE(controls.shooting);
    EXPECT_GT(controls.targetPosition.x, 10);
    EXPECT_LE(controls.targetPosition.x, lead.x);

    target.physicsComponent->velocity = {1000, 0, 0};  // The target is faster than bullets, so they can't reach it.
    EXPECT_EQ(assist.GetLeadingPosition(target), target.Position());

    target.Owner().SetPosition({0, 1000, 950});
    target.physicsComponent->velocity = {};
    EXPECT_FALSE(assist.CanShootMachineGun(target));
    arena.Tick();
    EXPECT_FALSE(controls.shooting);
    // At 45° the target is far outside the gun's cone, so the gun points straight ahead again.
    target.Owner().SetPosition({300, 1000, 300});
    arena.Tick();
    EXPECT_EQ(controls.targetPosition, (Vector3{0, 1000, 10000}));
}

}  // namespace Stratolance::Match
