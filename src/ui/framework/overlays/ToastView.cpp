/*
 * Fades a short message in and out with a routine that the view can stop at any time. The
 * controller passes on messages from its callers and from the input manager's OnToast event, and
 * fills in default durations.
 */
#include "ui/framework/overlays/ToastView.h"

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Tween.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<ToastView> registered;
}

void ToastView::OnCreate() {
    toast->Owner().SetActive(false);
    toast->SetAlpha(0);
}

void ToastView::DisplayToast(const std::string& msg, float displayDuration, float transitionDuration) {
    // Stops the old routine first. Otherwise it would go on and hide the new message too early.
    InterruptToastCoroutine();
    toastText->SetText(msg);
    toastCoroutine = StartRoutine(Show(displayDuration, transitionDuration));
}

void ToastView::InterruptToastCoroutine() {
    toastCoroutine.Stop();
    // The routine is stopped even if the toast no longer exists, but the rest needs it.
    if (!toast) return;
    Engine::KillTweens(*toast);
    toast->Owner().SetActive(false);
}

Engine::Routine ToastView::Show(float displayDuration, float transitionDuration) {
    toast->Owner().SetActive(true);
    Engine::Fade(*toast, 1, transitionDuration);
    // The wait includes the fade in. With the defaults, it lasts 2 + 0.5 seconds, and the toast is
    // hidden after 3.
    co_await Engine::Seconds{displayDuration + transitionDuration};
    Engine::Fade(*toast, 0, transitionDuration);
    co_await Engine::Seconds{transitionDuration};
    toast->Owner().SetActive(false);
}

void ToastViewController::DisplayToast(const std::string& msg, float displayDuration, float transitionDuration) {
    if (!view) return;
    // Only negative durations select the defaults, so 0 is kept as it is.
    view->DisplayToast(msg, displayDuration < 0 ? DefaultDisplayDuration : displayDuration,
                       transitionDuration < 0 ? DefaultTransitionDuration : transitionDuration);
}

void ToastViewController::Present() {
    subscriptions += ControllerInputManager::Instance()->OnToast.Subscribe(
        [this](const std::string& msg) { DisplayToast(msg, -1, -1); });
}

void ToastViewController::Dismiss() {
    if (view) view->InterruptToastCoroutine();
}

}  // namespace Stratolance
