/*
 * Keeps a copy of the display size for each world and raises OnChanged when it differs. The first
 * call of Of subscribes to the graphics device, and TakeSize then reads the size at once and after
 * each display change.
 */
#include "engine/ui/Screen.h"

#include "engine/render/GraphicsDevice.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const WorldLocal<Screen> screen;
}

Screen& Screen::Current() {
    return Of(World::Current());
}

Screen& Screen::Of(World& world) {
    Screen& found = screen.Get(world);
    if (!found.display) found.FollowDisplay();
    return found;
}

/// Called again when the world gets another graphics device.
void Screen::FollowDisplay() {
    display = GraphicsDevice::Of(world).OnDisplayChanged.Subscribe([this] { TakeSize(); });
    TakeSize();
}

void Screen::TakeSize() {
    const DisplayFacts& facts = GraphicsDevice::Of(world).Display();
    Vector2 shown{float(facts.width), float(facts.height)};
    if (shown == size) return;
    size = shown;
    OnChanged();
}

// Changes the display, not `size`, which TakeSize updates. Fractions are cut off, and each side is
// at least 1 pixel.
void Screen::SetSize(Vector2 value) {
    DisplayFacts facts = GraphicsDevice::Of(world).Display();
    facts.width = std::max(int(value.x), 1);
    facts.height = std::max(int(value.y), 1);
    GraphicsDevice::Of(world).SetDisplay(facts);
}

}  // namespace Engine
