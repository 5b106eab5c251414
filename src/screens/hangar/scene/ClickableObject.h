#pragma once

#include "engine/base/Event.h"
#include "engine/physics/Collider.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// Something in the hangar that a click or a tap reaches. While it is switched off, it lets them pass to what lies
/// behind.
class ClickableObject final : public Engine::Component {
public:
    Engine::Event<> Clicked;

    /// The room that it fills, around its entity.
    void SetBounds(Engine::Vector3 center, Engine::Vector3 size);
    /// A second click soon after the first doesn't count.
    void Click();
    /// Clicks on the first one that lies under this point of the screen.
    static void ClickAt(Engine::Vector2 screenPoint);

    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Ref<Engine::BoxCollider> collider;
    bool blocked = false;
};

}  // namespace Stratolance
