/*
 * Holds what the lesson's steps share: their settings from the scene and helpers that show hints,
 * the objective and controls. Setup must come first, because the helpers for hints and the
 * objective use the pointers it stores.
 */
#include "match/tutorial/TutorialStep.h"

#include "match/tutorial/views/TutorialObjectiveView.h"

namespace Stratolance::Match {

void TutorialStep::Describe(Engine::Fields& fields) {
    fields("uiState", uiState)("objective", objective)("hint", hint)("showPopup", showPopup);
    fields("avoidFirstTransition", avoidFirstTransition)("AnalyticsStepName", analyticsStepName);
    fields("checkpoint", checkpoint);
}

void TutorialStep::Setup(GameplayView& hud, ITutorialController& controller) {
    // Both are only borrowed and must outlive the step.
    playerHud = &hud;
    tutorialController = &controller;
}

void TutorialStep::ShowHint(Engine::Entity& control, Engine::RectTransform* indicator, AnimationType animation,
                            HandType hand) {
    auto& overlay = tutorialController->TutorialOverlayViewController();
    overlay.FadeIn(control, indicator);
    overlay.SetHint(hint);
    // Without an indicator, the hand points at the control itself.
    const auto corners = (indicator ? *indicator : Engine::RectTransform::Of(control)).WorldCorners();
    // Corners 0 and 2 lie opposite each other, so their mean is the centre: (0, 0) and (10, 4)
    // give (5, 2).
    overlay.PlayTween((corners[0] + corners[2]) / 2, animation, hand);
}

void TutorialStep::ShowStickHint(AnimationType animation) {
    auto& overlay = tutorialController->TutorialOverlayViewController();
    AnalogStickSystem& stick = playerHud->AnalogStickSystem();
    const bool byMouse = overlay.View()->FliesByMouse();
    stick.SetCanHide(byMouse);
    // With a mouse there is no knob to point at, so the overlay shows a mouse instead.
    if (byMouse) return overlay.ShowMouse(animation, hint);
    // If the stick has no button among its children, the stick itself is marked.
    auto knob = stick.Owner().GetInChildren<CustomButton>(true);
    ShowHint(stick.Owner(), &Engine::RectTransform::Of(knob ? knob->Owner() : stick.Owner()), animation,
             HandType::PointingLeft);
}

void TutorialStep::HideHint() {
    tutorialController->TutorialOverlayViewController().FadeOut();
}

void TutorialStep::ShowObjective(bool shown) {
    tutorialController->TutorialObjectiveViewController().View()->Owner().SetActive(shown);
}

void TutorialStep::SwitchControls(ActionMap map) {
    ControllerInputManager::Instance()->SwitchCurrentActionMap(map);
}

}  // namespace Stratolance::Match
