#pragma once

#include "screens/battlepass/BattlePassMilestone.h"
#include "screens/common/TopBar.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

class MetagameBattlePassCache;

/// How far the player is on his way to the next milestone.
class BattlePassPlayerProgress final : public Engine::Component {
public:
    void Setup(const MetagameBattlePass& pass);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> levelLabel, minXpLabel, maxXpLabel;
    Engine::Ref<Engine::Slider> questProgressBar;
};

/// The milestones side by side.
class BattlePassMilestoneList final : public Engine::RecyclingList {
public:
    BattlePassMilestoneList() {
        horizontal = true;
        vertical = false;
        spacing = 0;
    }
};

/// The battle passes, each on its tab: the milestones of a season side by side, with a free and a premium lane.
class BattlePassView final : public TopBarView {
public:
    Engine::Event<> PurchaseRequestAction, MissionsPressedAction;
    /// With its place among the passes.
    Engine::Event<int> BattlePassTabPressedAction;
    /// The pass, the milestone's index and the lane.
    Engine::Event<int64_t, int, int> ClaimMilestoneLaneRequestAction;
    Engine::Event<int64_t> ClaimAllMilestonesAction;

    /// The first milestone with something to claim stands in front. The cache and the rest must outlive the view.
    void Setup(int index, const MetagameBattlePassCache& passes, const GameCollections& collections,
               const RemoteConfigCollection& configs);
    void SetupLoading() { ShowOnly(*loadingScreen); }
    void SetupError() { ShowOnly(*errorScreen); }
    /// 0 until there is one.
    int64_t ShownPassId() const { return shownPassId; }

    void SetupClaimAllMilestonesButton(bool enable) { claimAllMilestonesButton->Owner().SetActive(enable); }
    /// Once it is bought; nothing happens if it was shown as bought before.
    /// Locks it again when it isn't paid after all.
    void UnlockPremiumLane(bool isPaid = true);
    void SetInputBlockerVisible(bool visible) { inputBlocker->Owner().SetActive(visible); }
    void ShowClaimLaneFeedback(int milestone, int lane, bool success);
    /// After a claim that the player didn't confirm.
    void RestoreClaim(int milestone, int lane);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFixedStep() override;

private:
    class MilestonesListSource;

    void ShowOnly(Engine::Entity& screen);
    void SetupTabButtons(int index, const MetagameBattlePassCache& passes);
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
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
