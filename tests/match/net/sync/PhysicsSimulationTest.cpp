/*
 * Checks the simulation that moves a single body by a given time, along with the broad raycast and
 * the vector conversions. Each simulation test starts with a sphere of radius 0.5 at the origin of
 * a fresh world, sets its velocity and compares position and velocity after the steps. No test
 * runs the world itself, so the body moves through Simulate alone.
 */
#include "match/net/sync/PhysicsSimulation.h"

#include <gtest/gtest.h>

#include "match/net/sync/VectorExt.h"

using namespace SyncKit;
using Engine::Vector2;

namespace {
struct PhysicsSimulationTest : testing::Test {
    Engine::World world;
    // Must come after the world, as members are initialized in this order and the entity is
    // created in that world.
    Engine::RigidBody& body = MakeBody({});

    static Engine::RigidBody& MakeBody(Vector3 position) {
        Engine::Entity& entity = Engine::Entity::Create("Body");
        entity.SetPosition(position);
        auto& body = entity.Add<Engine::RigidBody>();
        entity.Add<Engine::SphereCollider>().SetRadius(0.5f);
        return body;
    }
    /// Adds a floor whose surface lies this far below the body.
    static void MakeFloor(float gap) {
        Engine::Entity& floor = Engine::Entity::Create("Floor");
        // The box is 1 high, so its top is at -0.5 - gap, and the sphere at the origin reaches
        // down to -0.5.
        floor.SetPosition({0, -1 - gap, 0});
        floor.Add<Engine::BoxCollider>().SetSize({100, 1, 100});
    }
    void ExpectBody(Vector3 position, Vector3 velocity) {
        EXPECT_LT(Engine::Distance(body.Owner().Position(), position), 0.005f) << body.Owner().Position().y;
        EXPECT_LT(Engine::Distance(body.Velocity(), velocity), 0.005f) << body.Velocity().y;
    }
};
}  // namespace

TEST_F(PhysicsSimulationTest, BodiesFallAndTurn) {
    body.SetVelocity({1, 0, 0});
    body.SetAngularVelocity({0, Engine::Pi, 0});
    // Ten steps make 0.5 seconds: a fall of 9.81 / 2 * 0.25 = 1.226 and a turn of half of Pi, 90
    // degrees. Moving each step by its final velocity would add about 0.12 to the fall, far beyond
    // the tolerance.
    for (int i = 0; i < 10; ++i) PhysicsSimulation::Simulate(body, 0.05f);
    ExpectBody({0.5f, -0.5f * 9.81f * 0.25f, 0}, {1, -9.81f * 0.5f, 0});
    EXPECT_LT(Engine::Angle(body.Owner().Rotation(), Engine::Quaternion::Euler(0, 90, 0)), 0.1f);

    body.SetKinematic(true);
    const Vector3 before = body.Owner().Position();
    PhysicsSimulation::Simulate(body);
    EXPECT_EQ(body.Owner().Position(), before);
}

TEST_F(PhysicsSimulationTest, BodiesSlideAlongObstacles) {
    MakeFloor(0.5f);
    body.SetUsesGravity(false);
    body.SetVelocity({0, -10, 0});
    // Without the floor the body would move by 10. It stops after the gap of 0.5 and loses its
    // downward velocity.
    PhysicsSimulation::Simulate(body, 1);
    ExpectBody({0, -0.5f, 0}, {});
    body.SetVelocity({10, -0.1f, 0});
    // The body now rests on the floor: just the part of the velocity that points into it is
    // removed, and the slide along x goes on.
    PhysicsSimulation::Simulate(body, 0.1f);
    EXPECT_NEAR(body.Velocity().y, 0, 0.01f);
    EXPECT_NEAR(body.Velocity().x, 10, 0.1f);
}

TEST_F(PhysicsSimulationTest, FrozenAxesKeepTheirPositionAndVelocity) {
    body.SetFrozen(Engine::FreezePositionY | Engine::FreezeRotationY);
    body.SetVelocity({1, 2, 3});
    body.SetAngularVelocity({0, 1, 0});
    PhysicsSimulation::Simulate(body, 1);
    // The frozen axis doesn't move, but its velocity of 2 is kept rather than set to zero.
    ExpectBody({1, 0, 3}, {1, 2, 3});
    EXPECT_EQ(body.Owner().Rotation(), Engine::Quaternion());
}

TEST_F(PhysicsSimulationTest, ABroadRaycastFindsObjectsBesideTheLine) {
    Engine::RayHit hit;
    EXPECT_TRUE(PhysicsUtils::BroadRaycast({0, 0, -5}, {0, 0, 10}, 1, Engine::AllLayers, hit));
    // From -5 to the surface at -0.5 it is 4.5. The radius of the ray doesn't shorten this
    // distance.
    EXPECT_NEAR(hit.distance, 4.5f, 0.01f);
    // The sphere's surface is 1.2 - 0.5 = 0.7 away from the line, so a radius of 1 reaches it and
    // one of 0.5 doesn't.
    EXPECT_TRUE(PhysicsUtils::BroadRaycast({1.2f, 0, -5}, {0, 0, 10}, 1, Engine::AllLayers, hit));
    EXPECT_FALSE(PhysicsUtils::BroadRaycast({1.2f, 0, -5}, {0, 0, 10}, 0.5f, Engine::AllLayers, hit));
    EXPECT_FALSE(PhysicsUtils::BroadRaycast({0, 0, -5}, {0, 0, 10}, 1, Engine::MaskOf(5), hit));
}

TEST(VectorExt, ConvertsDirectionsToPointsAndBack) {
    const Vector2 turned = Vector2Ext::Rotate({1, 0}, 90);
    EXPECT_NEAR(turned.x, 0, 1e-6f);
    EXPECT_NEAR(turned.y, 1, 1e-6f);
    // The zero point has no direction of its own and gives a vector along y, with the sign of the
    // second argument.
    EXPECT_EQ(Vector3Ext::NonNormalizedVector2ToNormalizedVector3({}, -1, 1), (Vector3{0, -1, 0}));
    const Vector3 direction = Normalized(Vector3{1, 2, -3});
    const Vector2 point = Vector3Ext::NormalizedVector3ToNonNormalizedVector2(direction, 0, 1);
    // Takes the same last two arguments as the conversion above, which it has to reverse.
    const Vector3 back = Vector3Ext::NonNormalizedVector2ToNormalizedVector3(point, 0, 1);
    EXPECT_LT(Engine::Distance(back, direction), 1e-5f);
}
