#pragma once

#include "engine/ui/Control.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"

namespace Stratolance {

/// One contract in the list. Shows what it produces and how full it is, with buttons to buy, upgrade and collect.
class MilitaryContractItem final : public Engine::Component {
public:
    /// Raised with the contract's id.
    Engine::Event<const std::string&> UpgradeAction, PurchaseAction, CollectAction;

    void Setup(const std::string& newContractId, const MilitaryContract& newContract,
               const MetagameMilitaryContractsCache& cache, const std::string& itemSprite);
    /// Updates the collected amount and the time left. Call it about once a second.
    void Tick();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void UpdateAccumulatedAndTime();
    void UpdateUpgradeButton(const MetagameMilitaryContractsCache& cache);
    void UpdatePurchaseButton(const MetagameMilitaryContractsCache& cache);

    Engine::Ref<Engine::Image> itemImage, purchasedBackground;
    Engine::Ref<Engine::Entity> levelContainer;
    Engine::Ref<Engine::Button> upgradeButton, purchaseButton, collectButton;
    Engine::Ref<Engine::Text> contractNameText, levelText, accumulatedAmountText, capacitySizeText, timeToFillText,
        rateText;
    Engine::Ref<Engine::Slider> fillBar;

    std::string contractId;
    MilitaryContract contract;
};

}  // namespace Stratolance
