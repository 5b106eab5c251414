#pragma once

#include "metagame/quests/MetagameQuestsCache.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class Lootbox;
class QuestData;

/// Row of a quest with its progress, its rewards and the button to claim them.
class QuestItem final : public Engine::Component {
public:
    static constexpr float ClaimedAndCompletedAlpha = 0.35f, OnGoingAlpha = 1;

    /// Raised with the quest's id.
    Engine::Event<const std::string&> OnClaimQuestClick;
    Engine::Ref<Engine::Button> questClaimButton;

    void SetupItem(const MetagameQuest& quest, const std::string& questName, int questChestPoints);
    const std::string& TemplateId() const { return templateId; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    std::string questId, templateId;
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<Engine::Text> questNameText, questProgressText, questRewardsText;
    Engine::Ref<Engine::Slider> questProgressBar;
    Engine::Ref<Engine::Entity> questStateLockIcon, questStateCheckIcon;
    Engine::Ref<Engine::Image> questImage;
};

class QuestsView final : public TopBarView {
public:
    Engine::Event<const std::string&> OnClaimQuestClicked;
    Engine::Ref<Engine::Button> questBoxClaimButton, dailyRewardsButton;

    void Setup(const std::vector<MetagameQuest>& questList, Engine::DateTime refreshTime, const QuestData& questData);
    /// Shows the chest that fills with the points of claimed quests. questBox is null if this version of the game
    /// doesn't know the chest.
    void SetupQuestBox(int questPoints, int questPointsToOpen, const Lootbox* questBox);
    const std::vector<Engine::Ref<QuestItem>>& QuestItems() const { return quests; }

    std::vector<std::string> OnboardingSteps() const override { return {"ClaimQuestStep"}; }
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::RectTransform> itemsContainer;
    Engine::Ref<QuestItem> questItemPrefab;
    Engine::Ref<Engine::Text> loadingText, refreshesInText, questBoxTitleText, questBoxProgressionText;
    Engine::Ref<Engine::Slider> questBoxProgressionBar;
    Engine::Ref<Engine::Image> questBoxImage;

    std::vector<Engine::Ref<QuestItem>> quests;
    /// When the next quests arrive. DateTime() until Setup is called.
    Engine::DateTime refreshAt;
    Engine::Subscriptions clicks;
};

/// Screen with the day's quests and the chest that they fill.
class QuestsViewController final : public TopBarViewControllerImplementation<QuestsView> {
public:
    explicit QuestsViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "quests") {}

private:
    void Present() override;
    void Dismiss() override { caches.quests->SetLastTimeSeenQuests(); }
    void HandleQuestsChanged();
    void HandleClaimQuest(const std::string& questId);
    void HandleClaimQuestBox();
    /// Returns the current kind of chest. Null if this version of the game doesn't know it.
    const Lootbox* QuestBox() const;
};

}  // namespace Stratolance
