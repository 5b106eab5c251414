/*
 * Controls particle effects through values set in their templates. The indicator converts one
 * value into spin and size, both on change and in each frame; the seed component prepares its
 * effects once, on creation.
 */
#include "match/render/aircraft/ParticleControls.h"

#include "engine/world/World.h"
#include "libs/logging/Logger.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<VfxClusterIndicatorControl, VfxRandomSeed, ArrowGizmo> registered;

// VfxClusterIndicatorControl

void VfxClusterIndicatorControl::Describe(Engine::Fields& fields) {
    fields("lerpedThreshold", lerpedThreshold)("speedMeter", speedMeter)("proxRing", proxRing);
    fields("minRotation", minRotation)("maxRotation", maxRotation)("minSize", minSize)("maxSize", maxSize);
}

void VfxClusterIndicatorControl::SetLerpedThreshold(float value) {
    lerpedThreshold = value;
    Show();
}

void VfxClusterIndicatorControl::Show() {
    // Values outside 0 to 1 stop at the ends of both ranges. With the default limits, 0.5 gives a
    // spin of 750 and a size of 0.5.
    const float share = Engine::Clamp01(lerpedThreshold);
    if (speedMeter) speedMeter->spin = Engine::Lerp(minRotation, maxRotation, share);
    if (proxRing) proxRing->sizeOverLife = Engine::Curve::Constant(Engine::Lerp(minSize, maxSize, share));
}

// VfxRandomSeed

void VfxRandomSeed::OnCreate() {
    // Drawn once before the loop, so that the effects share it.
    const auto seed = uint32_t(GetWorld().Randoms().Range(0, 1000000));
    for (auto& effect : effects) {
        // An effect that is already playing keeps its own seed, and the others are still set.
        if (effect->Playing()) {
            Logger::GetLogger()->LogWarning(
                "Attempted to set seeds of particle system while it is already playing, TURN OFF Root P.S Play on "
                "awake");
            continue;
        }
        effect->SetSeed(seed + 1);  // 0 would choose a new random seed each time
        if (playOnAwake) effect->Play();
    }
}

}  // namespace Stratolance::Match
