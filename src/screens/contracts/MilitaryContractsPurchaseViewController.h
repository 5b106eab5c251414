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

    /// Of a contract that has a next level: what that brings, beside what the player has now.
    void Setup(const MilitaryContract& contract, const std::string& rewardName, const std::string& rewardSprite);
    CurrencyPurchaseButton& PurchaseButton() const { return *purchaseButton; }

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<CurrencyPurchaseButton> purchaseButton;
    Engine::Ref<Engine::Image> rewardImage;
    Engine::Ref<Engine::Text> popupTitleText, rewardText, rateText, capacityText, timeToFillText, upgradeMessageText;
};

/// Buys a contract, or its next level.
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
    /// Whether the player has another level by now than the one that he was shown.
    bool IsOutdated() const;
    void ShowRewards(const Reward& reward);

    std::string contractId;
    /// As it was when the player decided.
    MilitaryContract contract;
};

}  // namespace Stratolance
