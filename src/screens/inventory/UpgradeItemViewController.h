#pragma once

#include "data/items/UpgradeInfo.h"
#include "screens/common/CurrencyPurchaseButton.h"
#include "screens/common/TopBarViewController.h"
#include "screens/inventory/LoadoutSlotView.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class UpgradeItemPopupView final : public RegularView {
public:
    /// Raised with the currency to pay in: "hard" or "soft".
    Engine::Event<const std::string&> OnUpgradeClicked;
    Engine::Ref<Engine::Button> backdrop, closeButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

    /// maxAmount is the number of items that the player owns. All are chosen at first; later calls keep the player's
    /// choice, reduced to the new maximum.
    void Setup(int maxAmount, const Consumable& item, const Consumable& successor, const Cost& unitPrice);
    /// Shows the item's stats before and after the upgrade, and highlights the lines that change.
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

/// Popup that upgrades any number of an item to its next tier.
class UpgradeItemViewController final : public ViewControllerImplementation<UpgradeItemPopupView>,
                                        private ScreenServices {
public:
    /// The item must have a next tier.
    UpgradeItemViewController(const ScreenServices& services, const Consumable& item);

private:
    void Present() override;
    /// Does nothing while a purchase waits for its answer, which may change the loadout.
    void Back() override {
        if (!buying) Close();
    }
    void HandleConsumablesCacheUpdated();
    void HandleUpgradeClicked(const std::string& currency);
    void DismissAndShowRewardsSummary(int amount);

    const Consumable& consumable;
    /// True while a purchase waits for the server's answer.
    bool buying = false;
};

}  // namespace Stratolance
