#pragma once

#include "engine/base/Event.h"
#include "engine/physics/Collider.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

class HealthComponent;

/// On an object with a collider: tells whose it is, and what touches it.
class CollisionReference : public Engine::Component, public Engine::TriggerListener {
public:
    /// The jet's or ship part's own object.
    Engine::Ref<Engine::Entity> owner;

    /// What a shot hurts that strikes the collider there. A ship's hull has no health of its own: it is the nearest
    /// part that is left. Null when nothing is.
    HealthComponent* HealthAt(Engine::Vector3 point) const;

    Engine::Event<Engine::Collider&> OnTriggerEntered;
    Engine::Event<Engine::Collider&> OnTriggerExited;

    void OnTriggerEnter(Engine::Collider& other) override { OnTriggerEntered(other); }
    void OnTriggerExit(Engine::Collider& other) override { OnTriggerExited(other); }
    void Describe(Engine::Fields& fields) override { fields("owner", owner); }
};

}  // namespace Stratolance::Match
