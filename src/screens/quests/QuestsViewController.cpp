/*
 * Shows the quests with their progress and the chest that their points fill, and lets the player
 * claim both. Each change of the quests cache redraws the rows and the chest through
 * HandleQuestsChanged. A click on a row travels as a quest id from QuestItem through the view to
 * the controller, which looks the quest up in the cache again before claiming it. Rows are reused
 * for other quests, so an id belongs to a row only until the next SetupItem.
 */
#include "screens/quests/QuestsViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/QuestData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/account_match/base.pb.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

const Engine::RegisterComponents<QuestItem, QuestsView> registered;

// QuestItem

void QuestItem::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("questNameText", questNameText)("questProgressText", questProgressText);
    fields("questRewardsText", questRewardsText)("questProgressBar", questProgressBar);
    fields("questClaimButton", questClaimButton)("questStateLockIcon", questStateLockIcon);
    fields("questStateCheckIcon", questStateCheckIcon)("questImage", questImage);
}

void QuestItem::OnCreate() {
    // Connected once per row, with the id read at the time of the click, because SetupItem can
    // give the row another quest. The event passes a reference, so it gets a copy that stays
    // unchanged if the row is set up again during the handlers.
    questClaimButton->OnClick.Add([this] { OnClaimQuestClick(std::string(questId)); });
}

/// Returns a picture for the quest, chosen by words in the id of its template.
static Engine::Sprite QuestPicture(std::string_view templateId) {
    // The first word in this order that occurs in the id decides. An id with both "kill" and
    // "missile" gets icon-aim, because "kill" comes earlier. An id with none of the words gets
    // icon-quest.
    constexpr std::pair<std::string_view, const char*> Pictures[] = {
        {"assist", "icon-members"}, {"kill", "icon-aim"},        {"ship", "icon-objective"},
        {"win", "icon-trophy"},     {"missile", "icon-missile"}, {"countermeasure", "icon-countermeasure"},
        {"play", "icon-aircraft"},
    };
    const auto found =
        std::ranges::find_if(Pictures, [&](const auto& one) { return templateId.find(one.first) != templateId.npos; });
    return found == std::end(Pictures) ? "icon-quest" : found->second;
}

void QuestItem::SetupItem(const MetagameQuest& quest, const std::string& questName, int questChestPoints) {
    questId = quest.id;
    templateId = quest.templateId;
    questNameText->SetText(questName);
    questImage->SetPicture(QuestPicture(templateId));
    questProgressText->SetText(Engine::Format("({0}/{1})", quest.score, quest.targetScore));
    questRewardsText->SetText(FormatUtils::ParseRewardsString(quest.rewards, questChestPoints));
    // A target of 0 is divided as 1, which avoids a division by zero. A score of 3 out of 5 gives
    // 0.6, and 7 out of 5 is cut to a full bar.
    questProgressBar->SetValue(std::clamp(float(quest.score) / float(std::max(quest.targetScore, 1)), 0.0f, 1.0f));
    const bool complete = quest.IsComplete();
    // A row has three states. An incomplete quest shows the lock, a complete one shows the check
    // mark and the claim button, and a claimed one keeps the check mark but loses the button and
    // is dimmed.
    questClaimButton->Owner().SetActive(complete && !quest.isClaimed);
    questStateLockIcon->SetActive(!complete);
    questStateCheckIcon->SetActive(complete);
    canvasGroup->SetAlpha(complete && quest.isClaimed ? ClaimedAndCompletedAlpha : OnGoingAlpha);
}

// QuestsView

void QuestsView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("itemsContainer", itemsContainer)("questItemPrefab", questItemPrefab)("refreshesInText", refreshesInText);
    fields("questBoxTitleText", questBoxTitleText)("questBoxProgressionText", questBoxProgressionText);
    fields("questBoxProgressionBar", questBoxProgressionBar)("questBoxImage", questBoxImage);
    fields("questBoxClaimButton", questBoxClaimButton)("dailyRewardsButton", dailyRewardsButton);
    fields("loadingText", loadingText);
}

void QuestsView::Setup(const std::vector<MetagameQuest>& questList, Engine::DateTime refreshTime,
                       const QuestData& questData) {
    refreshAt = refreshTime;
    // A default DateTime stands for a refresh time that isn't known yet, and the loading text is
    // shown for as long as that is so.
    loadingText->Owner().SetActive(refreshAt == Engine::DateTime());
    // Keep the existing rows, so that a gamepad's selection isn't lost.
    for (; quests.size() > questList.size(); quests.pop_back()) quests.back()->Owner().DestroyNow();
    // Creates only the missing rows, so each row is subscribed once. Going from 3 quests to 5 adds
    // two rows, while going from 5 to 3 has already destroyed the last two above.
    while (quests.size() < questList.size()) {
        quests.push_back(&AddRow(*questItemPrefab, itemsContainer->Owner()));
        clicks +=
            quests.back()->OnClaimQuestClick.Subscribe([this](const std::string& id) { OnClaimQuestClicked(id); });
    }
    // Both lists have the same length now, so the quest at each position fills the row at that
    // position.
    for (size_t i = 0; i < questList.size(); ++i) {
        const MetagameQuest& quest = questList[i];
        quests[i]->SetupItem(quest,
                             quest.GetLocalizedName(questData.GetTemplateById(quest.templateId).LocalizationKey()),
                             questData.GetQuestChestPointsByDifficulty(quest.difficulty));
    }
    // Writes the remaining time now instead of at the next step.
    OnFixedStep();
}

void QuestsView::SetupQuestBox(int questPoints, int questPointsToOpen, const Lootbox* questBox) {
    questBoxTitleText->SetText(TextUtils::GetIconMesh(TextUtils::IconScore) + " " +
                               Dravo::LocalizationManager::GetLocalizedString("questPoints"));
    questBoxProgressionText->SetText(Engine::Format("({0}/{1})", questPoints, questPointsToOpen));
    questBoxProgressionBar->SetValue(
        std::clamp(float(questPoints) / float(std::max(questPointsToOpen, 1)), 0.0f, 1.0f));
    // For an unknown chest the image keeps its present picture.
    if (questBox) questBoxImage->SetPicture(questBox->Icon());
    // Depends on the points alone, so a chest that can't be pictured can still be claimed. With 30
    // points of 20 the text shows both numbers and the bar is full.
    questBoxClaimButton->Owner().SetActive(questPoints >= questPointsToOpen);
}

void QuestsView::OnFixedStep() {
    if (refreshAt == Engine::DateTime()) return;
    // Once the refresh time has passed, the text stays at zero instead of counting into negative
    // time.
    const Engine::TimeSpan left = std::max(refreshAt - AppDateTime::UtcNow(), Engine::TimeSpan());
    refreshesInText->SetText(
        Dravo::LocalizationManager::GetLocalizedString("refreshesIn", FormatUtils::TimeSpanShort(left)));
}

// QuestsViewController

void QuestsViewController::Present() {
    TopBarViewControllerImplementation::Present();
    subscriptions += view->OnClaimQuestClicked.Subscribe([this](const std::string& id) { HandleClaimQuest(id); });
    subscriptions += view->questBoxClaimButton->OnClick.Subscribe([this] { HandleClaimQuestBox(); });
    subscriptions += view->dailyRewardsButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateDailyLoginRewardViewController()); });
    subscriptions += caches.quests->AddCacheObserverCallback([this](const auto&) { HandleQuestsChanged(); });
}

void QuestsViewController::HandleQuestsChanged() {
    const MetagameQuestsCache& quests = *caches.quests;
    view->Setup(quests.Quests(), quests.RefreshesAt(), configs.Quests());
    // The cycle count decides both how many points the chest needs and, in QuestBox, which kind it
    // is, so the two change together.
    view->SetupQuestBox(quests.QuestPoints(),
                        configs.Quests().GetPointsToOpenByCycleCount(quests.QuestChestCycleCount()), QuestBox());
}

const Lootbox* QuestsViewController::QuestBox() const {
    // Covers the lookup of the quality as well as that of the chest. Callers must expect null.
    try {
        return collections.lootboxes.GetById(
            configs.Quests().GetBoxQualityByCycleCount(caches.quests->QuestChestCycleCount()).Id());
    } catch (const std::invalid_argument&) {
        return nullptr;  // a newer server has boxes that this version can't show, but can open
    }
}

void QuestsViewController::HandleClaimQuest(const std::string& questId) {
    constexpr uint32_t ClaimSound = AudioEvents::RewardCollected;
    const MetagameQuest* quest = caches.quests->GetById(questId);
    // The player may click twice before the row changes.
    if (!quest || !quest->IsComplete() || quest->isClaimed) return;
    AudioManager::SendAudioEvent(ClaimSound);
    FeedbackManager::PlayHaptic(Engine::HapticPreset::Success);
    // The rewards are handed to the summary before the claim is sent, because quest comes from the
    // cache and the claim may change it. The summary then appears without waiting for the server's
    // answer.
    auto summary = factory.CreateRewardsSummaryViewController(true);
    summary->SetRewards(quest->rewards);
    requestors->quests->Claim(questId);
    PresentViewController(std::move(summary));
}

void QuestsViewController::HandleClaimQuestBox() {
    const Lootbox* box = QuestBox();  // before the next chest replaces it
    FeedbackManager::PlayGeneralButton();
    // Both lambdas capture hold, so it lives on after the answer for as long as the routine waits
    // for other views to close. The rewards are converted as soon as they arrive, because the
    // reference to them isn't kept for the wait.
    requestors->quests->ClaimQuestChest(
        WhileAlive([this, box, hold = ScreenHold(*this)](const protos::Rewards& rewards) {
            // The rewards of a quest may still be on the screen.
            view->StartRoutine(WaitUntilNoViewIsPresented([this, box, hold, reward = Reward::BuildReward(rewards)] {
                auto opening = factory.CreateLootboxOpeningViewController(
                    {.lootbox = box, .displaySkipToSummary = true, .speedUpAnimation = true});
                opening->SetupWithRewards(reward);
                PresentViewController(std::move(opening));
            }));
        }));
}

}  // namespace Stratolance
