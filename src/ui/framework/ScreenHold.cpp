/*
 * Counts holds on the CanvasGroup of a screen: the constructor adds one, and the deleter of the
 * shared lock releases it with the last copy.
 */
#include "ui/framework/ScreenHold.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Tween.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

ScreenHold::ScreenHold(ViewController& screen) {
    constexpr float SecondsUntilDisabled = 0.5f;  // after a shorter wait, the buttons would only flash
    if (!screen.Canvas()) return;
    auto& controls = screen.Canvas()->Owner().GetOrAdd<Engine::CanvasGroup>();
    controls.Hold();
    lock = {nullptr, [controls = Engine::Ref(&controls)](void*) {
                if (!controls) return;
                controls->Release();
                // Another request may still hold the same screen.
                if (!controls->IsHeld()) controls->SetInteractable(true);
            }};
    // The weak pointer doesn't prolong the hold. If it ends after 0.3 seconds, this call does
    // nothing; if after 0.8, the buttons are disabled from 0.5 on.
    Engine::CallLater(*screen.Canvas(), SecondsUntilDisabled, [&controls, waiting = std::weak_ptr<void>(lock)] {
        if (!waiting.expired()) controls.SetInteractable(false);
    });
}

bool ScreenHold::IsHeld(const ViewController& screen) {
    const auto* controls = screen.Canvas() ? screen.Canvas()->Owner().Get<Engine::CanvasGroup>() : nullptr;
    return controls && controls->IsHeld();
}

}  // namespace Stratolance
