/*
 * Runs the popup about missile lock-on, with one ring that turns all the time and one that repeats
 * the lock-on in steps. OnFrame moves the first ring while showingPopup is set, and the
 * ShowLocking routine moves the second. A click on the button, or the confirm input by way of
 * UIAnswers, raises OnConfirmClicked, to which the controller ties its callback.
 */
#include "match/tutorial/views/TutorialLockMissileView.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<TutorialLockMissileView> registered;

void TutorialLockMissileView::Describe(Engine::Fields& fields) {
    fields("container", container)("confirmButton", confirmButton);
    fields("aimingChargeContainer", aimingChargeContainer)("aimingCharge", aimingCharge);
    fields("aimedChargeContainer", aimedChargeContainer)("aimedCharge", aimedCharge);
    fields("ChargingColor", chargingColor)("ChargedColor", chargedColor);
}

void TutorialLockMissileView::OnEnable() {
    RegularView::OnEnable();
    click = confirmButton->OnClick.Subscribe([this] { OnConfirmClicked(); });
    answers.Start(GetWorld(), [this] {
        // The input is heard as long as the component is enabled, even after Hide, so the
        // container has to be checked.
        if (container->ActiveInHierarchy()) confirmButton->Click();
    });
}

void TutorialLockMissileView::OnDisable() {
    RegularView::OnDisable();
    click.Reset();
    answers.Stop();
    lockedAimCoroutine.Stop();
}

void TutorialLockMissileView::Show() {
    container->SetActive(true);
    // Ends the routine of an earlier Show, or two loops would animate the same ring.
    lockedAimCoroutine.Stop();
    lockedAimCoroutine = StartRoutine(ShowLocking());
    showingPopup = true;
}

void TutorialLockMissileView::Hide() {
    container->SetActive(false);
    showingPopup = false;
    lockedAimCoroutine.Stop();
}

void TutorialLockMissileView::OnFrame() {
    if (!showingPopup) return;
    constexpr float SecondsPerTurn = 2;
    // Share of the current turn, from 0 to just under 1. At 3.5 seconds it is 0.75, which gives (1
    // - 0.75) * 360 = 90 degrees, so the angle falls as time passes.
    const auto turns = float(std::fmod(GetWorld().Time().Now() / SecondsPerTurn, 1));
    aimingChargeContainer->SetLocalRotation(Engine::Quaternion::Euler(0, 0, (1 - turns) * 360));
    aimingCharge->SetColor(chargingColor);
}

Engine::Routine TutorialLockMissileView::ShowLocking() {
    constexpr float TurnSeconds = 0.2f, LockAfter = 0.3f, PunchSeconds = 0.1f, LockedSeconds = 1;
    const Engine::Quaternion rest;
    for (;;) {
        aimedCharge->SetColor(chargingColor);
        Engine::RotateLocal(*aimedChargeContainer, {0, 0, 36}, TurnSeconds).SetEase(Engine::Ease::Linear);
        // Longer than the turn of 0.2 seconds, so the tween is over before the rotation is reset
        // below.
        co_await Engine::Seconds{LockAfter};
        aimedCharge->SetColor(chargedColor);
        aimedChargeContainer->SetLocalRotation(rest);
        Engine::PunchScale(*aimedChargeContainer, Engine::Vector3::One * 1.2f, PunchSeconds, 1, 1);
        co_await Engine::Seconds{LockedSeconds};
    }
}

void TutorialLockMissileViewController::Show(std::function<void()> onConfirm) {
    callback = view->OnConfirmClicked.Subscribe(std::move(onConfirm));
    view->Show();
}

void TutorialLockMissileViewController::Hide() {
    callback.Reset();
    view->Hide();
}

}  // namespace Stratolance::Match
