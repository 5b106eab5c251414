#pragma once

#include "metagame/requests/MetagameRequestor.h"
#include "screens/battlepass/BattlePassView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

/// The battle passes. Claims the rewards of milestones, and leads to the missions and to the purchase of the premium
/// lane.
class BattlePassViewController final : public TopBarViewControllerImplementation<BattlePassView> {
public:
    explicit BattlePassViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "battlePass") {}

private:
    void Present() override;
    void SetupBattlePass(int index);
    void OnCacheUpdate();
    const MetagameBattlePass* ShownPass() const;

    void OnBattlePassTabPressed(int index);
    void OnMissionsPressed();
    void OnPurchaseRequest();
    void OnBattlePassPremiumPurchased(int64_t battlePassId, const std::vector<StoreDeliveredItem>& itemsDelivered);

    void HandleMilestoneLaneClaim(int64_t battlePassId, int milestone, int lane);
    void ChooseAircraft(int64_t battlePassId, int milestone, int lane, const PaintJobConfig& paintJob);
    void ClaimMilestone(int64_t battlePassId, int milestone, int lane, const std::string& aircraftId);
    void OnClaimAllMilestonesRequest(int64_t battlePassId);
    void HandleClaimError(const MetagameError& error);
    /// Tells the player what they need for a reward.
    void TellWhatIsMissing(const char* messageKey);
    void ShowErrorPopup(const char* messageKey);

    int currentBattlePassIndex = 0;
    RewardDeliveryPresenter deliveryPresenter{*this, *this};
};

}  // namespace Stratolance
