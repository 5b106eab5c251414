#pragma once

#include "screens/common/FuelTankView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/store/ads/AdPlacements.h"

namespace Stratolance {

class FuelDetailsView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, ok1Button, ok2Button, backdrop, buyRefillButton, adsRefillButton;
    /// Only one of these is visible.
    Engine::Ref<Engine::Entity> fullTankView, nonFullTankView, unlimitedTankView;
    /// Tanks that show the current fuel, the fuel after a refill, and unlimited fuel.
    Engine::Ref<FuelTankView> playerTankView, playerRefillTankView, playerUnlimitedTankView;
    Engine::Ref<Engine::Text> timeUntilFreeFuelText, timeWithUnlimitedFuel, buyRefillAmount, chargesText;
    /// Explains how much more a battle with fuel earns. Hidden if battles need fuel or don't earn more with it.
    Engine::Ref<Engine::Text> fuelMessage;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnFrame() override { OnTimePassed(); }

    Engine::Event<> OnTimePassed;
};

/// Popup that shows how much fuel the player has and when more arrives. It offers refills for diamonds or for a video.
class FuelDetailsViewController final : public ViewControllerImplementation<FuelDetailsView>, ScreenServices {
public:
    explicit FuelDetailsViewController(const ScreenServices& services);

private:
    void Present() override;
    void SetupView();
    void HandleTimePassed();
    void ShowTime();
    void OfferVideo();
    void HandleVideoWatched();
    void BuyRefill();

    EnergyRefillAdPlacement energyRefillAdPlacement;
    bool videoOffered = false;
};

}  // namespace Stratolance
