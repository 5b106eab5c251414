/*
 * Registers the components that describe a jet and its state, including some declared in other
 * headers, and names the fields of two of them for Describe.
 */
#include "match/jets/state/Identity.h"

#include "match/jets/state/CollisionReference.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<IdComponent, TeamComponent, JetDataComponent, PlayerJetComponent, NameComponent,
                                 CollisionReference, PhysicsComponent, CameraComponent, AnimationComponent>
    registered;

// Returns the camera state to upright axes without displacement, and sets both freedom and
// zoomTimer to 0.
void CameraComponent::Reset() {
    up = Engine::Vector3::Up;
    right = Engine::Vector3::Right;
    displacement = {};
    freedom = zoomTimer = 0;
}

void IdComponent::Describe(Engine::Fields& fields) {
    fields("jetIndex", jetIndex);
}
void TeamComponent::Describe(Engine::Fields& fields) {
    fields("team", team);
}

}  // namespace Stratolance::Match
