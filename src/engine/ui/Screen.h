#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"

namespace Engine {

class World;

/// The area that a world's interface fills: that of its graphics device's display. In pixels.
class Screen {
public:
    static Screen& Current();
    static Screen& Of(World& world);

    Vector2 Size() const { return size; }
    float Width() const { return size.x; }
    float Height() const { return size.y; }
    /// For worlds without a window.
    void SetSize(Vector2 value);

    /// Into which positions a device may turn the picture when it is turned itself.
    struct Turns {
        bool portrait = true, upsideDown = true, landscapeLeft = true, landscapeRight = true;
        static constexpr Turns None() { return {false, false, false, false}; }
        friend constexpr bool operator==(const Turns&, const Turns&) = default;
    };
    Turns turns;

    Event<> OnChanged;

    explicit Screen(World& world) : world(world) {}

private:
    void FollowDisplay();
    void TakeSize();

    World& world;
    Subscription display;
    Vector2 size;
};

}  // namespace Engine
