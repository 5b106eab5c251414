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
