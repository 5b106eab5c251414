#pragma once

#include "screens/store/IAPPiggyBankView.h"
#include "screens/store/ads/AdPlacements.h"

namespace Stratolance {

struct ScreenServices;

/// The shop's short ways at home: a video for diamonds, the ace club, and the piggy bank. Each is there as long as the
/// player can have it.
class ShopShortcuts final : public Engine::Component {
public:
    /// What they open stands on the screen, which owns them. The services must outlive them.
    void Setup(ViewController& newScreen, const ScreenServices& newServices);

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;
    void OnDestroy() override { subscriptions.End(); }

private:
    void ShowPiggyBank();
    void OpenPiggyBank();
    void ShowVideoOffer();
    void HandleVideoWatched();

    Engine::Ref<Engine::Button> freeDiamondsButton, divAduzButton;
    Engine::Ref<Engine::Text> freeDiamondsText;
    Engine::Ref<IAPPiggyBankWidget> piggyBank;

    Engine::Ref<ViewController> screen;
    const ScreenServices* services = nullptr;
    HardCurrencyAdPlacement placement;
    Engine::Ref<ViewController> openPiggyBank;
    /// It has been full for too long, which the player shall see once more.
    bool piggyBankExpired = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
