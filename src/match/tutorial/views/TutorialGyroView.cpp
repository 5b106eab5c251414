/*
 * Loops the tilt of the phone image while the controller has the container switched on, and kills
 * the loop before the container goes off.
 */
#include "match/tutorial/views/TutorialGyroView.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<TutorialGyroView> registered;

void TutorialGyroView::StartTween() {
    constexpr float Degrees = 20, Duration = 1.5f;
    StopTween();
    // Each start begins upright, because a killed tween may have left a tilt.
    tiltedPhoneImage->Owner().SetLocalRotation({});
    tween = Engine::RotateLocal(tiltedPhoneImage->Owner(), {0, 0, Degrees}, Duration);
    tween.SetLoops(-1);
}

void TutorialGyroViewController::Show() {
    view->ViewContainer().SetActive(true);
    view->StartTween();
}

void TutorialGyroViewController::Hide() {
    view->StopTween();
    view->ViewContainer().SetActive(false);
}

}  // namespace Stratolance::Match
