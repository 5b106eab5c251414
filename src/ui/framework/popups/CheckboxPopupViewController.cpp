/*
 * Shows checkboxes and, if wanted, a button that starts disabled. Each change of a row sends the
 * state of all rows to the caller, who can enable the button in response. The close button and the
 * optional button share HandleClick, which accepts one click, runs its action and raises
 * OnActionTaken; the controller subscribes to that in Present and closes.
 */
#include "ui/framework/popups/CheckboxPopupViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<CheckboxPopupView> registered;
}

void CheckboxPopupView::Describe(Engine::Fields& fields) {
    fields("backdrop", backdrop)("titleContainer", titleContainer)("titleText", titleText);
    fields("messageText", messageText)("closeButton", closeButton)("optionItemParent", optionItemParent);
    fields("optionItemTemplate", optionItemTemplate)("buttonContainer", buttonContainer);
    fields("buttonComponent", buttonComponent);
}

void CheckboxPopupView::Setup(CheckBoxPopupViewProperties properties) {
    titleContainer->SetActive(!properties.popupTitle.empty());
    titleText->SetText(properties.popupTitle);
    // The empty action makes this button close the popup and do nothing else.
    closeButton->OnClick.Add([this] { HandleClick({}); });
    OnSelectItem = std::move(properties.onSelect);

    buttonContainer->SetActive(properties.button.has_value());
    if (properties.button) {
        buttonComponent->SetInteractable(false);
        buttonComponent->SetStyle(ControlStyleOf(properties.button->color));
        buttonComponent->SetCaption(properties.button->text);
        // Handlers are added, not replaced, so a second Setup would leave the first action
        // attached.
        buttonComponent->OnClick.Add([this, action = properties.button->onClick] { HandleClick(action); });
    }

    auto add = [this](Engine::Toggle& row) { AddRow(row); };
    if (!optionItemPool) optionItemPool.emplace(optionItemTemplate->Owner(), *optionItemParent, add);
    optionItemPool->SetNumberOfActiveComponents(int(properties.options.size()));
    for (size_t i = 0; i < properties.options.size(); ++i) {
        Engine::Toggle& row = *optionItemPool->GetComponents()[i];
        row.SetCaption(properties.options[i].title);
        row.Owner().GetInChildren<Engine::Text>(true)->SetWraps(true);
        row.SetIsOn(properties.options[i].isSelected);
    }
}

void CheckboxPopupView::AddRow(Engine::Toggle& row) {
    row.OnValueChanged.Add([this](bool) {
        std::vector<bool> ticked;
        // The list is rebuilt from the rows on each change, in the order of the options: with only
        // the second of three ticked, it is {false, true, false}.
        for (const auto& one : optionItemPool->GetComponents()) ticked.push_back(one->IsOn());
        if (OnSelectItem) OnSelectItem(ticked);
    });
}

void CheckboxPopupView::HandleClick(const std::function<void()>& action) {
    // The exchange returns the old value, so the first click sees false and goes on, while later
    // ones see true and stop. Both buttons share the flag, and nothing resets it.
    if (std::exchange(actionTaken, true)) return;
    FeedbackManager::PlayGeneralButton();
    if (action) action();
    OnActionTaken();
}

void CheckboxPopupViewController::Present() {
    AudioManager::SendAudioEvent(AudioEvents::ScreenOpen);
    subscriptions += view->OnActionTaken.Subscribe([this] { Close(); });
}

}  // namespace Stratolance
