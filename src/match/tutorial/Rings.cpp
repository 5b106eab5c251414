/*
 * Detects when the player flies through or past a ring, and builds the ring's visible hoop.
 * RingSystem compares the player's positions in successive frames with the plane of the ring and
 * reports the result through ringComponent. RingLook creates the mesh and scales it, which has no
 * influence on the radius that RingSystem checks.
 */
#include "match/tutorial/Rings.h"

#include <numbers>

#include "engine/generate/MeshBuilder.h"

namespace Stratolance::Match {

using Engine::Vector3;

static const Engine::RegisterComponents<RingComponent, RingSystem, RingLook> registered;

// RingSystem

void RingSystem::Describe(Engine::Fields& fields) {
    fields("radius", radius)("ringComponent", ringComponent)("playerJetComponent", playerJetComponent);
}

void RingSystem::OnEnable() {
    // Otherwise, movement while this was disabled could count as a crossing.
    lastPlayerPosition.reset();
}

void RingSystem::OnFrame() {
    if (!ringComponent || !playerJetComponent) return;
    const Vector3 player = playerJetComponent->Owner().Position();
    // In the first frame, both positions are the same, so the product below can't be negative and
    // nothing is reported.
    const Vector3 before = std::exchange(lastPlayerPosition, player).value_or(player);
    const Engine::Entity& ring = ringComponent->Owner();
    const Vector3 centre = ring.Position(), axis = ring.Forward();
    // Different signs mean that the plane was crossed, in either direction. From 5 before it to 3
    // behind it gives 5 * -3 = -15.
    if (Dot(centre - player, axis) * Dot(centre - before, axis) >= 0) return;
    Distance(player, centre) < radius ? ringComponent->EmitPlayerPassedThrough() : ringComponent->EmitPlayerMissed();
}

// RingLook

void RingLook::OnCreate() {
    constexpr int Around = 72, Thick = 8;
    auto turned = [](int step, int steps) { return float(step % steps) * 2 * std::numbers::pi_v<float> / float(steps); };
    std::vector<std::vector<Vector3>> hoops;
    for (int i = 0; i <= Around; ++i) {
        const float angle = turned(i, Around);
        const Vector3 out{std::cos(angle), std::sin(angle), 0};
        std::vector<Vector3> hoop;
        for (int j = 0; j < Thick; ++j) {
            const float around = turned(j, Thick);
            // With radius 60 and thickness 3, the points lie between 57 and 63 from the centre.
            hoop.push_back(out * (radius + thickness * std::cos(around)) + Vector3{0, 0, thickness * std::sin(around)});
        }
        hoops.push_back(std::move(hoop));
    }
    Engine::MeshBuilder builder;
    builder.Loft(hoops, false, false);
    Get<Engine::MeshRenderer>()->mesh = builder.Finish();
}

void RingLook::OnFrame() {
    const float breath = 1 + 0.03f * std::sin(float(GetWorld().Time().Now()) * 4);
    Owner().SetLocalScale({breath, breath, breath});
}

}  // namespace Stratolance::Match
