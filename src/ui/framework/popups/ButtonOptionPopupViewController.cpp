/*
 * Lists options as buttons and reports the one that is pressed. SetupView fills the view's rows
 * and keeps the caller's callback; Present then connects the closing controls and the view's
 * choice event. A pressed row raises that event, whereupon the controller starts to close and
 * leaves the callback to run after the dismissal.
 */
#include "ui/framework/popups/ButtonOptionPopupViewController.h"

#include <algorithm>

#include "engine/ui/Layout.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<ButtonOptionPopupView> registered;
/// Longer lists, such as that of languages, are shown in two columns.
constexpr size_t LongestColumn = 8;
}  // namespace

void ButtonOptionPopupView::Describe(Engine::Fields& fields) {
    fields("backdrop", backdrop)("titleText", titleText)("closeButton", closeButton);
    fields("optionItemParent", optionItemParent)("optionItemTemplate", optionItemTemplate);
}

void ButtonOptionPopupView::SetOptionTitles(const std::vector<std::string>& optionTitles, int selectedOptionIndex,
                                            const std::vector<std::string>& redOptions) {
    // The pool is built on the first call and kept, so later calls refill the same rows.
    if (!optionItemPool) {
        optionItemPool.emplace(optionItemTemplate->Owner(), *optionItemParent, [this](Engine::Button& row) {
            // Index and caption are read at the click, so a reused row reports what it shows now.
            // The index is the row's place under its parent, which therefore has to follow the
            // order of optionTitles.
            row.OnClick.Add([this, &row] { OnChooseOption({row.Owner().SiblingIndex(), row.Caption()}); });
        });
    }
    auto& grid = optionItemParent->GetOrAdd<Engine::GridLayout>();
    // Eight titles still fit in one column; a ninth makes it two.
    grid.count = optionTitles.size() > LongestColumn ? 2 : 1;
    grid.expandWidth = true;
    optionItemPool->SetNumberOfActiveComponents(int(optionTitles.size()));
    for (size_t i = 0; i < optionTitles.size(); ++i) {
        const std::string& title = optionTitles[i];
        bool red = std::find(redOptions.begin(), redOptions.end(), title) != redOptions.end();
        Engine::Button& row = *optionItemPool->GetComponents()[i];
        row.SetCaption(title);
        // Red wins over the selected style, but a red row that is selected still gets FirstFocus
        // below. An index of -1 matches no row.
        row.SetStyle(red ? "choice-red" : int(i) == selectedOptionIndex ? "choice-selected" : "choice");
        if (int(i) == selectedOptionIndex) row.Owner().GetOrAdd<FirstFocus>();
    }
}

void ButtonOptionPopupViewController::SetupView(ButtonOptionPopupData data) {
    OnChooseOption = std::move(data.onChooseOption);
    view->SetTitle(data.popupTitle);
    view->SetOptionTitles(data.optionTitles, data.selectedOptionIndex, data.redOptions);
}

void ButtonOptionPopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->OnChooseOption.Subscribe([this](const ChooseOptionInfo& info) { HandleChooseOption(info); });
}

void ButtonOptionPopupViewController::HandleChooseOption(const ChooseOptionInfo& info) {
    if (IsClosing()) return;
    // info is copied because the original is a temporary that ends with the click. The callback is
    // queued before Back, so it is in place however soon the dismissal comes.
    AfterDismiss.Add([this, info] {
        if (OnChooseOption) OnChooseOption(info);
    });
    Back();
}

}  // namespace Stratolance
