/*
 * Drives three pieces of HUD feedback by changing alpha over time. HitEffect and DamageOverlay
 * react to events of the jet's gun and health, while FadingText starts with a call to ShowText.
 * HitEffect and FadingText advance in OnFrame; DamageOverlay leaves its fade to a tween sequence.
 */
#include "match/hud/feedback/HitEffects.h"

#include "match/jets/scene/Easing.h"
#include "match/jets/state/Identity.h"
#include "match/jets/weapons/MachineGunSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<HitEffect, DamageOverlay, FadingText> registered;

// HitEffect

void HitEffect::OnStart() {
    auto player = ComponentsContainer<PlayerJetComponent>::First();
    if (auto gun = player ? player->Get<MachineGunSystem>() : nullptr) {
        subscription = gun->OnBulletHit.Subscribe([this] { hitEffectContainer->SetAlpha(1); });
    }
}

void HitEffect::OnFrame() {
    const float alpha = hitEffectContainer->Alpha();
    const float share = HudShare(GetWorld().Time().Delta(), 0.1f);
    // The lerp alone only gets closer to 0, so below 0.01 the alpha is set to 0 and later frames
    // skip the write.
    if (alpha > 0) hitEffectContainer->SetAlpha(alpha < 0.01f ? 0 : Engine::Lerp(alpha, 0.0f, share));
}

// DamageOverlay

void DamageOverlay::Setup(HealthComponent& health) {
    glow->SetAlpha(0);
    subscription = health.OnDamaged.Subscribe([this](const DamageSource*, float) {
        constexpr float Peak = 0.2f, Seconds = 0.2f;
        // Without this, a second hit within 0.4 seconds would leave two sequences writing the same
        // alpha.
        Engine::KillTweens(*glow);
        Engine::Sequence().Append(Engine::Fade(*glow, Peak, Seconds)).Append(Engine::Fade(*glow, 0, Seconds));
    });
}

// FadingText

void FadingText::Describe(Engine::Fields& fields) {
    fields("text", text)("fadeDelay", fadeDelay)("fadeDuration", fadeDuration);
}

void FadingText::OnCreate() {
    if (currentState == State::Hidden) text->SetAlpha(0);
}

void FadingText::ShowText(const std::string& value) {
    text->SetText(value);
    delayTimer = 0;
    // A text that is fading in or waiting keeps its state, but its delay starts again. One that is
    // fading out turns back from its current alpha.
    if (currentState == State::Hidden || currentState == State::FadingOut) currentState = State::FadingIn;
}

void FadingText::OnFrame() {
    // With a fadeDuration of 0.25, a frame of 0.05 seconds moves alpha by 0.2.
    const float seconds = GetWorld().Time().Delta(), step = seconds / fadeDuration;
    switch (currentState) {
        case State::Hidden:
            return;
        case State::FadingIn:
            text->SetAlpha(std::min(text->Alpha() + step, 1.0f));
            if (text->Alpha() >= 1) currentState = State::Waiting;
            return;
        case State::Waiting:
            delayTimer += seconds;
            if (delayTimer > fadeDelay) currentState = State::FadingOut;
            return;
        case State::FadingOut:
            text->SetAlpha(std::max(text->Alpha() - step, 0.0f));
            if (text->Alpha() <= 0) currentState = State::Hidden;
    }
}

void HitEffect::Describe(Engine::Fields& fields) {
    fields("hitEffectContainer", hitEffectContainer);
}
void DamageOverlay::Describe(Engine::Fields& fields) {
    fields("glow", glow);
}

}  // namespace Stratolance::Match
