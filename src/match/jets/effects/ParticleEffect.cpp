/*
 * Collects the particle systems and trails once in OnCreate, then starts, stops and clears them as
 * one effect. StopEmitting starts a countdown that OnFrame turns into falling trail opacity; Play
 * cancels it and restores full opacity.
 */
#include "match/jets/effects/ParticleEffect.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ParticleEffect> registered;

void ParticleEffect::OnCreate() {
    for (auto* one : Owner().GetAllInChildren<Engine::ParticleSystem>(true)) particles.emplace_back(one);
    for (auto* one : Owner().GetAllInChildren<Engine::TrailRenderer>(true)) ribbons.emplace_back(one);
}

void ParticleEffect::Play() {
    fading = 0;
    ShowRibbons(1);
    for (auto& one : particles) one->Play(false);
    for (auto& one : ribbons) one->emitting = true;
}

void ParticleEffect::StopEmitting() {
    fading = fadeTime;
    for (auto& one : particles) one->StopEmitting(false);
    for (auto& one : ribbons) one->emitting = false;
}

void ParticleEffect::Clear() {
    for (auto& one : particles) one->Clear(false);
    for (auto& one : ribbons) one->Clear();
}

void ParticleEffect::OnFrame() {
    if (fading <= 0) return;
    fading = std::max(fading - GetWorld().Time().Delta(), 0.0f);
    // fading is above 0 only if fadeTime was, so this never divides by zero. With a fadeTime of 2,
    // the opacity is 0.75 after half a second.
    ShowRibbons(fading / fadeTime);
}

void ParticleEffect::ShowRibbons(float opacity) {
    for (auto& one : ribbons) {
        Engine::Block block = one->GetBlock();
        block.Set("_TintColor", Engine::Color{1, 1, 1, opacity});
        one->SetBlock(block);
    }
}

}  // namespace Stratolance::Match
