#pragma once

#include <functional>

#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// Tells when an element of a scroll area leaves the window or comes back, for instance to show the player's own row
/// of a long ranking all the time.
class ScrollElementPositionNotifier {
public:
    /// An element that is cut by an edge of the window counts as beyond it.
    enum class ViewPortRelativePosition : uint8_t { NOT_TRACKING, ABOVE, INSIDE, BELOW };
    using Callback = std::function<void(ViewPortRelativePosition)>;

    /// The callback first runs in the next frame.
    ScrollElementPositionNotifier(Engine::ScrollArea& targetScroller, Engine::RectTransform& targetElementRectTransform,
                                  Callback onViewportRelativePositionChange);
    ScrollElementPositionNotifier(const ScrollElementPositionNotifier&) = delete;
    ScrollElementPositionNotifier& operator=(const ScrollElementPositionNotifier&) = delete;

    /// Calls back if the position is another one than before.
    void UpdateRelativePosition(ViewPortRelativePosition viewPortRelativePosition);

private:
    void Check();
    Engine::Routine CheckInNextFrame();
    ViewPortRelativePosition CurrentPosition() const;

    Engine::Ref<Engine::ScrollArea> targetScroller;
    Engine::Ref<Engine::RectTransform> targetElementRectTransform;
    Callback onViewportRelativePositionChange;
    ViewPortRelativePosition viewPortRelativePositionState = ViewPortRelativePosition::NOT_TRACKING;
    Engine::Subscription scrolled;
    Engine::RoutineList routines;
};

}  // namespace Stratolance
