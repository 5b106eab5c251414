/*
 * Moves a drone along its own nose on each clock tick, at a speed derived from the player's
 * current speed. The subscription lasts from OnEnable to OnDisable, and the model is set up in
 * OnStart. Without the player's model or physics the drone stays where it is.
 */
#include "match/jets/flight/DroneMoveSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<DroneMoveSystem> registered;

void DroneMoveSystem::Describe(Engine::Fields& fields) {
    fields("VelocityFracionFromPlayer", velocityFracionFromPlayer);
    fields("MinimumDistanceFromPlayer", minimumDistanceFromPlayer);
    fields("jetSystemsController", jetSystemsController)("playerPhysicsComponent", playerPhysicsComponent);
    fields("visualsController", aircraftVisuals);
}

void DroneMoveSystem::OnEnable() {
    subscription = MatchClock().OnTick.Subscribe([this](int deltaTick) { HandleTick(deltaTick); });
}

void DroneMoveSystem::OnStart() {
    if (aircraftVisuals) aircraftVisuals->Setup(Owner());
}

void DroneMoveSystem::HandleTick(int deltaTick) {
    Engine::Entity* player = jetSystemsController ? jetSystemsController->AircraftModel() : nullptr;
    if (!player || !playerPhysicsComponent) return;
    const float distance = Distance(player->Position(), Owner().Position());
    // With the default values and a player at 300 m/s, the drone flies at 360 m/s when closer than
    // 390 metres and at 240 m/s otherwise.
    const float factor = distance < minimumDistanceFromPlayer ? 1.2f : velocityFracionFromPlayer;
    const Engine::Vector3 step =
        Owner().Forward() * (Length(playerPhysicsComponent->velocity) * Clock::DeltaTime * factor);
    Owner().SetPosition(Owner().Position() + step * float(deltaTick));
    physicsComponent->velocity = step;  // distance per tick, not a speed

    constexpr float Thrust = 0.5f;
    if (!aircraftVisuals) return;
    aircraftVisuals->UpdateAfterBurn(Thrust);
    aircraftVisuals->UpdateThrustChange(Thrust, 0);
}

}  // namespace Stratolance::Match
