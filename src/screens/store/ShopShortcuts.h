#pragma once

#include "screens/store/IAPPiggyBankView.h"
#include "screens/store/ads/AdPlacements.h"

namespace Stratolance {

struct ScreenServices;

/// Shortcuts from the hangar to the shop: diamonds for watching a video, and the piggy bank. Each is visible while it
/// is available to the player.
class ShopShortcuts final : public Engine::Component {
public:
    /// The shortcuts present their popups on newScreen, which owns this component. newServices must outlive the
    /// component.
    void Setup(ViewController& newScreen, const ScreenServices& newServices);

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;
    void OnDestroy() override { subscriptions.End(); }

private:
    void ShowPiggyBank();
    void OpenPiggyBank();
    void ShowVideoOffer();
    void HandleVideoWatched();

    Engine::Ref<Engine::Button> freeDiamondsButton;
    Engine::Ref<Engine::Text> freeDiamondsText;
    Engine::Ref<IAPPiggyBankWidget> piggyBank;

    Engine::Ref<ViewController> screen;
    const ScreenServices* services = nullptr;
    HardCurrencyAdPlacement placement;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
