#pragma once

#include <vector>

#include "engine/input/Input.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// The fingers, or the mouse, with which the player turns what he sees, as far as they don't touch the interface.
class TouchDrag final : public Engine::Component {
public:
    struct Finger {
        int trackId = 0;
        Engine::Vector2 startPosition, lastPosition;
        /// Since the last frame, the same on small and on large screens.
        Engine::Vector2 inputDelta;
        double startTime = 0;
    };

    float dragFactor = 0.4f;
    bool multiTouch = true;
    /// Pixels that a finger may move and still tap.
    float tapTolerance = 3;

    bool IsDragging() const { return !fingers.empty(); }
    const std::vector<Finger>& Fingers() const { return fingers; }
    Engine::Event<Engine::Vector2> TapHappened;

    /// Whether the interface lies there.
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
