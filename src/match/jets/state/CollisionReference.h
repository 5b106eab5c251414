#pragma once

#include "engine/base/Event.h"
#include "engine/physics/Collider.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

class HealthComponent;

/// Identifies the object that a collider belongs to, and reports what touches the collider. Add it to the collider's
/// entity.
class CollisionReference : public Engine::Component, public Engine::TriggerListener {
public:
    /// The entity of the jet, ship or ship part.
    Engine::Ref<Engine::Entity> owner;

    /// Returns the health that a shot at this point damages. A ship's hull has no health of its own; it returns that of
    /// the nearest remaining part. Null if there is nothing to damage.
    HealthComponent* HealthAt(Engine::Vector3 point) const;

    Engine::Event<Engine::Collider&> OnTriggerEntered;
    Engine::Event<Engine::Collider&> OnTriggerExited;

    void OnTriggerEnter(Engine::Collider& other) override { OnTriggerEntered(other); }
    void OnTriggerExit(Engine::Collider& other) override { OnTriggerExited(other); }
    void Describe(Engine::Fields& fields) override { fields("owner", owner); }
};

}  // namespace Stratolance::Match
