#pragma once

#include "match/jets/JetSystemsController.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance::Match {

/// Flies a target drone straight ahead so that the player can catch up. It is slower than the player while they are far
/// away, and faster once they are close.
class DroneMoveSystem : public Engine::Component {
public:
    float velocityFracionFromPlayer = 0.8f;
    /// Distance in metres below which the drone is faster than the player.
    float minimumDistanceFromPlayer = 390;
    /// The player's jet.
    Engine::Ref<JetSystemsController> jetSystemsController;
    Engine::Ref<PhysicsComponent> playerPhysicsComponent;
    /// The drone's model.
    Engine::Ref<IGameplayAircraftVisuals> aircraftVisuals;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override { subscription.Reset(); }

private:
    void HandleTick(int deltaTick);

    Companion<PhysicsComponent> physicsComponent{this};
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
