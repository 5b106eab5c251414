/*
 * Each Play call adds a fan of flares to a list, and OnLateFrame moves them by hand and emits fire
 * along their paths. Clearing the list only ends emission; Clear also empties the particle system.
 */
#include "match/jets/effects/FlareShower.h"

#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<FlareShower> registered;

void FlareShower::Describe(Engine::Fields& fields) {
    fields("count", count)("burnTime", burnTime)("spread", spread);
}

void FlareShower::Play() {
    constexpr float Slower = 0.7f, Down = 14;
    const auto* jet = Owner().GetInParents<PhysicsComponent>();
    const Vector3 velocity = jet ? jet->velocity * Slower : Vector3();
    for (int i = 0; i < count; ++i) {
        // Spreads the flares evenly from -1 (left) to 1 (right): six flares get -1, -0.6, -0.2,
        // 0.2, 0.6 and 1. A single flare gets 0, which also avoids dividing by zero.
        const float side = count > 1 ? 2 * float(i) / float(count - 1) - 1 : 0;
        flares.push_back(
            {Owner().Position(), velocity + Owner().Right() * (side * spread) - Owner().Up() * Down, burnTime});
    }
}

void FlareShower::Clear() {
    flares.clear();
    Get<Engine::ParticleSystem>()->Clear();
}

void FlareShower::OnLateFrame() {
    constexpr float Drag = 0.9f, Gravity = 9.8f;
    const float seconds = GetWorld().Time().Delta();
    auto& fire = *Get<Engine::ParticleSystem>();
    for (Flare& flare : flares) {
        flare.seconds -= seconds;
        flare.velocity += (Vector3{0, -Gravity, 0} - flare.velocity * Drag) * seconds;
        const Vector3 way = flare.velocity * seconds;
        // Emit the particles close together, so that fast flares leave no gaps
        const int puffs = int(Length(way)) + 1;
        // The last puff lands on the new position, so the next frame starts at i = 1 to avoid
        // repeating it.
        for (int i = 1; i <= puffs; ++i) fire.EmitAt(flare.position + way * (float(i) / float(puffs)));
        flare.position += way;
    }
    std::erase_if(flares, [](const Flare& flare) { return flare.seconds <= 0; });
}

}  // namespace Stratolance::Match
