/*
 * Builds a torus around the local z axis once, when the component is created, and then makes it
 * pulsate by scaling its entity in each frame.
 */
#include "match/tutorial/RingLook.h"

#include <numbers>

#include "engine/generate/MeshBuilder.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<RingLook> registered;

void RingLook::OnCreate() {
    constexpr int Around = 72, Thick = 8;
    auto turned = [](int step, int steps) {
        return float(step % steps) * 2 * std::numbers::pi_v<float> / float(steps);
    };
    std::vector<std::vector<Vector3>> hoops;
    // The last step repeats the first: the modulo in turned makes 72 of 72 exactly 0, so the ring
    // closes without a gap.
    for (int i = 0; i <= Around; ++i) {
        const float angle = turned(i, Around);
        const Vector3 out{std::cos(angle), std::sin(angle), 0};
        std::vector<Vector3> hoop;
        for (int j = 0; j < Thick; ++j) {
            const float around = turned(j, Thick);
            hoop.push_back(out * (radius + thickness * std::cos(around)) + Vector3{0, 0, thickness * std::sin(around)});
        }
        hoops.push_back(std::move(hoop));
    }
    Engine::MeshBuilder builder;
    builder.Loft(hoops, false, false);
    Get<Engine::MeshRenderer>()->mesh = builder.Finish();
}

void RingLook::OnFrame() {
    // Swings between 0.97 and 1.03 about every 1.6 seconds.
    const float breath = 1 + 0.03f * std::sin(float(GetWorld().Time().Now()) * 4);
    Owner().SetLocalScale({breath, breath, breath});
}

}  // namespace Stratolance::Match
