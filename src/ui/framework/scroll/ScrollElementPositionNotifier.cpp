/*
 * Tracks where one element lies relative to a scroll area's window and reports changes through a
 * callback. Scroll events and a single check in the frame after construction both lead to Check,
 * which measures the position and passes it to UpdateRelativePosition, where repeated values are
 * dropped.
 */
#include "ui/framework/scroll/ScrollElementPositionNotifier.h"

namespace Stratolance {

ScrollElementPositionNotifier::ScrollElementPositionNotifier(Engine::ScrollArea& targetScroller,
                                                             Engine::RectTransform& targetElementRectTransform,
                                                             Callback onViewportRelativePositionChange)
    : targetScroller(&targetScroller),
      targetElementRectTransform(&targetElementRectTransform),
      onViewportRelativePositionChange(std::move(onViewportRelativePositionChange)) {
    scrolled = targetScroller.OnValueChanged.Subscribe([this](Engine::Vector2) { Check(); });
    routines.Start(CheckInNextFrame());
}

Engine::Routine ScrollElementPositionNotifier::CheckInNextFrame() {
    co_await Engine::NextFrame{};
    Check();
}

void ScrollElementPositionNotifier::Check() {
    // Without both objects there is nothing to measure, and the callback learns of it through
    // NOT_TRACKING.
    bool exists = targetScroller && targetElementRectTransform;
    UpdateRelativePosition(exists ? CurrentPosition() : ViewPortRelativePosition::NOT_TRACKING);
}

void ScrollElementPositionNotifier::UpdateRelativePosition(ViewPortRelativePosition viewPortRelativePosition) {
    // The new state is stored before the callback runs, so a nested call from the callback already
    // compares with it.
    if (std::exchange(viewPortRelativePositionState, viewPortRelativePosition) == viewPortRelativePosition) return;
    onViewportRelativePositionChange(viewPortRelativePosition);
}

ScrollElementPositionNotifier::ViewPortRelativePosition ScrollElementPositionNotifier::CurrentPosition() const {
    constexpr size_t LowerLeft = 0, UpperLeft = 1;
    auto element = targetElementRectTransform->WorldCorners(), window = targetScroller->Viewport().WorldCorners();
    // Touching an edge counts as outside. In a window from 100 to 700, an element from 650 to 700
    // is ABOVE and one from 100 to 150 is BELOW. One that sticks out at both ends is ABOVE, as
    // this test comes first.
    if (element[UpperLeft].y >= window[UpperLeft].y) return ViewPortRelativePosition::ABOVE;
    if (element[LowerLeft].y > window[LowerLeft].y) return ViewPortRelativePosition::INSIDE;
    return ViewPortRelativePosition::BELOW;
}

}  // namespace Stratolance
