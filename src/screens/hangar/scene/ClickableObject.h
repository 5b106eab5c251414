#pragma once

#include "engine/base/Event.h"
#include "engine/physics/Collider.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// An object in the hangar that the player can click or tap. While it is disabled, clicks reach what is behind it.
class ClickableObject final : public Engine::Component {
public:
    Engine::Event<> Clicked;

    /// Sets the area that reacts to clicks, in the entity's local space.
    void SetBounds(Engine::Vector3 center, Engine::Vector3 size);
    /// Raises Clicked, unless the last click was only a moment ago.
    void Click();
    /// Finds the nearest object under this point of the screen and clicks it if it is clickable.
    static void ClickAt(Engine::Vector2 screenPoint);

    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Ref<Engine::BoxCollider> collider;
    bool blocked = false;
};

}  // namespace Stratolance
