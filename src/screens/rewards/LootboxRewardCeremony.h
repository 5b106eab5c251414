#pragma once

#include <vector>

#include "data/economy/Reward.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TimelinePlayer.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Consumable;
class GameCollections;
class RemoteConfigCollection;

/// Colours and background that show how valuable a reward is.
struct RewardLook {
    std::string rarity, background;
    Engine::Color color;
};

/// Card that turns over to reveal one reward in full size. The animation depends on the reward's rarity.
class RewardCeremonyView final : public Engine::Component {
public:
    struct Content {
        Engine::Sprite icon;
        std::string title, text, amount;
        int tier = 0;
        RewardLook look;
    };
    void Show(const Content& content);
    Engine::TimelinePlayer& Timeline() const { return *Owner().Get<Engine::TimelinePlayer>(); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> title, text, amount, tierText;
    Engine::Ref<Engine::Entity> tierBadge;
    Engine::Ref<Engine::Image> image, glow, shine, front, back;
};

/// Small card of one reward in the summary.
class RewardSummaryAnimation final : public Engine::Component {
public:
    void Setup(const Engine::Sprite& icon, const std::string& amount, int tier, const RewardLook& look);
    /// Lets the card appear. It is invisible before this call.
    void RewardMotionIn(float speed);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> animatedRewardBase, tierBadge;
    Engine::Ref<Engine::Image> background, rewardIcon, rewardGlow, rewardShine;
    Engine::Ref<Engine::Text> rewardAmount, tierText;
};

/// Presents rewards: one by one in full size, and all of them as pages of small cards. It only displays rewards and
/// never credits them.
class LootboxRewardCeremony final : public Engine::Component {
public:
    static constexpr int MaxItemsPerPage = 12;

    /// AfterBaseAnimation is raised when the background is ready for the first reward. AfterRewardAnimation is raised
    /// when a reward or a page of the summary is complete, so that a tap may continue.
    Engine::Event<> AfterBaseAnimation, AfterRewardAnimation;
    /// Raised when the card has turned over and shows the reward.
    Engine::Event<const RewardLook&> OnRewardTurned;

    /// Prepares the background for presenting rewards one by one. AfterBaseAnimation is raised when it is ready.
    void StartCeremony(bool speedUpAnimation);
    void DisplayConsumableReward(const Consumable& consumable, int amount, bool speedUpAnimation);
    void DisplaySoftCurrencyReward(int64_t amount, bool speedUpAnimation);
    void DisplayHardCurrencyReward(int64_t amount, bool speedUpAnimation);
    /// Completes the animation of the current reward at once. Doesn't affect pages of the summary.
    void SkipCurrentAnimation();

    void AddRewardsToSummary(const Reward& rewards, const GameCollections& collections,
                             const RemoteConfigCollection& configs);
    /// Number of pages in the summary. At least 1, even without rewards.
    int SummaryPages() const;
    /// Shows the next page of the summary with each call.
    void DisplaySummaryPage(bool fast);
    /// Shows the summary without first presenting the rewards one by one.
    void ShowSummary(const Reward& rewards, const GameCollections& collections, const RemoteConfigCollection& configs,
                     bool speedUpAnimation);

    bool CeremonyStarted() const { return started; }
    /// True while a reward or a page of the summary is still appearing.
    bool IsAnimatingReward() const { return animating; }

    void Describe(Engine::Fields& fields) override;

private:
    void PlayBase(bool speedUpAnimation);
    void DisplayReward(const RewardCeremonyView::Content& content, std::string_view sound, bool speedUpAnimation);
    void DisplayCurrency(const char* nameKey, const char* icon, const RewardLook& look, std::string_view sound,
                         int64_t amount, bool speedUpAnimation);
    void StopReward();
    void AddItemToSummary(const Engine::Sprite& icon, const std::string& amount, int tier, const RewardLook& look);
    Engine::Routine ShowPage(float speed);

    Engine::Ref<Engine::TimelinePlayer> timelineBase;
    Engine::Ref<RewardCeremonyView> reward;
    Engine::Ref<Engine::Entity> summaryGroup;
    Engine::Ref<Engine::RectTransform> summaryGrid;
    /// Panel behind the cards.
    Engine::Ref<Engine::RectTransform> rewardBaseTransform;
    Engine::Ref<RewardSummaryAnimation> summaryItemTemplate;

    Engine::Subscription baseStopped, rewardStopped, rewardTurned;
    std::vector<Engine::Ref<RewardSummaryAnimation>> summaryItems;
    int currentSummaryPage = 0;
    bool started = false, animating = false;
};

}  // namespace Stratolance
