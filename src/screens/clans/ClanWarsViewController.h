#pragma once

#include "libs/pools/UIObjectPool.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "screens/clans/ClanWarsRewards.h"
#include "screens/clans/ScoreProgressBar.h"
#include "screens/common/TopBarViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

struct MetagameClan;

/// A row that shows a player's contribution to a war.
class ClanWarsRankingItem final : public Engine::Component {
public:
    struct Side {
        std::string clanId, tag;
        protos::ClanBadge badge;
        bool isLocalClan;
    };
    void Setup(int position, const protos::ClanWarPlayerInfo& player, const Side& side,
               const ClanBadgeCollection& badges, bool isLocalPlayer);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> positionText, clanPlayerText, scoreText;
    Engine::Ref<ClanBadgeView> clanBadgeView;
    Engine::Ref<Engine::Image> highlight;
};

class ClanWarsView final : public TopBarView {
public:
    Engine::Ref<Engine::Button> claimRewardButton, rewardInfoButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
    void Setup(const MetagameClanWar& newWar, const ScreenServices& services);
    void OnFixedStep() override;

private:
    void ShowSides(const MetagameClan& clan, const ClanBadgeCollection& badges);
    void ShowWaiting(const std::string& obstacle);
    void ShowScores();
    void ShowRewards(const ClanWarRewardProgress& progress, const LootboxCollection& lootboxes);
    void ShowResult(int honorDelta);
    void ShowWonBox(const LootboxCollection& lootboxes);
    void ShowRanking(const MetagameClan& clan, const std::string& localPlayerId, const ClanBadgeCollection& badges);
    int Boxes() const;
    bool IsOver() const { return war.status == ClanWarStatus::Victory || war.status == ClanWarStatus::Defeat; }
    bool HasBegun() const { return war.status != ClanWarStatus::None && war.status != ClanWarStatus::Waiting; }

    // Widgets with 1 in their name show the player's clan, those with 2 its opponent.
    Engine::Ref<ClanBadgeView> clanBadge1, clanBadge2;
    Engine::Ref<Engine::Text> clanName1, clanName2, clanHonor1, clanHonor2, clanScore1, clanScore2;
    Engine::Ref<ScoreProgressBar> scoreProgressBar;
    /// The kind of box that the clan has won.
    Engine::Ref<Engine::Image> wonLootbox;
    /// Boxes above the progress bar. Each is at the fraction of points with which the clan earns it.
    std::vector<Engine::Ref<Engine::Image>> chests;
    Engine::Ref<Engine::Text> timerText;

    // Before the war
    Engine::Ref<Engine::Entity> waitingArea;
    Engine::Ref<Engine::Text> waitingText;

    // During and after the war
    Engine::Ref<Engine::Entity> warArea;
    Engine::Ref<ClanWarsRankingItem> rankingItemPrefab;
    Engine::Ref<Engine::RectTransform> ranking;
    Engine::Ref<Engine::Text> currentlyEarningLabel;
    Engine::Ref<Engine::Entity> finishTexts, ongoingInfo;
    Engine::Ref<Engine::Text> finishTitle, finishDescription, honorDeltaText;
    Engine::Ref<ClanWarsLootboxRewardItem> currentLootbox, nextLootbox;
    Engine::Ref<Engine::Slider> lootboxProgressBar;
    Engine::Ref<Engine::Text> unlockLootboxMessage;

    MetagameClanWar war;
    /// The war's status at the last update. Empty before the first one. Animations play when the status changes.
    std::optional<ClanWarStatus> shownStatus;
    std::optional<Utils::UIObjectPool<ClanWarsRankingItem>> rows;
};

/// A war of the player's clan. Shows when it begins, how it is going, or its result.
class ClanWarsViewController final : public TopBarViewControllerImplementation<ClanWarsView> {
public:
    /// An empty warId shows the current war, or the next one if no war is going on.
    ClanWarsViewController(const ScreenServices& services, const std::string& warId);

private:
    void Present() override;
    void ShowWar();
    const MetagameClanWar* War() const;
    void HandleClaimReward();

    std::string warId;
    RewardDeliveryPresenter delivery{*this, *this};
    Engine::Subscription warChanges;
};

}  // namespace Stratolance
