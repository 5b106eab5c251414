#include "match/render/aircraft/ParticleSystemEmissionPoints.h"

#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ParticleSystemEmissionPoints> registered;

void ParticleSystemEmissionPoints::OnFrame() {
    auto& emitter = *Get<Engine::ParticleSystem>();
    // Stops emitting while the particles are out of view. Without particles, visibility is unknown, so it emits.
    if (emitter.rate <= 0 || (emitter.Count() > 0 && !emitter.Visible())) return;
    time += GetWorld().Time().Delta();
    if (time <= 1 / emitter.rate) return;
    time = 0;
    for (auto& point : points) {
        if (point) emitter.EmitAt(point->Position());
    }
}

}  // namespace Stratolance::Match
