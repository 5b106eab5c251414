#pragma once

#include "engine/world/Task.h"
#include "screens/common/ClickCooldown.h"
#include "screens/common/TopBarViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"
#include "screens/store/StoreView.h"

namespace Stratolance {

struct StorePurchase;

/// Screen of the shop. Sells things for real money and for the game's own currencies, and gives away free items. Only
/// one purchase runs at a time.
class StoreViewController final : public TopBarViewControllerImplementation<StoreView> {
public:
    explicit StoreViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "store") {}

    void SnapTo(StoreCellType type) { view->SnapTo(type); }

private:
    void Present() override;
    void HandleTopBar(const std::string& button) override;

    Engine::Task<> Load();
    /// Loads the templates of offers, which may have to be downloaded.
    Engine::Task<> LoadTemplates(std::vector<StoreSectionContent>& sections);
    void SetupStore(const std::vector<StoreSectionContent>& sections);
    void HandleClick(const StoreOffering& offering, const StoreCellContent& seen);
    Engine::Task<> HandleIap(std::string productId);
    void HandleDirectPurchase(const std::string& productId);
    void HandleLootboxClick(const StoreOffering& offering);
    void HandleFreeItemClaim();
    void HandleDivAduzOfferClick(const std::string& productId);
    void HandleDivAduzInfoClick();
    void HandleDivAduzFreeTrialClick();
    void HandleOfferInfoClick(const StoreOffering& offering);

    /// Called at the end of a purchase or claim that HandleClick has started.
    void HandleSuccess(const std::string& id);
    void HandleFailure(const std::string& id, const char* messageKey);

    RewardDeliveryPresenter delivery{*this, *this};
    ClickCooldown cooldown;
};

}  // namespace Stratolance
