#include "match/control/rings/RingSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<RingComponent, RingSystem> registered;

void RingSystem::Describe(Engine::Fields& fields) {
    fields("radius", radius)("ringComponent", ringComponent)("playerJetComponent", playerJetComponent);
}

void RingSystem::OnEnable() {
    lastPlayerPosition.reset();
}

void RingSystem::OnFrame() {
    if (!ringComponent || !playerJetComponent) return;
    const Engine::Vector3 position = playerJetComponent->Owner().Position();
    const Engine::Vector3 last = lastPlayerPosition.value_or(position);
    lastPlayerPosition = position;

    const Engine::Entity& ring = ringComponent->Owner();
    const float before = Dot(ring.Position() - last, ring.Forward());
    const float after = Dot(ring.Position() - position, ring.Forward());
    if (before * after >= 0) return;
    // Use the point where the jet crossed the plane: after a slow frame, a fast jet is already far behind the ring
    const Engine::Vector3 crossing = Lerp(last, position, before / (before - after));
    if (Distance(crossing, ring.Position()) < radius) {
        ringComponent->EmitPlayerPassedThrough();
    } else {
        ringComponent->EmitPlayerMissed();
    }
}

}  // namespace Stratolance::Match
