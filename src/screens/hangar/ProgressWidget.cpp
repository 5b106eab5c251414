#include "screens/hangar/ProgressWidget.h"

#include "core/utilities/FormatUtils.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<ProgressWidget> registered;

void ProgressWidget::Describe(Engine::Fields& fields) {
    fields("button", button)("iconImage", iconImage)("titleText", titleText)("detailText", detailText);
    fields("progressBar", progressBar)("claimsPanel", claimsPanel)("claimsText", claimsText);
}

void ProgressWidget::OnEnable() {
    click = button->OnClick.Subscribe([this] { OnClick(); });
}

void ProgressWidget::Show(const std::string& detail, float share, int claims) {
    detailText->SetText(detail);
    progressBar->SetValue(share);
    claimsPanel->Owner().SetActive(claims > 0);
    claimsText->SetText(std::to_string(claims));
}

void ProgressWidget::ShowBattlePass(const MetagameBattlePassCache& passes) {
    const auto sorted = passes.SortedBattlePasses();
    Owner().SetActive(!sorted.empty());
    if (sorted.empty()) return;
    titleText->SetText(LocalizationManager::GetLocalizedString("battlePass"));
    Show(LocalizationManager::GetLocalizedString("levelX", sorted.front()->level),
         sorted.front()->ProgressToNextLevel(), passes.GetTotalAvailableClaimsCount(true));
}

void ProgressWidget::ShowMilitaryContracts(const MetagameMilitaryContractsCache& contracts) {
    Owner().SetActive(!contracts.Contracts().empty());
    titleText->SetText(LocalizationManager::GetLocalizedString("militaryContracts"));
    iconImage->SetPicture("icon-items-bonus");
    const MilitaryContract* first = nullptr;
    int full = 0;
    for (auto& [id, contract] : contracts.Contracts()) {
        if (!contract.IsPurchased()) continue;
        full += contract.IsFull();
        if (!first || contract.TimeLeftToFill() < first->TimeLeftToFill()) first = &contract;
    }
    if (!first) return Show("", 0, 0);
    const double seconds = double(std::max<int64_t>(first->currentLevel.timeToFill, 1));
    const Engine::TimeSpan left = first->TimeLeftToFill();
    Show(full > 0 ? LocalizationManager::GetLocalizedString("fullContainer")
                  : LocalizationManager::GetLocalizedString("xToFill", FormatUtils::TimeSpanShort(left)),
         float(std::clamp(1 - left.TotalSeconds() / seconds, 0.0, 1.0)), full);
}

}  // namespace Stratolance
