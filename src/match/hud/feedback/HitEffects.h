#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/hud/feedback/EdgeGlow.h"
#include "match/jets/state/HealthComponent.h"

namespace Stratolance::Match {

/// Flashes when the player's gun hits something.
class HitEffect final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    /// Hides a flash that is left over from before the HUD was hidden.
    void OnEnable() override { hitEffectContainer->SetAlpha(0); }
    void OnStart() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::CanvasGroup> hitEffectContainer;
    Engine::Subscription subscription;
};

/// Glows for a moment when the player's jet is hit.
class DamageOverlay final : public PlayerHudSubView {
public:
    void Setup(HealthComponent& health);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<EdgeGlow> glow;
    Engine::Subscription subscription;
};

/// A text that fades in, stays for a while and fades out.
class FadingText final : public PlayerHudSubView {
public:
    enum class State { Hidden = 0, FadingIn = 1, FadingOut = 2, Waiting = 3 };

    void ShowText(const std::string& value);
    State CurrentState() const { return currentState; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Text> text;
    // Seconds
    float fadeDelay = 1.5f, fadeDuration = 0.25f;
    float delayTimer = 0;
    State currentState = State::Hidden;
};

}  // namespace Stratolance::Match
