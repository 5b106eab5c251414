#include "ui/framework/ScreenHold.h"

#include "engine/ui/Canvas.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

ScreenHold::ScreenHold(ViewController& screen) {
    if (!screen.Canvas()) return;
    auto& controls = screen.Canvas()->Owner().GetOrAdd<Engine::CanvasGroup>();
    controls.SetInteractable(false);
    lock = {nullptr, [controls = Engine::Ref(&controls)](void*) {
                if (controls) controls->SetInteractable(true);
            }};
}

bool ScreenHold::IsHeld(const ViewController& screen) {
    const auto* controls = screen.Canvas() ? screen.Canvas()->Owner().Get<Engine::CanvasGroup>() : nullptr;
    return controls && !controls->Interactable();
}

}  // namespace Stratolance
