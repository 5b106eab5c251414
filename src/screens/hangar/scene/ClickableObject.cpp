/*
 * Turns a point on the screen into a click on an object in the scene. ClickAt casts a ray and
 * passes the hit on to Click, which raises the event. The collider that SetBounds creates is
 * switched on and off together with the component.
 */
#include "screens/hangar/scene/ClickableObject.h"

#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/Tween.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<ClickableObject> registered;
constexpr float SecondsBetweenClicks = 0.1f;
}  // namespace

void ClickableObject::SetBounds(Engine::Vector3 center, Engine::Vector3 size) {
    if (!collider) collider = &Owner().Add<Engine::BoxCollider>();
    collider->SetTrigger(true);
    collider->SetCenter(center);
    collider->SetSize(size);
    // The component may be disabled when the bounds are set, and then OnDisable won't come again.
    collider->SetEnabled(Enabled());
}

void ClickableObject::OnEnable() {
    if (collider) collider->SetEnabled(true);
}

void ClickableObject::OnDisable() {
    if (collider) collider->SetEnabled(false);
}

void ClickableObject::Click() {
    // Clicks during the pause don't prolong it: of clicks at 0, 0.06 and 0.12 seconds, the first
    // and third count.
    if (std::exchange(blocked, true)) return;
    Engine::CallLater(*this, SecondsBetweenClicks, [this] { blocked = false; });
    Clicked();
}

void ClickableObject::ClickAt(Engine::Vector2 screenPoint) {
    const Engine::Camera* camera = Engine::Camera::Main();
    if (!camera) return;
    const Engine::Vector3 near = camera->ScreenToWorld({screenPoint.x, screenPoint.y, camera->nearPlane});
    const Engine::Vector3 far = camera->ScreenToWorld({screenPoint.x, screenPoint.y, camera->farPlane});
    Engine::RayHit hit;
    if (!Engine::Physics::Current().Raycast(near, far - near, Length(far - near), Engine::AllLayers, hit)) return;
    // Only the first hit counts, so an object that isn't clickable shields those behind it.
    if (auto* clickable = hit.collider->Owner().Get<ClickableObject>()) clickable->Click();
}

}  // namespace Stratolance
