#pragma once

#include "engine/ui/Control.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"

namespace Stratolance {

/// One contract of the list: what it produces, how full it is, and what can be done about it.
class MilitaryContractItem final : public Engine::Component {
public:
    /// With the contract's id.
    Engine::Event<const std::string&> UpgradeAction, PurchaseAction, CollectAction;

    /// The cache must outlive the item.
    void Setup(const std::string& newContractId, const MilitaryContract& newContract,
               const MetagameMilitaryContractsCache& cache, const std::string& itemSprite);
    /// Once a second.
    void Tick();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    void UpdateAccumulatedAndTime();
    void UpdateUpgradeButton(const MetagameMilitaryContractsCache& cache);
    void UpdatePurchaseButton(const MetagameMilitaryContractsCache& cache);

    Engine::Ref<Engine::Image> itemImage, purchasedBackground, levelContainer;
    Engine::Ref<Engine::Button> upgradeButton, purchaseButton, collectButton;
    Engine::Ref<Engine::Text> contractNameText, levelText, accumulatedAmountText, capacitySizeText, timeToFillText,
        rateText;
    Engine::Ref<Engine::Slider> fillBar;

    std::string contractId;
    MilitaryContract contract;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
