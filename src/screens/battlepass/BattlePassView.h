#pragma once

#include "screens/battlepass/BattlePassMilestone.h"
#include "screens/common/TopBar.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

class MetagameBattlePassCache;

/// Shows the player's level and their progress to the next one.
class BattlePassPlayerProgress final : public Engine::Component {
public:
    void Setup(const MetagameBattlePass& pass);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> levelLabel, minXpLabel, maxXpLabel;
    Engine::Ref<Engine::Slider> questProgressBar;
};

/// Lists the milestones side by side.
class BattlePassMilestoneList final : public Engine::RecyclingList {
public:
    BattlePassMilestoneList() {
        horizontal = true;
        vertical = false;
        spacing = 0;
    }
};

/// Shows the battle passes, one per tab. Each has a row of milestones with two lanes of rewards: a free lane, and a
/// premium lane that the player can buy.
class BattlePassView final : public TopBarView {
public:
    Engine::Event<> PurchaseRequestAction, MissionsPressedAction;
    /// Raised with the tab's index, which is also the index of the pass.
    Engine::Event<int> BattlePassTabPressedAction;
    /// Raised with the id of the pass, the index of the milestone and the lane.
    Engine::Event<int64_t, int, int> ClaimMilestoneLaneRequestAction;
    Engine::Event<int64_t> ClaimAllMilestonesAction;

    /// Shows the pass with this index and scrolls to the first milestone that can be claimed. The cache, collections
    /// and configuration must outlive the view.
    void Setup(int index, const MetagameBattlePassCache& passes, const GameCollections& collections,
               const RemoteConfigCollection& configs);
    void SetupLoading() { ShowOnly(*loadingScreen); }
    void SetupError() { ShowOnly(*errorScreen); }
    /// Id of the battle pass that is shown. 0 if none has been shown yet.
    int64_t ShownPassId() const { return shownPassId; }

    /// Selects a tab, and shows in each one how many rewards of its pass the player can claim.
    void SetupTabButtons(int index, const MetagameBattlePassCache& passes);
    void SetupClaimAllMilestonesButton(bool enable) { claimAllMilestonesButton->Owner().SetActive(enable); }
    /// Unlocks the premium lane, or locks it if isPaid is false. Does nothing if it is in that state already.
    void UnlockPremiumLane(bool isPaid = true);
    void SetInputBlockerVisible(bool visible) { inputBlocker->Owner().SetActive(visible); }
    void ShowClaimLaneFeedback(int milestone, int lane, bool success);
    /// Makes the reward claimable again, after the player has cancelled the claim.
    void RestoreClaim(int milestone, int lane);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    class MilestonesListSource;

    void ShowOnly(Engine::Entity& screen);
    BattlePassOfferItem* VisibleItem(int milestone, int lane) const;

    Engine::Ref<Engine::Entity> battlePassScreen, errorScreen, loadingScreen, tabHolder;
    Engine::Ref<BattlePassMilestoneList> milestonesScrollView;
    Engine::Ref<Engine::Image> inputBlocker, premiumLockIcon;
    Engine::Ref<Engine::Button> purchaseRequestButton, missionsButton, claimAllMilestonesButton;
    std::vector<Engine::Ref<Tab>> tabs;
    Engine::Ref<BattlePassPlayerProgress> playerProgress;
    Engine::Ref<Engine::Text> seasonResetText;
    Engine::Ref<BattlePassMilestone> milestonePrefab;

    int64_t shownPassId = 0;
    Engine::DateTime endDate;
};

}  // namespace Stratolance
