#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {
struct Product;
}

namespace Stratolance::Match {

/// How long until the player's next jet, and the offer to have it at once.
class RespawnView final : public RegularView {
public:
    Engine::Event<> OnInstantRespawnClick;
    /// By a key or a gamepad's button, when it isn't free: those are pressed too easily.
    Engine::Event<> OnPaidRespawnKey;
    /// Whole seconds that are left, and whether they can be seen.
    Engine::Event<int, bool> OnCountdown;

    RespawnView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// What another jet at once costs a player of that tier.
    void Setup(const Product& instantRespawnPurchase, int tier);
    /// Without a price.
    void SetupPractice();
    void Show(bool instantRespawnEnabled);
    /// In place of the countdown.
    void ShowLastJetLost();
    void Hide() { respawnViewContainer->SetActive(false); }
    /// Seconds.
    void SetTimer(float value);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void HandleInstantRespawn();

    Engine::Ref<Engine::Entity> respawnViewContainer, countdown;
    Engine::Ref<Engine::Text> timerText, instantRespawnPrice, lastJetLost;
    Engine::Ref<Engine::Button> instantRespawn;
    bool isFree = true;
    float timer = 0;
    int lastValue = -1;
    Engine::Subscriptions subscriptions;
};

class RespawnViewController final : public ViewControllerImplementation<RespawnView> {};

/// Counts the last seconds aloud. On a RespawnView or below it.
class RespawnSfx final : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }

private:
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
