#pragma once

#include <vector>

#include "engine/input/Input.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// Tracks the fingers, or the mouse, with which the player turns the view. Ignores touches that begin on the UI.
class TouchDrag final : public Engine::Component {
public:
    struct Finger {
        int trackId = 0;
        Engine::Vector2 startPosition, lastPosition;
        /// Movement since the last frame. The same distance on the touch screen gives the same value on all devices.
        Engine::Vector2 inputDelta;
        double startTime = 0;
    };

    float dragFactor = 0.4f;
    bool multiTouch = true;
    /// Pixels by which a finger may move during a tap.
    float tapTolerance = 3;

    bool IsDragging() const { return !fingers.empty(); }
    const std::vector<Finger>& Fingers() const { return fingers; }
    Engine::Event<Engine::Vector2> TapHappened;

    /// Returns true if the UI covers this point of the screen.
    static bool UIClick(Engine::Vector2 position);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void CheckTap(const Finger& finger) const;
    void CheckClick(const Finger& finger) const;
    float DragMod() const;

    std::vector<Finger> fingers;
};

}  // namespace Stratolance
