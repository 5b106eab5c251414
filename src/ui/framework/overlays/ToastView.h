/*
 * Declares an overlay for brief messages and the controller through which other code shows them.
 * The controller works out the durations and forwards to the view, which runs one routine per
 * message and keeps its handle to interrupt it.
 */
#pragma once

#include "engine/ui/text/Text.h"
#include "ui/framework/Overlays.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// Shows one short message at a time. A new message replaces the current one.
class ToastView final : public RegularView {
public:
    ToastView() {
        fadesIn = touchable = false;
        sortingOrder = OverlayOrder::Toast;
    }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    void DisplayToast(const std::string& msg, float displayDuration, float transitionDuration);
    void InterruptToastCoroutine();

    void Describe(Engine::Fields& fields) override { fields("toast", toast)("toastText", toastText); }
    void OnCreate() override;

private:
    // Expects the text to be set already. Takes the durations by value, because the routine goes
    // on after its caller has returned.
    Engine::Routine Show(float displayDuration, float transitionDuration);

    Engine::Ref<Engine::CanvasGroup> toast;
    Engine::Ref<Engine::Text> toastText;
    Engine::RoutineHandle toastCoroutine;
};

class ToastViewController final : public ViewControllerImplementation<ToastView, IToastViewController> {
public:
    // In seconds. Used in place of negative arguments to DisplayToast.
    static constexpr float DefaultDisplayDuration = 2, DefaultTransitionDuration = 0.5f;

    void DisplayToast(const std::string& msg, float displayDuration, float transitionDuration) override;
    void Present() override;
    void Dismiss() override;
};

}  // namespace Stratolance
