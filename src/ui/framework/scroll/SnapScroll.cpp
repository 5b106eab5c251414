/*
 * Moves a scroll area to the nearest of itemCount evenly spaced stops when a drag ends. OnCreate
 * ties the Snap routine to the area's drag events, and a new drag stops a routine that is still
 * running, so that it doesn't work against the finger.
 */
#include "ui/framework/scroll/SnapScroll.h"

#include "engine/world/World.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<SnapScroll> registered;
}

void SnapScroll::OnCreate() {
    if (!scrollRect) scrollRect = Get<Engine::ScrollArea>();
    if (!scrollRect) throw std::runtime_error("Scroll Rect can not be null");
    drags += scrollRect->OnDragBegun.Subscribe([this] { snapping.Stop(); });
    drags += scrollRect->OnDragEnded.Subscribe([this] { snapping = StartRoutine(Snap()); });
}

Engine::Routine SnapScroll::Snap() {
    if (itemCount == 0) throw std::runtime_error("Item count can not be zero");
    // A single stop needs no movement, and the division below would be by zero.
    if (itemCount == 1) co_return;
    bool across = direction == SnapDirection::Horizontal;
    float start = across ? scrollRect->HorizontalPosition() : scrollRect->VerticalPosition();
    float stop = 1 / float(itemCount - 1);
    // There are no stops beyond the ends, where a finger can drag the content.
    float end = stop * Engine::Clamp(float(Engine::RoundHalfEven(start / stop)), 0.0f, float(itemCount - 1));
    float duration = std::abs(end - start) / speed;
    for (float t = 0;;) {
        // If the content is already at a stop, the duration is 0 and the first pass finishes. The
        // cap makes t exactly 1, which the test below relies on.
        t = duration > 0 ? std::min(t + GetWorld().Time().Delta() / duration, 1.0f) : 1;
        float position = start + (end - start) * Engine::Clamp01(curve.At(t));
        across ? scrollRect->SetHorizontalPosition(position) : scrollRect->SetVerticalPosition(position);
        if (t == 1) co_return;
        Engine::Vector2 place = scrollRect->Content()->AnchoredPosition();
        co_await Engine::NextFrame{};
        // A button or the mouse wheel has scrolled in the meantime.
        if (!scrollRect || scrollRect->Content()->AnchoredPosition() != place) co_return;
    }
}

void SnapScroll::Describe(Engine::Fields& fields) {
    fields("scrollRect", scrollRect)("direction", direction)("itemCount", itemCount);
    fields("curve", curve)("speed", speed);
}

}  // namespace Stratolance
