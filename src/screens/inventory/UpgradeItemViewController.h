#pragma once

#include "data/items/UpgradeInfo.h"
#include "screens/common/CurrencyPurchaseButton.h"
#include "screens/common/TopBarViewController.h"
#include "screens/inventory/LoadoutSlotView.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class UpgradeItemPopupView final : public RegularView {
public:
    /// With the currency: "hard" or "soft".
    Engine::Event<const std::string&> OnUpgradeClicked;
    Engine::Ref<Engine::Button> backdrop, closeButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

    /// All units are chosen at first; later the choice stays, as far as there are still so many.
    void Setup(int maxAmount, const Consumable& item, const Consumable& successor, const Cost& unitPrice);
    /// Lines that change stand out.
    void SetStats(const std::string& current, const std::string& next);
    int AmountToUpgrade() const { return amountToUpgrade; }
    void SetBlocked(bool blocked);

private:
    void ChooseAmount(int amount);
    void UpdateUi();
    CurrencyPurchaseButton::Price FinalPrice() const;

    Engine::Ref<LoadoutSlotView> currentItem, upgradedItem;
    Engine::Ref<Engine::Text> itemNameText, tierText, tierUpgradedText, statText, statUpgradedText, amountAvailableText;
    Engine::Ref<Engine::Slider> slider;
    Engine::Ref<Engine::Button> minusButton, plusButton;
    Engine::Ref<CurrencyPurchaseButton> upgradeButton;
    Cost unitUpgradePrice;
    int amountToUpgrade = 0, maxAmount = 0;
    Engine::Subscriptions clicks;
};

/// Turns units of an item into as many of its next tier.
class UpgradeItemViewController final : public ViewControllerImplementation<UpgradeItemPopupView>,
                                        private ScreenServices {
public:
    /// The item has a next tier.
    UpgradeItemViewController(const ScreenServices& services, const Consumable& item);

private:
    void Present() override;
    /// Not before the answer to a purchase, which changes what he flies with.
    void Back() override {
        if (!buying) Close();
    }
    void HandleConsumablesCacheUpdated();
    void HandleUpgradeClicked(const std::string& currency);
    void DismissAndShowRewardsSummary(int amount);

    const Consumable& consumable;
    /// A purchase waits for the server's answer.
    bool buying = false;
};

}  // namespace Stratolance
