#pragma once

#include "screens/common/FuelTankView.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class FuelConfirmationView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, playButton, refillButton;
    Engine::Ref<FuelTankView> playerRefillTankView;
    Engine::Ref<Engine::Text> fuelMessage, buyRefillAmount;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Asks a player without enough fuel whether to fill the tank first or to play for smaller rewards.
class FuelConfirmationViewController final : public ViewControllerImplementation<FuelConfirmationView>, ScreenServices {
public:
    explicit FuelConfirmationViewController(const ScreenServices& services) : ScreenServices(services) {}

    /// Call it before presenting the popup. onPlay starts the match; it runs once the popup is gone.
    void SetupView(std::function<void()> onPlay);

private:
    void Present() override;
    void Play();
    void RefillAndPlay();
    void SetLocked(bool locked);

    std::function<void()> onPlay;
};

}  // namespace Stratolance
