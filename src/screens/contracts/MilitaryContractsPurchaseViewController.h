#pragma once

#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "screens/common/CurrencyPurchaseButton.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class MilitaryContractsPurchaseView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Event<> PurchaseAction;

    /// Shows the contract's next level. If the player already has the contract, also shows how it differs from the
    /// current level. The contract must have a next level.
    void Setup(const MilitaryContract& contract, const std::string& rewardName, const std::string& rewardSprite);
    CurrencyPurchaseButton& PurchaseButton() const { return *purchaseButton; }

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<CurrencyPurchaseButton> purchaseButton;
    Engine::Ref<Engine::Image> rewardImage;
    Engine::Ref<Engine::Text> popupTitleText, rewardText, rateText, capacityText, timeToFillText, upgradeMessageText;
};

/// Buys a contract, or upgrades it to its next level.
class MilitaryContractsPurchaseViewController final
    : public ViewControllerImplementation<MilitaryContractsPurchaseView>,
      private ScreenServices {
public:
    MilitaryContractsPurchaseViewController(const ScreenServices& services, std::string contractId);

private:
    void Present() override;
    void OnPurchase();
    void Purchase();
    void Upgrade();
    void OnFailure();
    /// Returns true if the contract's level has changed since the popup opened.
    bool IsOutdated() const;
    void ShowRewards(const Reward& reward);

    std::string contractId;
    /// The contract as it was when the popup opened.
    MilitaryContract contract;
};

}  // namespace Stratolance
