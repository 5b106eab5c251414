#pragma once

#include "engine/ui/ScrollArea.h"
#include "screens/common/TopBarViewController.h"
#include "screens/contracts/MilitaryContractItem.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class ConsumableCollection;

class MilitaryContractsView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, infoButton;
    /// Raised with the contract's id.
    Engine::Event<const std::string&> PurchaseAction, UpgradeAction, CollectAction;

    /// Lists the contracts, with those that the player owns first.
    void SetupSummary(const MetagameMilitaryContractsCache& cache, const ConsumableCollection& consumables);
    void SetupNotEnoughRanks(const std::string& playerName, const Rank& minimumRank);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void ShowSummary(bool visible);

    Engine::Ref<Engine::Entity> notEnoughRanksContainer, summaryContainer;
    Engine::Ref<Engine::Text> notEnoughRanksWelcomeText, notEnoughRanksMessageText;
    Engine::Ref<Engine::ScrollArea> contractsList;
    Engine::Ref<MilitaryContractItem> itemPrefab;

    std::vector<Engine::Ref<MilitaryContractItem>> contractItems;
    float timeSinceLastTick = 0;
    Engine::Subscriptions itemClicks;
};

/// Returns the localized name and the picture of what a contract produces.
std::string GetContractItemName(const Reward& item, const ConsumableCollection& consumables);
std::string GetContractItemSprite(const Reward& item, const ConsumableCollection& consumables);

/// Lists the military contracts, which produce items while the player is away. Collects the items, and leads to buying
/// and upgrading contracts.
class MilitaryContractsViewController final : public ViewControllerImplementation<MilitaryContractsView>,
                                              private ScreenServices {
public:
    explicit MilitaryContractsViewController(const ScreenServices& services);

private:
    void Present() override;
    void Dismiss() override;
    void ShowContracts();
    void PresentInfoPopup();
    void PresentPurchase(const std::string& contractId);
    void OnCollect(const std::string& contractId);
};

}  // namespace Stratolance
