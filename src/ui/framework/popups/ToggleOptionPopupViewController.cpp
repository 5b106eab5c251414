/*
 * Lists options as toggles in one group and reports those that change. SetupView keeps the data
 * and fills the rows; Present connects the events. Each change queues a callback for after the
 * dismissal, and the first one starts the closing.
 */
#include "ui/framework/popups/ToggleOptionPopupViewController.h"

#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {

const Engine::RegisterComponents<ToggleOptionPopupView> registered;

void ToggleOptionPopupView::Describe(Engine::Fields& fields) {
    fields("backdrop", backdrop)("titleText", titleText)("closeButton", closeButton);
    fields("optionItemParent", optionItemParent)("optionItemTemplate", optionItemTemplate);
}

void ToggleOptionPopupView::SetOptionTitles(const std::vector<std::string>& optionTitles, int selectedOptionIndex) {
    if (!optionItemPool) {
        auto& group = optionItemParent->GetOrAdd<Engine::ToggleGroup>();
        optionItemPool.emplace(optionItemTemplate->Owner(), *optionItemParent, [this, &group](Engine::Toggle& row) {
            row.SetGroup(&group);
            // The new state isn't passed on: an option that goes off raises the event just like
            // one that goes on.
            row.OnValueChanged.Add([this, &row](bool) { OnChooseOption(row.Owner().SiblingIndex()); });
        });
    }
    optionItemPool->SetNumberOfActiveComponents(int(optionTitles.size()));
    for (size_t i = 0; i < optionTitles.size(); ++i) {
        Engine::Toggle& row = *optionItemPool->GetComponents()[i];
        row.SetCaption(optionTitles[i]);
        // Filling the rows must not count as a choice, hence no notice.
        row.SetIsOnWithoutNotice(int(i) == selectedOptionIndex);
        if (int(i) == selectedOptionIndex) row.Owner().GetOrAdd<FirstFocus>();
    }
}

void ToggleOptionPopupViewController::SetupView(ToggleOptionPopupData newData) {
    // Kept as a member because the titles and the callback are needed after the dismissal.
    data = std::move(newData);
    view->SetTitle(data.popupTitle);
    view->SetOptionTitles(data.optionTitles, data.selectedOptionIndex);
}

void ToggleOptionPopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->OnChooseOption.Subscribe([this](int option) { HandleChooseOption(option); });
}

void ToggleOptionPopupViewController::HandleChooseOption(int option) {
    // Queued even if the popup is closing already, since one tap can bring two events: a switch
    // from option 0 to option 2 reports both. Returning early here would lose the second.
    AfterDismiss.Add([this, option] {
        if (data.onChooseOption) data.onChooseOption({option, data.optionTitles[size_t(option)]});
    });
    if (!IsClosing()) Back();
}

}  // namespace Stratolance
