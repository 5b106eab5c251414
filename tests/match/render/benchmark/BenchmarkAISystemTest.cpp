/*
 * Moves a jet by hand to places on the pilot's course and reads the steering that the pilot writes
 * into the input buffer. Reaching a waypoint selects the next one, and after the fourth the course
 * starts again at 0.
 */
#include "match/render/benchmark/BenchmarkAISystem.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Stratolance::Match;

TEST(BenchmarkAISystem, SteersFromWaypointToWaypoint) {
    Engine::World world;
    Engine::Entity::Create("Camera").Add<Engine::Camera>();
    Engine::Entity& jet = Engine::Entity::Create("Jet");
    auto& input = jet.Add<InputComponent>();
    auto& pilot = jet.Add<BenchmarkAISystem>();
    pilot.Setup();

    jet.SetPosition({-4000, 1215, -5000});
    world.RunFrame(0.02);
    EXPECT_EQ(pilot.CurrentWaypoint(), 0);
    EXPECT_TRUE(input.buffer.steerActive);
    EXPECT_NEAR(input.buffer.steerDirection.x, 0, 1e-4f);  // The waypoint is straight ahead.

    for (Engine::Vector3 place : {Engine::Vector3{-4000, 1215, -1400}, {0, 1215, 2600}, {4000, 1215, -1400}}) {
        jet.SetPosition(place);
        world.RunFrame(0.02);
        EXPECT_EQ(input.buffer.steerDirection, Engine::Vector2{});  // The jet has reached the waypoint.
    }
    EXPECT_EQ(pilot.CurrentWaypoint(), 3);
    // The frame in which a waypoint is reached leaves the steering at zero, so it takes another
    // one to see the turn towards waypoint 3.
    world.RunFrame(0.02);
    EXPECT_LT(input.buffer.steerDirection.x, 0);  // The last waypoint is to the left.
    jet.SetPosition({0, 1215, -5400});
    world.RunFrame(0.02);
    EXPECT_EQ(pilot.CurrentWaypoint(), 0);
}
