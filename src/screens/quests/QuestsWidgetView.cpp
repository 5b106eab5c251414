/*
 * Shows the day's quests one after another in a panel that can be folded, with the time until new
 * ones arrive. Setup sets the state and SetQuests the list, and OnFixedStep draws the title and
 * moves on to the next quest whenever rollInterval has passed. lastRollTime is empty until the
 * first quest has been shown. An available chest replaces the quests with its own message.
 */
#include "screens/quests/QuestsWidgetView.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/progress/QuestData.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/ContentText.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<QuestsWidgetView> registered;

void QuestsWidgetView::Describe(Engine::Fields& fields) {
    fields("sizeOpen", sizeOpen)("sizeClosed", sizeClosed)("rollInterval", rollInterval);
    fields("widgetContainer", widgetContainer)("mainButton", mainButton)("toggleButton", toggleButton);
    fields("textTitle", textTitle)("textMission", textMission)("textPanel", textPanel)("highlight", highlight);
    fields("closedPanel", closedPanel)("questsBadge", questsBadge);
}

void QuestsWidgetView::OnCreate() {
    mainButton->OnClick.Add([this] { OnWidgetClicked(); });
    toggleButton->OnClick.Add([this] { Toggle(); });
}

void QuestsWidgetView::Setup(bool setOpen, bool chestAvailable, Engine::DateTime refreshTime) {
    questChestAvailable = chestAvailable;
    highlight->SetActive(chestAvailable);
    refreshAt = refreshTime;
    const bool isLoading = refreshAt == Engine::DateTime();
    // The message about a chest comes first. Before the first quest has been shown, the text is
    // the loading message or empty. After that it is left to OnFixedStep, so a new Setup doesn't
    // wipe the current quest.
    if (chestAvailable) {
        textMission->SetText(LocalizationManager::GetLocalizedString("questChestAvailable"));
    } else if (!lastRollTime) {
        textMission->SetText(isLoading ? LocalizationManager::GetLocalizedString("leaderboardLoading") : "");
    }
    // setOpen counts only in the first call. Later calls keep the state that the player has chosen
    // with the toggle.
    if (std::exchange(isSetup, true)) return;
    expanded = setOpen;
    widgetContainer->SetWidth(expanded ? sizeOpen : sizeClosed);
    ShowExpanded();
}

void QuestsWidgetView::SetQuests(const std::vector<MetagameQuest>& questList, const QuestData& data) {
    quests = questList;
    // The list is copied, but only the address of data is kept, so data must outlive its use here.
    questData = &data;
}

void QuestsWidgetView::OnFixedStep() {
    if (!expanded) return;
    std::string title = "<color=#FFF6A7>" + CapitalText("dailyQuests") + "</color>";
    if (refreshAt != Engine::DateTime()) {
        const Engine::TimeSpan left = std::max(refreshAt - AppDateTime::UtcNow(), Engine::TimeSpan());
        title += " <color=#FFFFFF88>" + FormatUtils::TimeSpanShort(left) + "</color>";
    }
    textTitle->SetText(title);
    const double now = GetWorld().Time().Now();
    if (questChestAvailable || quests.empty() || (lastRollTime && now <= *lastRollTime + rollInterval)) return;
    // Three quests appear as 0, 1, 2, 0. The remainder also keeps the index valid after the list
    // has shrunk: from index 4 with three quests left, it goes to 5 % 3 = 2.
    index = lastRollTime ? (index + 1) % quests.size() : 0;
    lastRollTime = now;
    const MetagameQuest& quest = quests[index];
    const std::string name = quest.GetLocalizedName(questData->GetTemplateById(quest.templateId).LocalizationKey());
    textMission->SetText(Engine::Format("{0} <color=#87E7FF>({1}/{2})</color>", name, quest.score, quest.targetScore));
}

void QuestsWidgetView::Toggle() {
    constexpr uint32_t FoldSound = AudioEvents::QuestsToggle;
    // Clicks are ignored until the animation completes, so two animations never pull at the width
    // together.
    if (transitioning) return;
    AudioManager::SendAudioEvent(FoldSound);
    transitioning = true;
    // Changed before the calls below, because both the panels and the target width depend on it.
    // The panels switch at once, and the width follows.
    expanded = !expanded;
    ShowExpanded();
    const auto width = [this] { return widgetContainer->Width(); };
    const auto setWidth = [this](float value) { widgetContainer->SetWidth(value); };
    Engine::Animate(*this, width, setWidth, expanded ? sizeOpen : sizeClosed, 0.25f)
        .SetEase(Engine::Ease::OutQuad)
        .OnComplete([this] { transitioning = false; });
}

void QuestsWidgetView::ShowExpanded() {
    // The comparison works as an exclusive or. An open panel points left and a closed one right,
    // and a layout that reads from the right swaps the two.
    toggleButton->SetIcon(
        Engine::Sprite(expanded != Engine::ReadsFromRight(GetWorld()) ? "icon-arrow-left" : "icon-arrow-right"));
    textPanel->SetActive(expanded);
    closedPanel->SetActive(!expanded);
}

}  // namespace Stratolance
