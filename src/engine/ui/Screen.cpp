#include "engine/ui/Screen.h"

#include "engine/world/World.h"

namespace Engine {
namespace {
const WorldLocal<Screen> screen;
}

Screen& Screen::Current() {
    return *screen;
}

Screen& Screen::Of(World& world) {
    return screen.Get(world);
}

void Screen::SetSize(Vector2 value) {
    if (value == size) return;
    size = value;
    safeArea = {0, 0, size.x, size.y};
    OnChanged();
}

void Screen::SetSafeArea(Rect value) {
    if (value == safeArea) return;
    safeArea = value;
    OnChanged();
}

}  // namespace Engine
