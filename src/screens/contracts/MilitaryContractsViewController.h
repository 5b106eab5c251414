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
    /// With a contract's id.
    Engine::Event<const std::string&> PurchaseAction, UpgradeAction, CollectAction;

    /// The player's contracts first. The cache must outlive the view.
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

/// What a contract produces: its name, and the name of its picture.
std::string GetContractItemName(const Reward& item, const ConsumableCollection& consumables);
std::string GetContractItemSprite(const Reward& item, const ConsumableCollection& consumables);

/// The contracts that produce for the player while he is away: collects from them, and leads to buying and upgrading.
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
