/*
 * Steps through a list of texts with two buttons. Clicks go through Step, which moves the index,
 * redraws and then reports the choice; SetupWithData and SetSelectedIndex redraw without calling
 * onChooseOption.
 */
#include "ui/framework/widgets/OptionsWidget.h"

#include "core/audio/FeedbackManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<OptionsWidget> registered;
}

void OptionsWidget::SetupWithData(OptionsWidgetData widgetData, int selectedIdx) {
    data = std::move(widgetData);
    idx = selectedIdx;
    Redraw();
}

void OptionsWidget::SetSelectedIndex(int index) {
    if (index < 0 || index >= int(data.optionTitles.size())) return;
    idx = index;
    Redraw();
}

void OptionsWidget::OnCreate() {
    previousButton->OnClick.Add([this] { Step(-1); });
    nextButton->OnClick.Add([this] { Step(1); });
}

void OptionsWidget::Step(int by) {
    int count = int(data.optionTitles.size());
    if (count == 0) return;
    // Adding count keeps the remainder from being negative: with 3 options, going back from 0
    // gives 2. This wraps even if the list isn't cyclic, so Redraw has to disable the buttons at
    // the ends.
    idx = (idx + by + count) % count;
    FeedbackManager::PlayGeneralButton();
    Redraw();
    if (data.onChooseOption) data.onChooseOption(idx);
}

void OptionsWidget::Redraw() {
    int last = int(data.optionTitles.size()) - 1;
    titleText->SetText(idx >= 0 && idx <= last ? data.optionTitles[size_t(idx)] : "");
    previousButton->SetInteractable(data.isCyclic || idx > 0);
    nextButton->SetInteractable(data.isCyclic || idx < last);
}

void OptionsWidget::Describe(Engine::Fields& fields) {
    fields("previousButton", previousButton)("titleText", titleText)("nextButton", nextButton);
}

}  // namespace Stratolance
