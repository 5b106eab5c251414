/*
 * Implements the questions about stick direction, control scheme and player experience. A view
 * turns button clicks and the input from UIAnswers into a selection and raises an event on
 * confirmation; its controller passes the answer on. The scheme controller also stores the answer
 * in the settings first. Click subscriptions and UIAnswers run from OnEnable to OnDisable, while
 * showing and hiding a question switches its container. The UIAnswers handlers therefore check
 * that their target is active before they act.
 */
#include "match/tutorial/views/ControlSelectionViews.h"

namespace Stratolance::Match {

// Constructing this object registers the views. TwoChoicesView is not listed because it is
// abstract and cannot be created itself.
const Engine::RegisterComponents<ControlOrientationSelectionView, ControlTypeSelectionView,
                                 PlayerExperienceSelectionView>
    registered;

// ControlOrientationSelectionView

void ControlOrientationSelectionView::Describe(Engine::Fields& fields) {
    fields("container", container)("conventionalControlsButton", conventionalControlsButton);
    // The keys conventionalControls and invertedControls differ from the names of their members,
    // so keep them as they are when renaming a member.
    fields("conventionalControls", conventionalCanvasGroup)("conventionalText", conventionalText);
    fields("invertedControlsButton", invertedControlsButton)("invertedControls", invertedCanvasGroup);
    fields("invertedText", invertedText)("confirmButton", confirmButton);
    fields("selectedTextColor", selectedTextColor)("selectedAlpha", selectedAlpha);
    fields("notSelectedTextColor", notSelectedTextColor)("notSelectedAlpha", notSelectedAlpha);
}

void ControlOrientationSelectionView::Setup() {
    conventionalSelected = invertedSelected = false;
    ShowSelection();
}

void ControlOrientationSelectionView::OnEnable() {
    RegularView::OnEnable();
    clicks += conventionalControlsButton->OnClick.Subscribe([this] { SelectConventional(); });
    clicks += invertedControlsButton->OnClick.Subscribe([this] { SelectInverted(); });
    clicks += confirmButton->OnClick.Subscribe([this] { Confirm(); });
    // The inner function keeps a reference to the button member itself, not to a local copy, so it
    // stays valid as long as the view. Going through Click gives these answers the same path as a
    // click on the button.
    auto press = [this](const Engine::Ref<Engine::Button>& button) {
        return [this, &button] {
            if (container->ActiveInHierarchy()) button->Click();
        };
    };
    answers.Start(GetWorld(), press(confirmButton), press(conventionalControlsButton), press(invertedControlsButton));
}

void ControlOrientationSelectionView::OnDisable() {
    RegularView::OnDisable();
    clicks.Clear();
    answers.Stop();
}

void ControlOrientationSelectionView::ShowSelection() {
    auto show = [this](bool selected, Engine::CanvasGroup& group, Engine::Text& text) {
        group.SetAlpha(selected ? selectedAlpha : notSelectedAlpha);
        text.SetColor(selected ? selectedTextColor : notSelectedTextColor);
    };
    show(conventionalSelected, *conventionalCanvasGroup, *conventionalText);
    show(invertedSelected, *invertedCanvasGroup, *invertedText);
    // Right after Setup neither answer is selected, so the player cannot confirm until one is.
    confirmButton->SetInteractable(conventionalSelected || invertedSelected);
}

void ControlOrientationSelectionView::SelectConventional() {
    // exchange sets the flag and returns its old value, so a second click on the selected answer
    // changes nothing and raises no event.
    if (std::exchange(conventionalSelected, true)) return;
    invertedSelected = false;
    ShowSelection();
    OnConventionalClicked();
}

void ControlOrientationSelectionView::SelectInverted() {
    if (std::exchange(invertedSelected, true)) return;
    conventionalSelected = false;
    ShowSelection();
    OnInvertedClicked();
}

void ControlOrientationSelectionView::Confirm() {
    if (conventionalSelected || invertedSelected) OnConfirmClicked(conventionalSelected, invertedSelected);
}

void ControlOrientationSelectionViewController::Setup() {
    view->Setup();
    confirmed = view->OnConfirmClicked.Subscribe(
        [this](bool isConventional, bool isInverted) { HandleControlsClicked(isConventional, isInverted); });
}

void ControlOrientationSelectionViewController::Show(std::function<void(bool)> callback) {
    onSelectedControls = std::move(callback);
    view->Show();
}

void ControlOrientationSelectionViewController::HandleControlsClicked(bool, bool isInverted) {
    // Calling an empty std::function would throw, hence the test. One flag is enough because
    // exactly one of the two is true. The view stays open, so closing it is up to the caller.
    if (onSelectedControls) onSelectedControls(isInverted);
}

// TwoChoicesView

void TwoChoicesView::Describe(Engine::Fields& fields) {
    fields("basicControlsSetting", basicControlsSetting)("advancedControlsSetting", advancedControlsSetting);
    fields("confirmButton", confirmButton)("viewContainer", viewContainer);
}

void TwoChoicesView::OnEnable() {
    RegularView::OnEnable();
    for (auto& toggle : {basicControlsSetting, advancedControlsSetting}) {
        // The reset happens without notice and before subscribing, so it does not count as a
        // choice by the player.
        toggle->SetIsOnWithoutNotice(false);
        // The loop runs over temporary copies of the references, so the handler captures this
        // plain pointer by value instead of referring to toggle.
        Engine::Toggle* other =
            toggle == basicControlsSetting ? advancedControlsSetting.Get() : basicControlsSetting.Get();
        clicks += toggle->OnValueChanged.Subscribe([this, other](bool on) {
            // Switching Basic on switches Advanced off. The handler of Advanced then gets false
            // and does not switch Basic in return, so the two cannot call each other endlessly.
            if (on) other->SetIsOn(false);
            OnControlSelected();
        });
    }
    clicks += confirmButton->OnClick.Subscribe([this] { Confirm(basicControlsSetting->IsOn()); });
    auto choose = [this](const Engine::Ref<Engine::Toggle>& toggle) {
        return [this, &toggle] {
            if (viewContainer->ActiveInHierarchy()) toggle->SetIsOn(true);
        };
    };
    answers.Start(
        GetWorld(),
        [this] {
            // The confirm button is checked itself, not just the container, because it can still
            // be inactive before a toggle has been touched.
            if (confirmButton->Owner().ActiveInHierarchy()) confirmButton->Click();
        },
        choose(basicControlsSetting), choose(advancedControlsSetting));
}

void TwoChoicesView::OnDisable() {
    RegularView::OnDisable();
    clicks.Clear();
    answers.Stop();
}

ControlTypeSelectionViewController::ControlTypeSelectionViewController()
    : confirmed(view->OnConfirmControlsClicked.Subscribe(
          [this](ControlScheme controlScheme) { HandleControlsClicked(controlScheme); })) {}

void ControlTypeSelectionViewController::HandleControlsClicked(ControlScheme controlScheme) {
    Settings::DefaultControlScheme = controlScheme;
    // The setting is stored before the event is raised, so subscribers that read
    // DefaultControlScheme already see the new value.
    Settings::Save();
    OnSelectedControlScheme(controlScheme);
}

PlayerExperienceSelectionViewController::PlayerExperienceSelectionViewController()
    : confirmed(view->OnConfirmPlayerTypeClicked.Subscribe(
          [this](TutorialPlayerType tutorialType) { OnSelectedPlayerType(tutorialType); })) {}

}  // namespace Stratolance::Match
