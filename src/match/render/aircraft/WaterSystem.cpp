/*
 * WaterSystem finds the player's jet and follows it horizontally. SeaSpray gets the jet from the
 * WaterSystem on its own entity in each frame, casts a ray down from it, and starts, fades or
 * stops the particles.
 */
#include "match/render/aircraft/WaterSystem.h"

#include "data/game/GameUtils.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "match/jets/state/HealthComponent.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<WaterSystem, SeaSpray> registered;

void WaterSystem::OnFrame() {
    if (!playerJetComponent) return;
    const Vector3 jet = playerJetComponent->Owner().Position();
    Owner().SetPosition({jet.x, 0, jet.z});
}

void SeaSpray::OnFrame() {
    constexpr uint32_t Below = MaskOfLayers({Layer::Default, Layer::Water});
    const PlayerJetComponent* jet = Get<WaterSystem>()->PlayerJet();
    auto& drops = *Get<Engine::ParticleSystem>();
    // The spray would hide the explosion of a crash.
    if (const auto* health = jet ? jet->Get<HealthComponent>() : nullptr; health && !health->IsAlive()) {
        drops.StopEmitting();
        return drops.Clear();
    }
    // Without a jet, the height equals the limit, so low is false and the spray stops.
    const Vector3 place = jet ? jet->Owner().Position() : Vector3{0, highest, 0};
    Engine::RayHit hit;
    // The ray also tests the Default layer, so ground above the water prevents spray.
    const bool low = place.y < highest &&
                     Engine::Physics::Of(GetWorld()).Raycast(place, Vector3::Up * -1, highest, Below, hit) &&
                     hit.collider->Owner().Layer() == int(Layer::Water);
    // Opacity rises towards the surface: with a limit of 40, it is 0.75 at a height of 10.
    if (low) drops.startColor = drops.startColor.WithAlpha(1 - place.y / highest);
    if (low && !drops.Playing()) drops.Play();
    if (!low && drops.Playing()) drops.StopEmitting();
}

}  // namespace Stratolance::Match
