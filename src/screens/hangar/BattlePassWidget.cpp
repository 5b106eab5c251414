/*
 * Shows the level, progress and open claims of the first pass in the sorted list, and passes
 * button clicks on as OnClick. OnEnable connects the button and OnDisable drops the connection, so
 * enabling the widget again doesn't raise the event twice.
 */
#include "screens/hangar/BattlePassWidget.h"

#include "libs/localization/LocalizationManager.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"

namespace Stratolance {

static const Engine::RegisterComponents<BattlePassWidget> battlePassWidgetRegistered;

void BattlePassWidget::Describe(Engine::Fields& fields) {
    fields("button", button)("titleText", titleText)("levelText", levelText)("progressBar", progressBar);
    fields("claimsPanel", claimsPanel)("claimsText", claimsText);
}

void BattlePassWidget::OnEnable() {
    click = button->OnClick.Subscribe([this] { OnClick(); });
}

void BattlePassWidget::Setup(const MetagameBattlePassCache& passes) {
    const auto sorted = passes.SortedBattlePasses();
    Owner().SetActive(!sorted.empty());
    // Must stay ahead of the lines below, because front() may not be called on an empty list.
    if (sorted.empty()) return;
    levelText->SetText(Dravo::LocalizationManager::GetLocalizedString("levelX", sorted.front()->level));
    progressBar->SetValue(sorted.front()->ProgressToNextLevel());
    const int claims = passes.GetTotalAvailableClaimsCount(true);
    claimsPanel->Owner().SetActive(claims > 0);
    claimsText->SetText(std::to_string(claims));
}

}  // namespace Stratolance
