/*
 * Shows the end of the lesson and reports when the player continues, either by clicking the button
 * or through UIAnswers, which clicks the same button. UIAnswers runs from Present until the view
 * is disabled.
 */
#include "match/tutorial/views/TutorialEndView.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<TutorialEndView> registered;

void TutorialEndView::OnCreate() {
    continueButton->OnClick.Add([this] { OnContinueClick(); });
}

void TutorialEndView::OnDisable() {
    RegularView::OnDisable();
    answers.Stop();
}

void TutorialEndView::Present() {
    endViewContainer->SetActive(true);
    answers.Start(GetWorld(), [this] {
        if (continueButton->Owner().ActiveInHierarchy()) continueButton->Click();
    });
}

void TutorialEndViewController::Setup(std::function<void()> onContinue) {
    // The handler owns the callback, and an empty one is allowed.
    continued = view->OnContinueClick.Subscribe([onContinue = std::move(onContinue)] {
        if (onContinue) onContinue();
    });
}

}  // namespace Stratolance::Match
