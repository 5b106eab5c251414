#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"

namespace Engine {

class World;

/// The area that a world's interface fills: the window's, or one that exists only as a size. In pixels.
class Screen {
public:
    static Screen& Current();
    static Screen& Of(World& world);

    Vector2 Size() const { return size; }
    float Width() const { return size.x; }
    float Height() const { return size.y; }
    void SetSize(Vector2 value);
    /// The part that no notch or rounded corner covers.
    Rect SafeArea() const { return safeArea; }
    void SetSafeArea(Rect value);

    Event<> OnChanged;

private:
    Vector2 size{1920, 1080};
    Rect safeArea{0, 0, 1920, 1080};
};

}  // namespace Engine
