#pragma once

#include "data/economy/StoreItems.h"
#include "engine/world/Task.h"
#include "metagame/battlepass/MetagameBattlePass.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class BattlePassPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Event<> PurchaseAction, OnEULAClicked, OnPrivacyClicked;

    /// passes are all battle passes that run now. The popup mentions those that the purchase doesn't include.
    void Setup(const std::vector<const MetagameBattlePass*>& passes, const MetagameBattlePass& selected);
    void SetPrice(const std::string& price) { battlePassPriceText->SetText(price); }
    void SetInputBlockerVisible(bool visible) { inputBlocker->Owner().SetActive(visible); }

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    void SetupDetails(const std::vector<const MetagameBattlePass*>& passes, const MetagameBattlePass& selected);

    Engine::Ref<Engine::Button> purchaseButton, eulaButton, privacyButton;
    Engine::Ref<Engine::Text> titleText, battlePassTimeLeftText, battlePassPriceText, buyBattlePassDetailsText;
    Engine::Ref<Engine::Entity> purchaseButtonHolder;
    Engine::Ref<Engine::Image> inputBlocker;

    Engine::DateTime battlePassExpirationTime;
    std::string resetText;
};

/// Sells the premium lane of a battle pass for real money, until the pass ends.
class BattlePassPopupViewController final : public ViewControllerImplementation<BattlePassPopupView>,
                                            private ScreenServices {
public:
    BattlePassPopupViewController(const ScreenServices& services, int64_t battlePassId)
        : ScreenServices(services), battlePassId(battlePassId) {}

    /// Raised with the id of the pass and the delivered items. The popup then closes.
    Engine::Event<int64_t, const std::vector<StoreDeliveredItem>&> OnPurchaseSuccessful;

private:
    void Present() override;
    void Back() override;
    Engine::Task<> ShowPrice(std::string productId);
    void OnPurchase();
    Engine::Task<> HandleIap(std::string productId);
    void OpenDocument(const std::string& address);

    int64_t battlePassId;
    bool buying = false;
};

}  // namespace Stratolance
