#pragma once

#include <functional>

#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// Notifies when an element of a scroll area leaves or enters the visible part. Used, for example, to keep the player's
/// own row of a leaderboard visible.
class ScrollElementPositionNotifier {
public:
    /// A partly visible element is ABOVE or BELOW.
    enum class ViewPortRelativePosition : uint8_t { NOT_TRACKING, ABOVE, INSIDE, BELOW };
    using Callback = std::function<void(ViewPortRelativePosition)>;

    /// The callback is first called in the next frame.
    ScrollElementPositionNotifier(Engine::ScrollArea& targetScroller, Engine::RectTransform& targetElementRectTransform,
                                  Callback onViewportRelativePositionChange);
    ScrollElementPositionNotifier(const ScrollElementPositionNotifier&) = delete;
    ScrollElementPositionNotifier& operator=(const ScrollElementPositionNotifier&) = delete;

    /// Calls the callback if the position differs from the last one.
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
