#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {
struct Product;
}

namespace Stratolance::Match {

/// Shows the seconds until the player's next jet, and the offer to get it at once.
class RespawnView final : public RegularView {
public:
    Engine::Event<> OnInstantRespawnClick;
    /// Raised if the player presses a key or gamepad button for a respawn that costs money. Ask for confirmation,
    /// because keys are easily pressed by accident.
    Engine::Event<> OnPaidRespawnKey;
    /// Raised once a second with the whole seconds left, and whether the countdown is visible.
    Engine::Event<int, bool> OnCountdown;

    RespawnView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Shows the price of an instant respawn for a player of this tier.
    void Setup(const Product& instantRespawnPurchase, int tier);
    /// Makes the instant respawn free, without showing a price.
    void SetupPractice();
    void Show(bool instantRespawnEnabled);
    /// Shows that the player has no jets left, in place of the countdown.
    void ShowLastJetLost();
    void Hide() { respawnViewContainer->SetActive(false); }
    /// Sets the seconds until the respawn.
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

/// Plays a sound in each of the last three seconds. Place it on the entity of a RespawnView or below it.
class RespawnSfx final : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }

private:
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
