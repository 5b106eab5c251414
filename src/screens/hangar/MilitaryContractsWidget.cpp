/*
 * Sums up the military contracts in one bar and one line of text, both taken from the purchased
 * contract that will be full soonest. Clicks on the button are passed on through OnClick while the
 * component is enabled.
 */
#include "screens/hangar/MilitaryContractsWidget.h"

#include "core/utilities/FormatUtils.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"

namespace Stratolance {

static const Engine::RegisterComponents<MilitaryContractsWidget> militaryContractsWidgetRegistered;

void MilitaryContractsWidget::Describe(Engine::Fields& fields) {
    fields("button", button)("stateText", stateText)("fillBar", fillBar)("badge", badge);
}

void MilitaryContractsWidget::OnEnable() {
    click = button->OnClick.Subscribe([this] { OnClick(); });
}

void MilitaryContractsWidget::Setup(const MetagameMilitaryContractsCache& contracts) {
    Owner().SetActive(!contracts.Contracts().empty());
    const MilitaryContract* first = nullptr;
    for (auto& [id, contract] : contracts.Contracts()) {
        // Contracts that aren't purchased keep the widget visible but can't be chosen. If none is
        // purchased, first stays null, which gives an empty bar and no text.
        if (!contract.IsPurchased()) continue;
        // With 3 hours and 1 hour left, the second is chosen. On a tie, the one found earlier
        // stays.
        if (!first || contract.TimeLeftToFill() < first->TimeLeftToFill()) first = &contract;
    }
    fillBar->SetValue(first ? first->FillShare() : 0);
    stateText->SetText(!first            ? ""
                       : first->IsFull() ? Dravo::LocalizationManager::GetLocalizedString("fullContainer")
                                         : Dravo::LocalizationManager::GetLocalizedString(
                                               "xToFill", FormatUtils::TimeSpanShort(first->TimeLeftToFill())));
}

}  // namespace Stratolance
