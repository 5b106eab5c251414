#pragma once

#include "match/jets/model/AircraftVisual.h"
#include "match/jets/scene/MatchContext.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance::Match {

/// The health of a target drone, which lessons destroy and bring back as they need it.
class DroneHealthSystem : public Engine::Component {
public:
    Engine::Event<> OnDroneDestroyed, OnDroneDamaged;
    /// Where it burst into pieces, or only looks as if: for the wreck.
    Engine::Event<Engine::Vector3> OnWreck;

    void Setup();
    void DisableDrone();
    void RespawnDrone();
    /// Its damage is healed at once.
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
