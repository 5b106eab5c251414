#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"

namespace Engine {

class World;

/// The area that a world's UI covers, in pixels: the display of its graphics device.
class Screen {
public:
    static Screen& Current();
    static Screen& Of(World& world);

    Vector2 Size() const { return size; }
    float Width() const { return size.x; }
    float Height() const { return size.y; }
    /// Sets the size in a world without a window.
    void SetSize(Vector2 value);

    /// Orientations to which a device may rotate the image when the player turns the device.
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
