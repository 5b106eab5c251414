#include "engine/input/CapturedMouse.h"

namespace Engine {

Vector2 CapturedMouse::Move(Vector2 reported, Vector2 pointer) {
    // With an ordinary mouse that hits the edge of the window and bounces back, single frames look wrong.
    constexpr int FramesToBeSure = 3;
    // When the mouse is captured, the pointer may be elsewhere than the device, and jumps back with the first report.
    if (!lastPointer && (!followsPointer || reported != Vector2())) lastPointer = pointer;
    // A finger also moves the pointer, and the pointer can be ahead of SDL's events.
    if (reported == Vector2()) return {};
    const Vector2 moved = pointer - *lastPointer;
    lastPointer = pointer;
    if (moved != Vector2()) {
        const bool isMisread = Dot(moved, reported) < 0 && Length(moved) < Length(reported) / 4;
        doubts = isMisread == followsPointer ? 0 : doubts + 1;
        if (doubts == FramesToBeSure) {
            followsPointer = isMisread;
            doubts = 0;
        }
    }
    return followsPointer ? moved : reported;
}

}  // namespace Engine
