#pragma once

#include <optional>

#include "engine/base/Math.h"

namespace Engine {

/// Finds out how far the player moves the mouse while the game holds it. SDL misreads devices that report positions,
/// such as pens and the mice of virtual machines: it reverses the direction and counts in the device's own units. The
/// hidden pointer shows their real movement, but can't replace SDL's in general, because it stops at the edge of the
/// window.
class CapturedMouse {
public:
    /// Returns the mouse's movement in this frame. `reported` is the sum of SDL's events, `pointer` the position of the
    /// pointer after them. Call it in every frame, even if there were no events.
    Vector2 Move(Vector2 reported, Vector2 pointer);
    /// Call it while the mouse isn't captured: the pointer then moves without steering.
    void Release() { lastPointer.reset(); }

private:
    /// Empty in the first frame.
    std::optional<Vector2> lastPointer;
    bool followsPointer = false;
    /// Number of frames in a row that speak against the current value of followsPointer.
    int doubts = 0;
};

}  // namespace Engine
