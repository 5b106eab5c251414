#include "match/jets/state/Identity.h"

#include "match/jets/state/CollisionReference.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<IdComponent, TeamComponent, JetDataComponent, PlayerJetComponent, NameComponent,
                                 CollisionReference, PhysicsComponent, CameraComponent, AnimationComponent>
    registered;

}  // namespace Stratolance::Match
