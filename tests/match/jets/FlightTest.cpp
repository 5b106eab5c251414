/*
 * Checks the flight model, first through its static curves and then with a jet in an arena. Some
 * tests call ProcessInput directly to run single steps with exact input, others fill the input
 * buffer and let the arena tick, so that the control scheme takes part as well. State carries over
 * between the steps of a test, so their order matters. Expected times assume 40 ticks per second.
 */
#include <gtest/gtest.h>

#include "data/aircraft/AircraftData.h"
#include "match/jets/Arena.h"
#include "match/jets/flight/DroneMoveSystem.h"
#include "match/jets/flight/MoveSystems.h"

namespace Stratolance::Match {

using Engine::Vector3;

TEST(FlightModel, FollowsItsLiftAndDragCurves) {
    EXPECT_NEAR(PhysicsSystem::BaseDrag(), GameUtils::BaseDrag, 1e-6);
    EXPECT_EQ(PhysicsSystem::GetDrag({}, false), 0.1f);
    // The expected value is 0.5 + 4.5 = 5 for a flow at 90 degrees to the nose.
    EXPECT_NEAR(PhysicsSystem::GetDrag({1, 0, 0}, true), 0.5f + 0.1f * 90 / 2, 1e-4);

    // The lift curve has no jumps where its pieces meet.
    struct {
        // The pairs around 25 and 30 degrees lie on both sides of a joint and expect the same
        // lift. Positive angles give negative lift.
        float angle, lift;
    } const lifts[] = {{0, 0}, {-6, 0.7362f}, {24.999f, -2}, {25, -2}, {29.999f, -1.2689f}, {30, -1.2689f}, {90, 0}};
    for (auto [angle, lift] : lifts) {
        EXPECT_NEAR(PhysicsSystem::GetLift(angle), lift, 0.01f) << angle;
        EXPECT_EQ(PhysicsSystem::GetLift(-angle), -PhysicsSystem::GetLift(angle)) << angle;
    }
    EXPECT_EQ(PhysicsSystem::GetEngineStrength(5000), 1);
    EXPECT_EQ(PhysicsSystem::GetEngineStrength(5250), 0.5f);
    EXPECT_EQ(PhysicsSystem::GetEngineStrength(6000), 0);

    // Only the part perpendicular to the axis counts: {1, 5, 0} is treated like {1, 0, 0}, which
    // gives 90 degrees. The sign tells the direction of the turn.
    EXPECT_NEAR(PhysicsSystem::GetAngle({0, 0, 1}, {1, 5, 0}, Vector3::Up), 90, 1e-4);
    EXPECT_NEAR(PhysicsSystem::GetAngle({0, 0, 1}, {-1, 0, 0}, Vector3::Up), -90, 1e-4);
}

// The members are initialized in this order, and each reference needs the ones before it: the
// arena creates the jet, and the jet provides the components.
struct Flight : testing::Test {
    Arena arena;
    JetSystemsController& jet = arena.AddJet();
    PhysicsSystem& system = *jet.Get<PhysicsSystem>();
    PhysicsComponent& physics = *jet.Get<PhysicsComponent>();
    InputComponent& input = *jet.Get<InputComponent>();
    const float maxThrust = arena.configs.Aircrafts().GetAircraftById("dart")->baseAttributes.Thrust();

    // The stick stays in the buffer afterwards, so it remains held until the next call. An empty
    // vector releases it.
    void Steer(Engine::Vector2 stick, int ticks) {
        input.buffer.steerDirection = stick;
        input.buffer.steerActive = stick != Engine::Vector2{};
        arena.Tick(ticks);
    }
};

TEST_F(Flight, StartsWithoutDragAndLift) {
    // Without speed there is neither drag nor lift, so one step of 0.025 s adds only thrust and
    // gravity: -9.8 * 0.025 = -0.245.
    physics.velocity = {};
    system.ProcessInput({.thrust = 1});
    EXPECT_NEAR(physics.velocity.z, maxThrust * 0.025f, 1e-3);
    EXPECT_NEAR(physics.velocity.y, -0.245f, 1e-5);
    EXPECT_EQ(jet.Get<AnimationComponent>()->afterBurnIntensity, 1);
}

TEST_F(Flight, KeepsItsTopSpeedAtFullThrust) {
    // The jet starts with about 71% of its top speed, the top speed divided by the square root of
    // 2.
    EXPECT_NEAR(Length(physics.velocity) * std::sqrt(2.0f), physics.speedMax, 0.01f);
    EXPECT_NEAR(PhysicsSystem::GetThrust(physics.speedMax), maxThrust, 0.01f);
    input.buffer.thrust = 1;
    // 1600 ticks are 40 seconds, enough to settle within 3% of the top speed.
    arena.Tick(40 * 40);
    EXPECT_NEAR(Length(physics.velocity), physics.speedMax, physics.speedMax * 0.03f);
}

TEST_F(Flight, TurnsAboutItsOwnAxes) {
    jet.Owner().SetRotation(Engine::Quaternion::AngleAxis(90, Vector3::Forward));  // The jet lies on its left side.
    physics.velocity = {0, 0, 100};
    system.ProcessInput({.pitch = -1});
    EXPECT_LT(jet.Owner().Forward().x, -0.01f);  // With the jet on its side, pulling turns left.
    EXPECT_NEAR(jet.Owner().Forward().y, 0, 0.002f);
}

TEST_F(Flight, LimitsTheAngleOfAttackUnlessBraking) {
    auto attack = [&] {
        return std::fabs(PhysicsSystem::GetAngle(physics.velocity, jet.Owner().Forward(), jet.Owner().Right()) +
                         PhysicsSystem::WingAngle);
    };
    // Nothing but the velocity is reset between steps, so each call continues with the attitude,
    // lock and stall that the previous one left behind.
    auto pull = [&](bool braking, int ticks) {
        float largest = 0;
        for (int i = 0; i < ticks; ++i) {
            physics.velocity = {0, 0, 60};  // The jet is too slow to follow its nose.
            system.ProcessInput({.pitch = -1, .braking = braking});
            largest = std::max(largest, attack());
        }
        return largest;
    };
    EXPECT_LT(pull(false, 60), 27);
    EXPECT_TRUE(physics.locked);
    EXPECT_GT(pull(true, 30), 40);
    EXPECT_FALSE(physics.locked);
    pull(false, 1);
    EXPECT_FALSE(physics.locked);  // The limit returns only once the angle is small again.
    EXPECT_TRUE(physics.stalling);
}

TEST_F(Flight, StandsStillWhileDisabled) {
    system.SetEnabled(false);
    const Vector3 before = jet.Owner().Position();
    // The jet was launched with speed, so it would move if the system was still running.
    arena.Tick(20);
    EXPECT_EQ(jet.Owner().Position(), before);
}

TEST_F(Flight, TheBasicSchemeTurnsTowardsTheStickAndLevelsOut) {
    for (float side : {1.0f, -1.0f}) {
        const Vector3 before = jet.Owner().Forward();
        Steer({side, 0}, 80);
        // Multiplying by the side makes a turn towards the stick positive in both rounds.
        const float turned = Engine::SignedAngle(before, jet.Owner().Forward(), Vector3::Up) * side;
        EXPECT_GT(turned, 30) << side;
        EXPECT_LT(turned, 120) << side;
        // An upward component below 0.3 means a bank of more than about 72 degrees.
        EXPECT_LT(std::fabs(jet.Owner().Up().y), 0.3f) << "the jet banks into the turn";
        Steer({}, 80);
        EXPECT_GT(jet.Owner().Up().y, 0.99f) << "the wings are level again";
    }
    // The stick points almost straight down, so the jet dives instead of rolling over.
    Steer({0, -1}, 40);
    EXPECT_LT(jet.Owner().Forward().y, -0.3f);
    EXPECT_GT(jet.Owner().Up().y, 0.5f);
}

TEST_F(Flight, TheCameraTurnsUprightAfterALoop) {
    auto& camera = *jet.Get<CameraComponent>();
    Steer({0, 1}, 130);
    // The jet is upside down. The camera turned with it, so the player still sees it upright.
    EXPECT_LT(camera.up.y, 0);
    Steer({}, 40 * 12);
    EXPECT_GT(camera.up.y, 0);
    // The cross product is the horizontal direction to the side of the jet. The camera has no roll
    // if its up vector has no part in that direction.
    EXPECT_NEAR(Dot(camera.up, Normalized(Cross(Vector3::Up, jet.Owner().Forward()))), 0, 0.01f);
}

TEST_F(Flight, ControlSchemesUseOnlyTheirOwnInput) {
    // Starts each run from the same attitude and speed and supplies the stick and the tilt
    // together, so the scheme alone decides which one has an effect.
    auto rollAfter = [&](InputScheme scheme) {
        jet.Owner().SetRotation({});
        physics.velocity = {0, 0, 150};
        input.buffer.inputScheme = scheme;
        input.buffer.rotation = {0, 0, 1};
        Steer({0.5f, 0}, 12);
        return Engine::SignedAngle(Vector3::Up, jet.Owner().Up(), Vector3::Forward);
    };
    EXPECT_LT(rollAfter(InputScheme::Hybrid), -5);     // The stick rolls the jet.
    EXPECT_LT(rollAfter(InputScheme::Advanced), -10);  // Tilting the phone rolls the jet.
    const Vector3 before = jet.Owner().Position();
    input.buffer.inputScheme = InputScheme::Disabled;
    arena.Tick(6);  // Waits until the new scheme takes effect.
    const Vector3 stopped = jet.Owner().Position();
    EXPECT_NE(before, stopped);
    arena.Tick(6);
    EXPECT_EQ(jet.Owner().Position(), stopped);
}

TEST_F(Flight, TargetDronesAreAsFastAtLowFrameRates) {
    // The player's jet stays in place but keeps its velocity of 200, from which the drone derives
    // its own speed.
    jet.Get<PhysicsSystem>()->SetEnabled(false);
    physics.velocity = {0, 0, 200};
    Engine::Entity& entity = Engine::Entity::Create("Drone");
    entity.Add<PhysicsComponent>();
    auto& drone = entity.Add<DroneMoveSystem>();
    drone.jetSystemsController = &jet;
    drone.playerPhysicsComponent = &physics;
    for (int ticksPerFrame : {1, 4, 8}) {
        const Vector3 start = jet.Owner().Position() + Vector3{0, 0, 1000};
        entity.SetPosition(start);
        // Each round simulates 40 ticks, one second, in 40, 10 or 5 frames. The drone has to cover
        // the same distance in all of them.
        for (int ticks = 0; ticks < 40; ticks += ticksPerFrame) {
            arena.world.RunFrame(double(ticksPerFrame) * double(Clock::DeltaTime));
        }
        EXPECT_NEAR(Distance(entity.Position(), start), 200 * drone.velocityFracionFromPlayer, 1) << ticksPerFrame;
    }
}

}  // namespace Stratolance::Match
