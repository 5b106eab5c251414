#pragma once

#include "match/jets/model/AircraftVisual.h"
#include "match/jets/scene/MatchContext.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// The health of a target drone. Lessons destroy and respawn drones as needed.
class DroneHealthSystem : public Engine::Component {
public:
    Engine::Event<> OnDroneDestroyed, OnDroneDamaged;
    /// Raised when the drone is destroyed or hit hard. Passes the position at which to show a wreck.
    Engine::Event<Engine::Vector3> OnWreck;

    void Setup();
    void DisableDrone();
    void RespawnDrone();
    /// If enabled, all damage is healed at once.
    void SetInvencible(bool enable) { invencible = enable; }
    bool IsDisabled() const { return disabled; }

    void Describe(Engine::Fields& fields) override { fields("_startingHealth", startingHealth); }

private:
    void HandleDamaged(float amount);
    void Show(bool shown);

    Companion<HealthComponent> healthComponent{this};
    Companion<TargetableComponent> targetableComponent{this};
    Companion<IRadarPin> radarPin{this};
    int32_t startingHealth = 100;
    bool invencible = false, disabled = false;
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
