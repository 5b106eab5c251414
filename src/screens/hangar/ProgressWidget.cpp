/*
 * Shows the first of the sorted battle passes as a level and a progress bar, together with the
 * number of claims available. The values are read just once per call of ShowBattlePass, so it must
 * be called again after the cache changes.
 */
#include "screens/hangar/ProgressWidget.h"

#include "libs/localization/LocalizationManager.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<ProgressWidget> registered;

void ProgressWidget::Describe(Engine::Fields& fields) {
    fields("button", button)("titleText", titleText)("detailText", detailText);
    fields("progressBar", progressBar)("claimsPanel", claimsPanel)("claimsText", claimsText);
}

void ProgressWidget::OnCreate() {
    button->OnClick.Add([this] { OnClick(); });
}

void ProgressWidget::ShowBattlePass(const MetagameBattlePassCache& passes) {
    const auto sorted = passes.SortedBattlePasses();
    Owner().SetActive(!sorted.empty());
    // front() below needs at least one pass. The texts keep their old values while the widget is
    // hidden.
    if (sorted.empty()) return;
    titleText->SetText(LocalizationManager::GetLocalizedString("battlePass"));
    detailText->SetText(LocalizationManager::GetLocalizedString("levelX", sorted.front()->level));
    progressBar->SetValue(sorted.front()->ProgressToNextLevel());
    // This count comes from the cache, not from the pass shown above. At 0 the panel disappears.
    const int claims = passes.GetTotalAvailableClaimsCount(true);
    claimsPanel->Owner().SetActive(claims > 0);
    claimsText->SetText(std::to_string(claims));
}

}  // namespace Stratolance
