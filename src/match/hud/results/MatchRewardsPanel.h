#pragma once

#include <functional>

#include "data/economy/SimpleReward.h"
#include "data/items/LootboxCollection.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"
#include "match/control/records/MatchRewards.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {
class RankData;
struct Rank;
}  // namespace Stratolance

namespace Stratolance::Match {

/// Badge of the player's league and division.
class LeagueBadgeView final : public Engine::Component {
public:
    void SetDivisionIcon(const Engine::Sprite& sprite) { divisionIcon->SetPicture(sprite); }
    void Describe(Engine::Fields& fields) override { fields("divisionIcon", divisionIcon); }

private:
    Engine::Ref<Engine::Image> divisionIcon;
};

/// Shows what the player has earned in an online match. Each Setup function fills a part as soon as the server reports
/// it.
class MatchRewardsPanel final : public Engine::Component {
public:
    struct Progress {
        int64_t oldXp = 0, newXp = 0;
        const RankData* rankData = nullptr;
        /// Factors of active bonuses. 1 means no bonus.
        float rewardMultiplierFactor = 1, battleRushXpMultiplier = 1;
        /// Diamonds.
        int64_t hard = 0;
        int64_t dogTags = 0;
        int leagueIndex = 0;
        Engine::Sprite divisionIcon;
        bool hasWon = false, lootboxSlotsFull = false;
        bool hasDivAduz = false, divAduzEnabled = false;
        /// Empty if the player has no clan.
        std::string clanId;
        protos::ClanBadge clanBadge;
        const ClanBadgeCollection* clanBadges = nullptr;
    };

    /// Raised with the old and the new rank when the player is promoted.
    Engine::Event<const Rank&, const Rank&> OnRankUp;
    /// Optional: returns whether the game is connected to the server that decides on the rewards. If it isn't, the
    /// panel says so while it waits for them.
    std::function<bool()> IsConnected;

    void SetupRewardsView(const Progress& value);
    void SetupSoftCurrencyRewards(const MatchSoftCurrencyEarnings& earnings);
    void SetupStratoCupScore(int64_t score);
    void SetupBattlePassPoints(int64_t score);
    void SetupNoLootbox();
    void SetupLootboxSlotsFull();
    /// Shows another lootbox that the player received for the match. Call it once for each.
    void SetupReceivedLootbox(const Lootbox& lootbox);
    /// Shows the shards in the list. Ignores other rewards.
    void SetupRewardList(const std::vector<SimpleReward>& rewards);

    /// Starts the animation as soon as SetupRewardsView has been called. On a promotion, calls ready(false) to keep the
    /// player on the screen, and ready(true) once the new rank is shown.
    void Play(std::function<void(bool)> ready);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void Begin();
    void ShowWaiting();
    void ShowRank(const Rank& rank);
    void FillXpBar(const Rank& rank, int64_t xp, float seconds);
    void ChangeXp(std::function<void(bool)> ready);
    Engine::Routine CountUp();
    void ShowSquadronBonus();
    void ShowLootboxArea(bool visible);
    /// Shows how far the limit on coins reduces the pay and, while it does, the time until it ends.
    void ShowSoftCurrencyCap();

    Engine::Ref<Engine::Text> xpRewardText, rankText;
    Engine::Ref<Engine::Image> xpProgressBar, rankIcon, lootboxRewardImage, secondLootboxImage;
    Engine::Ref<ClanBadgeView> clanBadge;
    std::vector<Engine::Ref<LeagueBadgeView>> leagueBadges;
    Engine::Ref<Engine::Text> squadronBonus, softMatchBonusText, softLeagueBonusText, softDivAduzBonusText,
        softClanBonusText, softTotalRewardText, matchSoftCurrencyCapBonusText, lootboxRewardText, dogTagsRewardText,
        hardRewardText, stratoCupRewardText, battlePassRewardText, shardRareAmountText, shardEpicAmountText,
        shardLegendaryAmountText;
    Engine::Ref<Engine::CanvasGroup> divAduzBonus, lootboxReward, clanBadgeGroup;
    Engine::Ref<Engine::Entity> divAduzBonusPanel, clanRewardLocked, matchSoftCurrencyCapContainer, lootboxSlotsFull,
        lootboxReceived, dogTagsRewardContainer, hardRewardContainer, stratoCupRewardContainer,
        battlePassRewardContainer, combatTrialRewardsContainer, shardRareObj, shardEpicObj, shardLegendaryObj;

    /// content shows the rewards. waiting replaces it until they are known.
    Engine::Ref<Engine::Entity> content, waiting;
    /// Parts of waiting, of which only one is shown.
    Engine::Ref<Engine::Entity> counting, disconnected;
    /// The callback given to Play, until the animation starts.
    std::function<void(bool)> whenReady;
    Progress progress;
    struct ReceivedLootbox {
        const Lootbox* kind = nullptr;
        int count = 0;
    };
    std::vector<ReceivedLootbox> receivedLootboxes;
    int64_t clanBonus = 0;
    MatchSoftCurrencyCapData softCurrencyCap;
    struct Counted {
        int64_t before = 0, after = 0;
        std::string icons;
    };
    Counted soft, xp;
};

}  // namespace Stratolance::Match
