/*
 * Plays an explosion effect and announces its end after a fixed time.
 */
#include "match/jets/weapons/Effects.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<AerialExplosion> registered;

void AerialExplosion::Play() {
    if (auto effect = Get<IParticleEffect>()) effect->Play();
}

void AerialExplosion::Explosion(bool isBright) {
    constexpr float Duration = 5;
    for (auto& part : brightParts) {
        if (part) part->SetActive(isBright);
    }
    Play();
    seconds = Duration;
}

void AerialExplosion::OnFrame() {
    if (seconds <= 0) return;
    // Unscaled time keeps the duration the same when the game is slowed down.
    seconds -= GetWorld().Time().UnscaledDelta();
    if (seconds <= 0) ExplosionFinished();
}

void AerialExplosion::OnDisable() {
    // Stops the countdown, so an effect that is disabled early doesn't announce its end later.
    seconds = 0;
    if (auto effect = Get<IParticleEffect>()) effect->Clear();
}

}  // namespace Stratolance::Match
