#pragma once

#include "engine/base/Event.h"
#include "engine/physics/Collider.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// On an object with a collider: tells whose it is, and what touches it.
class CollisionReference : public Engine::Component, public Engine::TriggerListener {
public:
    /// The jet's or ship part's own object.
    Engine::Ref<Engine::Entity> owner;

    Engine::Event<Engine::Collider&> OnTriggerEntered;
    Engine::Event<Engine::Collider&> OnTriggerExited;

    void OnTriggerEnter(Engine::Collider& other) override { OnTriggerEntered(other); }
    void OnTriggerExit(Engine::Collider& other) override { OnTriggerExited(other); }
    void Describe(Engine::Fields& fields) override { fields("owner", owner); }
};

}  // namespace Stratolance::Match
