/*
 * Lets the player step through the unlocked combat trial levels with two buttons or a slider and
 * shows what each level pays. Setup comes first: it takes the model over, fits the slider to it
 * and draws the rewards. After that, the buttons and the slider both end in Select, which stores
 * the index, tells the listeners and redraws. Indices start at 0, while the texts count levels
 * from 1.
 */
#include "screens/lobby/CombatTrialView.h"

#include "engine/ui/text/ContentText.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<CombatTrialView, CombatTrialRewardsRow> registered;

void CombatTrialRewardsRow::OnCreate() {
    ScrollArea::OnCreate();
    Content()->SetPivot({0.5f, 0.5f});
    Content()->SetAnchors({0.5f, 0}, {0.5f, 1});
}

void CombatTrialView::Describe(Engine::Fields& fields) {
    fields("titleText", titleText)("levelText", levelText)("slider", slider)("plusButton", plusButton);
    fields("minusButton", minusButton)("simpleRewardsListView", simpleRewardsListView)("scrollRect", scrollRect);
}

// OnDisable clears these subscriptions, so enabling the component again doesn't make one click
// count twice.
void CombatTrialView::OnEnable() {
    clicks += plusButton->OnClick.Subscribe([this] { UpdateCombatTrialIndex(true); });
    clicks += minusButton->OnClick.Subscribe([this] { UpdateCombatTrialIndex(false); });
    clicks += slider->OnValueChanged.Subscribe([this](float value) {
        // With a single level the slider rests at 1, which is no valid index, so its value is
        // ignored then. The comparison skips reports of the level that is already selected.
        if (maxUnlockedCombatTrialValue > 1 && int(value) != currentCombatTrialIndex) Select(int(value));
    });
}

void CombatTrialView::Setup(const ScreenServices& newServices, const CombatTrialViewModel& model) {
    services = &newServices;
    // The model only refers to the configuration, so a copy is kept for later redraws. The
    // services are kept as a pointer and must outlive the use of this view.
    config = model.combatTrialConfig;
    currentCombatTrialIndex = model.currentCombatTrialIndex;
    maxUnlockedCombatTrialValue = model.maxUnlockedCombatTrialValue;
    hasCompletedAllTrials = model.hasCompletedAllTrials;

    // With only one level, the slider is shown full and can't be moved.
    const bool canChoose = maxUnlockedCombatTrialValue > 1;
    slider->SetWholeNumbers(true);
    // Slider values are level indices: with 5 unlocked levels the range is 0 to 4.
    slider->SetRange(0, float(canChoose ? maxUnlockedCombatTrialValue - 1 : 1));
    slider->SetValueWithoutNotice(float(canChoose ? currentCombatTrialIndex : 1));
    slider->SetInteractable(canChoose);
    Owner().SetActive(true);
    RefreshRewards();
}

void CombatTrialView::UpdateCombatTrialIndex(bool increment) {
    const int index = currentCombatTrialIndex + (increment ? 1 : -1);
    if (index < 0 || index >= maxUnlockedCombatTrialValue) return;
    // The slider moves silently because Select follows anyway.
    slider->SetValueWithoutNotice(float(index));
    Select(index);
}

void CombatTrialView::Select(int index) {
    currentCombatTrialIndex = index;
    OnSelectCombatTrialChanged(index);
    RefreshRewards();
}

void CombatTrialView::RefreshRewards() {
    const int level = currentCombatTrialIndex + 1;
    const Trial& trial = config.trials[size_t(currentCombatTrialIndex)];
    // The highest unlocked level still has its first win ahead, unless all trials are completed.
    // With 3 unlocked, index 2 is level 3 and shows the first win rewards; index 1 shows the
    // guaranteed and the possible ones.
    const bool firstWin = !hasCompletedAllTrials && maxUnlockedCombatTrialValue == level;
    std::vector<SimpleReward> rewards = firstWin ? trial.firstWinRewards : trial.guaranteedRewards;
    if (!firstWin) rewards.insert(rewards.end(), trial.possibleRewards.begin(), trial.possibleRewards.end());

    using Dravo::LocalizationManager;
    titleText->SetText(
        LocalizationManager::GetLocalizedString(firstWin ? "firstVictoryRewards" : "potentialRewards", level));
    levelText->SetText(LocalizationManager::GetLocalizedString("levelXShort", level));
    minusButton->SetInteractable(currentCombatTrialIndex > 0);
    plusButton->SetInteractable(level < maxUnlockedCombatTrialValue);
    simpleRewardsListView->SetupRewards(*services, rewards, true);
    scrollRect->Content()->SetAnchoredPosition({});
    // Goes back to the end where reading starts, since the previous level's row may have been
    // scrolled.
    scrollRect->SetHorizontalPosition(Engine::ReadsFromRight(GetWorld()) ? 1 : 0);
}

}  // namespace Stratolance
