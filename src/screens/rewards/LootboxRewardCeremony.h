#pragma once

#include <vector>

#include "data/economy/Reward.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TimelinePlayer.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Aircraft;
struct Consumable;
class GameCollections;
class PaintJob;
class RemoteConfigCollection;

/// How precious a reward looks.
struct RewardLook {
    std::string rarity, background;
    Engine::Color color;
};

/// One reward in full size: a card that turns over. The timeline of its rarity brings it in and ends when it stands.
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

/// One card of the summary.
class RewardSummaryAnimation final : public Engine::Component {
public:
    void Setup(const Engine::Sprite& icon, const std::string& amount, int tier, const RewardLook& look);
    /// Out of sight until the motion brings it in.
    void RewardMotionIn(float speed);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> animatedRewardBase, tierBadge;
    Engine::Ref<Engine::Image> background, rewardIcon, rewardGlow, rewardShine;
    Engine::Ref<Engine::Text> rewardAmount, tierText;
};

/// Presents rewards, one by one in full size and all of them in pages of cards. It draws rewards and never gives any.
class LootboxRewardCeremony final : public Engine::Component {
public:
    static constexpr int MaxItemsPerPage = 12;

    /// The second one tells that a reward or a page of them stands, and a tap leads on.
    Engine::Event<> AfterBaseAnimation, AfterRewardAnimation;
    /// The card shows its face.
    Engine::Event<const RewardLook&> OnRewardTurned;

    /// For the rewards one by one.
    void StartCeremony(bool speedUpAnimation);
    void DisplayConsumableReward(const Consumable& consumable, int amount, bool speedUpAnimation);
    void DisplayPaintJobReward(const PaintJob& paintJob, bool speedUpAnimation);
    void DisplayAircraftReward(const Aircraft& aircraft, bool speedUpAnimation);
    void DisplaySoftCurrencyReward(int64_t amount, bool speedUpAnimation);
    void DisplayHardCurrencyReward(int64_t amount, bool speedUpAnimation);
    /// Brings the reward in at once. Pages of the summary end by themselves.
    void SkipCurrentAnimation();

    void AddRewardsToSummary(const Reward& rewards, const GameCollections& collections,
                             const RemoteConfigCollection& configs);
    /// At least one, also for nothing.
    int SummaryPages() const;
    /// The next one, at each call.
    void DisplaySummaryPage(bool fast);
    /// Without the rewards one by one.
    void ShowSummary(const Reward& rewards, const GameCollections& collections, const RemoteConfigCollection& configs,
                     bool speedUpAnimation);

    bool CeremonyStarted() const { return started; }
    /// A tap cuts short what is coming in; otherwise it goes on.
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
    /// The panel behind the cards
    Engine::Ref<Engine::RectTransform> rewardBaseTransform;
    Engine::Ref<RewardSummaryAnimation> summaryItemTemplate;

    Engine::Subscription baseStopped, rewardStopped, rewardTurned;
    std::vector<Engine::Ref<RewardSummaryAnimation>> summaryItems;
    int currentSummaryPage = 0;
    bool started = false, animating = false;
};

}  // namespace Stratolance
